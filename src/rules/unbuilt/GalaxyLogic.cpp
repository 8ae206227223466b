/*
 * Keeps the player in one place: index 0 in "g_home", with no journey under way. Costs, distances
 * and durations are 0 and factors are 1. start_travel() returns an empty record and stores
 * nothing, so is_traveling() stays false after it and reconcile() has nothing to settle.
 */
#include "rules/galaxy/GalaxyLogic.h"

// Not built yet.
namespace GalaxyLogic {

int64_t debug_nav{};
int64_t nav_level() { return 1; }
int64_t research_nav() { return 1; }
int64_t current_index() { return 0; }
Text current_galaxy() { return "g_home"; }
Record active_travel() { return {}; }
bool is_traveling() { return false; }
double jump_limit_ly(int64_t) { return 0; }
// True for any zone and level, but this alone allows no journey: jump_limit_ly() is 0 and
// start_travel() begins nothing.
bool zone_open(const Text&, int64_t) { return true; }
Text check_route(int64_t) { return {}; }
bool is_intergalactic(int64_t) { return false; }
GalaxyInfo galaxy_info(const Text&) { return {}; }
double plasma_mult() { return 1; }
int64_t plasma_cost(double) { return 0; }
int64_t plasma_cost_to(int64_t) { return 0; }
Record galaxy_cost(const Text&) { return {}; }
Text galaxy_for(const Text&, const Text&) { return {}; }
Record classic_cost_to(int64_t) { return {}; }
double vantorium_cost_to(int64_t) { return 0; }
double vessa_fuel_units(int64_t) { return 0; }
Payment payment_to(int64_t) { return {}; }
Record cost_to(int64_t) { return {}; }
double time_mult() { return 1; }
double travel_duration(double) { return 0; }
double duration_to(int64_t) { return 0; }
Text can_travel(int64_t) { return {}; }
Record start_travel(int64_t) { return {}; }
// -1 stands apart from current_index(), which is 0, so the result cannot be taken for an arrival
// there.
int64_t finish_travel(const Record&) { return -1; }
void reconcile() {}
double research_effect(const Text&) { return 0; }
double warp_intensity(double) { return 0; }
double warp_peak_c() { return 0; }
int64_t warp_speed_c(double) { return 0; }

}
