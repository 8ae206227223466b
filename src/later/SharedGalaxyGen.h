// One large galaxy for many players: homes on the rim, lairs between, fortresses and the Nexus in the core.
#pragma once
#include "base/values.h"

namespace SharedGalaxyGen {

constexpr const char* GALAXY_ID = "g_shared";

List generate(int64_t seed, int64_t players = 500);    // homes first, in the order of their angle
int64_t total_systems(int64_t players);

int64_t mix(int64_t a, int64_t b);                     // 31 bits
int64_t home_seed(int64_t galaxy_seed, int64_t home);

}
