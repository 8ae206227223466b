// Buildings from above, as they stand on the lots of a sector: drawn by code from their id, the room they have and chance.
#pragma once
#include "platform/canvas/Canvas.h"
#include "base/values.h"

struct Footprint {
    enum class Motion : unsigned char { Smoke, Blink, Rotor, Arm, Sweep, Pulse, Glow, Trolley };

    struct Item {
        Motion motion = Motion::Glow;
        Vec2 at;
        float radius = 0;
        Colour colour;
        float phase = 0;
    };

    Picture body, shadow;
    std::vector<Item> items;                           // what moves

    static Footprint of(const Text& building, const Rect& room, const Colour& accent, int64_t seed);
    static void draw(Canvas& canvas, const Item& item, double time);
};
