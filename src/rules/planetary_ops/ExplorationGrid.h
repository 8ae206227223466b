// What an expedition sees and what it remembers, on a grid over the field. The rules ask it who can be hit, and views who
// is to be drawn.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <array>

struct Field;

struct ExplorationGrid {
    static constexpr int COLUMNS = 88, ROWS = 56, SEEN = 100;
    using Cells = std::array<uint8_t, size_t(COLUMNS) * ROWS>;   // row by row from the top; 255 in full sight, 0 out of it

    Cells sight{}, memory{};
    int looks = 0;                                     // rises with each look around: then there is something new to draw
    float waited = 0;

    bool sees(Vec2 point) const { return sight[index(point)] >= SEEN; }
    bool explored(Vec2 point) const { return memory[index(point)] >= SEEN; }

    void advance(const Field& field, float dt);        // looks around every 0.14 s
    void look_around(const Field& field);
    Text saved() const;
    void restore(const Field& field, const Text& saved);   // one of another length is ignored

private:
    Cells from_buildings_{};
    float standing_ = 0;                               // which of them, and how far they see
    static size_t index(Vec2 point);
};
