// The sky behind the interface: each star system has its own, and shows it again at every visit.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "base/values.h"

namespace SkyLogic {

constexpr const char* DEFAULT_STAR = "star_g";

struct Sky {
    Text star_id;
    double seed = 1;                       // of the noise, 1 to 9
    Colour neb_a, neb_b, neb_c;
    double neb_strength = 0, star_density = 0;
    double band_strength = 0, band_angle = 0;

    int64_t feature = 0;                   // what stands in the distance; 0 is nothing
    Vec2 feature_pos;                      // in shares of the view
    Colour feature_color;
    double feature_scale = 1;
    int64_t rare = 0;                      // 1 and 2 are rare sights

    double meteor_period = 0;              // seconds
    double drift = 0;
    Vec2 neb_origin;
    int64_t galaxy = 0, index = 0;         // galaxy 0 is home
};

Sky make(const Text& star_id, int64_t seed, int64_t galaxy = 0, int64_t index = 0);
Sky sky_for(int64_t system);               // of the running game
List covered_ids();

}
