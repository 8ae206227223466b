// Remembers how each node looked and where it stood, to tell what of the next picture has to be painted anew: a counter
// that ticks in a corner costs its corner, not the screen.
#pragma once
#include "base/geometry.h"

#include <cstdint>
#include <vector>

class Traces {
public:
    void begin(size_t nodes);                          // of a new picture, in drawing order
    void note(size_t node, uint64_t look);             // all that decides how it looks, piece by piece
    void note(size_t node, const Rect& pixels);        // which it may touch
    void copied_below(size_t node);                    // what lies below it is kept there for glass

    // A few areas of a picture with so many pixels; null: all of it. `blur`: how far glass spreads what lies below it.
    const std::vector<Rect>* changed(Vec2 pixels, float blur);
    bool changed_below(size_t node) const { return lowest_ <= node; }

private:
    struct Trace {
        uint64_t look = 0;
        Rect box;
        friend bool operator==(const Trace&, const Trace&) = default;
    };

    void pair_up();
    void add_area(const Rect& box, Vec2 pixels);

    std::vector<Trace> now_, before_;
    std::vector<size_t> copies_, copies_before_;       // above which nodes
    std::vector<size_t> partners_, gone_;              // of each node now the same one before; those before without one
    std::vector<Rect> areas_;
    size_t lowest_ = 0;                                // that has changed
};
