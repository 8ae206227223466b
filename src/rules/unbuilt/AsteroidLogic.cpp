// Neutral answers until the rules stand.
#include "rules/asteroids/AsteroidLogic.h"

namespace AsteroidLogic {

// Empty braces in a return value-initialise the declared type: 0 for int64_t and double, false for
// bool.
int64_t harvesters_of(int64_t) { return {}; }
int64_t harvesters() { return {}; }
// A factor of 1 leaves a product alone, where the 0 used for counts would wipe it out or break a
// division.
double harvester_speed(int64_t) { return 1; }
double speed_of(int64_t, int64_t) { return 1; }
double harvester_loot(int64_t) { return 1; }
int64_t busy_of(int64_t) { return {}; }
int64_t busy_harvesters() { return {}; }
int64_t free_of(int64_t) { return {}; }
// Agrees with the counts above: 0 in all minus 0 busy leaves 0 free.
int64_t free_harvesters() { return {}; }
int64_t best_free_tier() { return {}; }
Record harvester_cost(int64_t) { return {}; }
Text check_build_harvester(int64_t) { return {}; }
Record build_harvester(int64_t) { return {}; }
List harvester_build_tasks() { return {}; }
List field(int64_t) { return {}; }
Record asteroid(int64_t, int64_t) { return {}; }
bool has_scope(int64_t) { return {}; }
List discovered(int64_t) { return {}; }
int64_t hidden_count(int64_t) { return {}; }
bool is_found(int64_t, int64_t) { return {}; }
bool is_harvested(int64_t, int64_t) { return {}; }
// A wait cannot be negative, so -1 stays distinct from 0; test the sign before adding it to a
// clock.
double next_discovery_in(int64_t) { return -1; }
int64_t advance() { return {}; }
double harvest_seconds(int64_t, int64_t, int64_t) { return {}; }
Text check_harvest(int64_t, int64_t) { return {}; }
Record active_task(int64_t, int64_t) { return {}; }
Record start_harvest(int64_t, int64_t, int64_t) { return {}; }
Record roll_loot(int64_t, int64_t, int64_t) { return {}; }
Record last_loot(int64_t, int64_t) { return {}; }
Record harvest_tasks() { return {}; }
Record harvest_task_of(const Text&) { return {}; }
double harvest_task_seconds(const Text&, int64_t, int64_t, int64_t, int64_t) { return {}; }
Text check_harvest_task(const Text&, int64_t, int64_t, int64_t, int64_t) { return {}; }
Record start_harvest_task(const Text&, int64_t, int64_t, int64_t, int64_t) { return {}; }
bool has_escort() { return {}; }
bool intercepted(int64_t, const Text&) { return {}; }
// Has no effect, so reporting the same task twice leaves harvesters() and last_loot() as they
// were.
void handle_task_finished(const Record&) {}
void reconcile() {}
Text loot_name_key(const Text&) { return {}; }
Text loot_text(const Record&) { return {}; }

}
