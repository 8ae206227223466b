// How every kind of star, world, moon and black hole looks in 3D: one record of shader parameters each, made from
// `data/body_presets.json`. Colours in it are lists of three numbers; lengths count in body radii.
#pragma once
#include "base/colour.h"

namespace BodyPresets {

constexpr const char *KIND_ROCKY = "rocky", *KIND_GAS = "gas", *KIND_STAR = "star", *KIND_BLACK_HOLE = "black_hole";
constexpr double SUN_K = 5778;

Text preset_name(const Record& entry);                 // of an entry of the star and body catalogue
Record preset_for(const Record& entry);                // a fresh one, the caller's to change
void attach_moons(Record preset, const List& moons);   // shows the moons of a body record
List preview_moons(const Record& preset);              // for a giant that belongs to no system

Colour blackbody(double t_k);
Colour star_display_color(double t_k);                 // the same hue, richer
double entry_temperature(const Record& entry, double fallback = SUN_K);
bool is_stellar(const Record& entry);

}
