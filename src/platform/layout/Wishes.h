// What layout keeps in each node: its wishes, what its content was found to need, and marks of what has to be placed
// anew.
#pragma once
#include "base/geometry.h"

#include <cstdint>

enum class Fit : unsigned char { Begin, Center, End, Fill };   // the first three in the order of Align

struct AxisWish {
    float least = 0;
    float ratio = 0;                                   // share of spare room, 0: none
    Fit fit = Fit::Fill;

    // Under a parent that is no container: the edges lie at these fractions of it, and that much further. When there
    // is too little room, it grows about this share of its own length.
    float from = 0, to = 0;
    float from_offset = 0, to_offset = 0;
    float grow = 0;
};

struct Wishes {
    AxisWish x, y;
    float zoom = 1;
};

struct LayoutState {
    struct Height { float width = -1, height = 0; };

    float least_width = -1;                            // below 0: to be measured
    Height heights[2];                                 // the last two widths that were asked for
    Vec2 outer;                                        // room in the parent; inside it is divided by the zoom
    Vec2 told_size, told_position, told_minimum;
    int64_t told_frame = -1;
    bool dirty = true;                                 // my children must be placed anew
    bool below = false;                                // something under me is dirty
    bool asked = false;                                // an ancestor's answer rests on mine
    bool in_news = false, arranged = false, placed = false;
    bool leaves_free = false;                          // places its children by their own wishes
};
