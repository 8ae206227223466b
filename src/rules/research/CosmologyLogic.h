// What the cosmology branch does through space itself: bonuses by kind of star, the cosmic string, the gravitational
// lens and the rift. Shares the section `cosmology` with the wormholes.
#pragma once
#include "base/values.h"

namespace CosmologyLogic {

bool compact(int64_t system);                          // a neutron star, a black hole and their like
double energy_bonus(int64_t system);
double exotic_bonus(int64_t system);
double solar_mult(int64_t system);

List string_anchors();                                 // two systems, or none
double string_distance(int64_t system);                // light years
double string_mult(int64_t a, int64_t b);              // of travel time

double lens_ready_in();
Text can_lens(int64_t system);
bool lens_scan(int64_t system);

Text roll_event();

}
