// The seeded look of each body on the system map: parameters of its flat drawing, its reach and its turning. The body
// screen takes its colours from here, so that a world looks alike in both places.
#pragma once
#include "base/colour.h"

namespace PlanetStyle {

constexpr int64_t MODE_ROCKY = 0, MODE_GAS = 1;

Record defaults();
Record style_for(const Text& body_id, int64_t seed);   // {u, ext, spin, belt, label_ext, belt_cols}
Record ring_spec(const Text& body_id);                 // {r_in, r_out, col_a, col_b, alpha}; empty without rings
Colour texture_tint(int64_t seed);
Text ring_profile();                                   // the picture of ring bands; without one each planet has its own

}
