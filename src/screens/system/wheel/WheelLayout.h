// Where the buttons of a command wheel and its plate stand, so that nothing overlaps or leaves the safe part of the screen.
#pragma once
#include "base/geometry.h"

#include <vector>

struct WheelLayout {
    struct Around {                                    // what it is laid out for
        int count = 0;
        Vec2 anchor;
        float anchor_radius = 0;
        float side = 56, gap = 8;                      // of a button, and between two
        Rect safe;
        Vec2 plate;
        float caption_room = 0;                        // least radius that the ring leaves for words in its middle
    };

    Vec2 center;
    float radius = 0;
    std::vector<Vec2> places;                          // clockwise from the top
    Rect plate;

    static WheelLayout of(const Around& around);
    static float ring_radius(int count, float anchor_radius, float side, float gap);
    static float angle(int place, int count);
};
