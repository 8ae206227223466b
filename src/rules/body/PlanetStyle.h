// The seeded look of each body on the system map. The body screen takes its colours from here, so that a world looks
// alike in both places.
#pragma once
#include "base/colour.h"

struct Rings {
    double inner = 0, outer = 0;                       // in radii of the planet; 0: it has none
    Colour inside, outside;
    double opacity = 0;

    explicit operator bool() const { return outer > 0; }
};

struct PlanetStyle {
    Record shader;                                     // settings of the planet shader by its own names
    bool gas = false, tail = false, belt = false;
    float extent = 1;                                  // of the drawing with air, rings and tail, in body radii
    float label = 1;                                   // where the name begins
    double spin = 0;                                   // radians a second
    Colour dark_rock, light_rock;                      // of a belt
    Rings ring;

    static PlanetStyle style_for(const Text& body, int64_t seed);
    static Rings ring_spec(const Text& body);          // of its kind, before a seed varies them
    static Colour texture_tint(int64_t seed);
    static Text ring_profile();                        // the picture of ring bands; without one each planet has its own
};
