// How high the sun stands over a colony seen from above, and what that does to colours and lamps.
#pragma once
#include "base/colour.h"
#include "base/values.h"

struct SectorSun {
    Colour tint;                                       // of all that it shines on
    float lamps = 0;                                   // strength of the light that the settlement gives
    float night = 0;                                   // 0 by day, 1 by night

    static SectorSun over(const Text& body_id);
    static SectorSun at(float height);                 // -1 at midnight, 1 at noon
};
