/*
 * Generates no bodies: systems, stars and moon lists come back empty, and the functions that work
 * on records passed in leave them as they are. The random sources are created without the seeds
 * they are given, and no function here draws from them.
 */
#include "rules/galaxy/SystemGen.h"

// Not built yet.
namespace SystemGen {

const std::vector<OrbitZone> ZONES{};
// ZONES has no element to refer to, so a static default zone is returned; a reference to a
// temporary would dangle.
const OrbitZone& zone_for(double) { static const OrbitZone nothing{}; return nothing; }
Text letter(size_t) { return {}; }
Record ensure(int64_t) { return {}; }
Record generate(int64_t, int64_t, const Text&, const Text&, const Text&) { return {}; }
Record generate_home(int64_t, const Text&) { return {}; }
Random system_rng(int64_t, int64_t, int64_t) { return Random(); }
Record make_star(const Text&, Random&) { return {}; }
Text star_kind(const Text&) { return "star"; }
HabitableZone hz_of(const Record&) { return {}; }
Record display_star(const Record&, int64_t) { return {}; }
double radius_for(Random&, const Text&) { return 0; }
bool is_belt(const Text&) { return false; }
Text tr_belt(const Text&) { return {}; }
void localize_names(const Record&) {}
Random moon_rng(int64_t, int64_t, int64_t) { return Random(); }
Text moon_planet_class(const Text&, const Text&) { return {}; }
List generate_moons(const Record&, Random) { return {}; }
// The lists come by mutable reference, but none is shortened, whatever limit is passed.
void trim_moons(std::vector<List>&, int64_t) {}
int64_t moon_class(const Record&) { return 0; }
void retro_fill_moons(const Record&, int64_t, int64_t) {}
void top_up_giant_moons(const Record&, int64_t, int64_t) {}
Record moons_config() { return {}; }
List rich_tiers() { return {}; }
int64_t moon_richness(int64_t, int64_t, int64_t) { return 0; }
// The name matches a factor of 1 in rich_mult() and the 0 that moon_richness() gives.
Text rich_id(int64_t) { return "normal"; }
double rich_mult(int64_t) { return 1; }

}
