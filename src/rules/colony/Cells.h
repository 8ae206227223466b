// What stands on cells, and what is being built there. Colonies and the deck of the Vessa save it in the same words.
#pragma once
#include "base/values.h"

#include <vector>

// A place in a grid; none is (-1, -1).
struct Cell {
    int64_t x = -1, y = -1;

    static Cell of(const Text& key);
    Text key() const;                                  // "2,0"
    friend bool operator==(Cell, Cell) = default;
};

struct CellSize {
    int64_t width = 1, height = 1;

    static CellSize of(const Record& row);             // of a catalogue
    int64_t cells() const { return width * height; }
    CellSize turned(bool turned) const { return turned ? CellSize{height, width} : *this; }
};

// A building of a colony, or a module of the deck.
struct Built {
    Text module;
    Cell at;                                           // the first of its cells
    int64_t level = 0;
    bool turned = false;

    bool empty() const { return module.empty(); }
};

// A new one, or the next level of one that stands.
struct BuildWork : Built {
    int64_t task = 0;
    bool raises = false;
    bool one_cell = false;                             // ordered when all buildings were that small

    BuildWork() = default;
    explicit BuildWork(const Record& order);           // as saved, or what its task carries
    static std::vector<BuildWork> all(const Record& pending);
};
