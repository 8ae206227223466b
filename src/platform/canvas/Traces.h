// Remembers how each node looked and where it stood, to tell what of the next picture has to be painted anew: a counter
// that ticks in a corner costs its corner, not the screen.
#pragma once
#include "base/geometry.h"

#include <cstdint>
#include <vector>

class Traces {
public:
    static constexpr float TILE = 64;                  // pixels; renderers work by tiles

    struct Area {
        Rect box;                                      // whole tiles, cut off where the picture ends
        size_t lowest;                                 // node that looks different there: all below it is as it was
    };

    void begin(size_t nodes);                          // of a new picture, in drawing order
    void note(size_t node, uint64_t look);             // all that decides how it looks, piece by piece
    void note(size_t node, const Rect& pixels);        // which it may touch
    void copied_below(size_t node);                    // what lies below it is kept there for glass

    // A few areas of a picture with so many pixels; null: all of it. `blur`: how far glass spreads what lies below it.
    const std::vector<Area>* changed(Vec2 pixels, float blur);
    bool same_below(size_t node) const;                // as in the picture before, but for what the areas tell

private:
    struct Trace {
        uint64_t look = 0;
        Rect box;
        friend bool operator==(const Trace&, const Trace&) = default;
    };

    void pair_up();
    void add_area(const Rect& box, size_t node, Vec2 pixels);

    std::vector<Trace> now_, before_;
    std::vector<size_t> copies_, copies_before_;       // above which nodes
    struct Gone { size_t node, above; };               // a node of the picture before, and the one now above which it lay

    std::vector<size_t> partners_;                     // of each node now the same one before
    std::vector<Gone> gone_;                           // those before without one
    std::vector<Area> areas_;
};
