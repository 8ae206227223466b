// What kind of place a body is for a colony, the miners who were there before, and the storms of gas planets.
#pragma once
#include "base/values.h"

namespace PlanetControl {

constexpr double STORM_CHANCE = 0.2;
constexpr double MINER_FACTOR = 0.7;

Record ensure();                                       // the section `control`
Record body_of(int64_t system, int64_t body);
Text control_class(int64_t system, int64_t body);      // "moon", "ore", "gas", "life", "super" or ""
bool is_super(int64_t system, int64_t body);
int64_t limit(int64_t system);
int64_t used(int64_t system);
Text can_take(int64_t system, int64_t body);
void reconcile();

bool has_miner(int64_t system, int64_t body);
Text miner_state(int64_t system, int64_t body);        // "none", "present", "contract" or "evicted"
double miner_factor(int64_t system, int64_t body);
Text check_miner(int64_t system, int64_t body, const Text& action);
bool contract(int64_t system, int64_t body);
bool evict(int64_t system, int64_t body);

// Storms last whole minutes, numbered since the game began.
double storm_chance(const Text& key);
bool is_storm(const Text& key, int64_t period);
bool is_storm(const Text& key, int64_t period, double chance);

}
