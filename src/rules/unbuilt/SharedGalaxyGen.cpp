/*
 * Yields an empty galaxy for any input: no systems, no sectors and a radius of 0. mix() and
 * home_seed() give 0 too, so different inputs share one seed.
 */
#include "rules/galaxy/SharedGalaxyGen.h"

// Not built yet.
namespace SharedGalaxyGen {

List generate(int64_t, int64_t) { return {}; }
int64_t total_systems(int64_t) { return 0; }
double map_radius(int64_t) { return 0; }
int64_t sector_count(int64_t) { return 0; }
int64_t mix(int64_t, int64_t) { return 0; }
int64_t home_seed(int64_t, int64_t) { return 0; }

}
