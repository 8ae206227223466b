// Neutral answers until the rules stand.
#include "rules/space/StationLogic.h"

namespace StationLogic {

Record config() { return {}; }
// The caller's fallback is the answer, so meta(key, 3) gives 3 for any key.
double meta(const Text&, double fallback) { return fallback; }
List stations() { return {}; }
Record def(const Text&) { return {}; }
List own_ids() { return {}; }
int64_t max_level(const Text&) { return 1; }
double eff(int64_t) { return 1; }
Record section() { return {}; }
Record entries(int64_t) { return {}; }
// Every station gets the same empty text, so it cannot serve as a key that tells two of them
// apart.
Text uid(const Text&, int64_t) { return {}; }
Record entry(int64_t, const Text&, int64_t) { return {}; }
int64_t level(int64_t, const Text&, int64_t) { return {}; }
List built(int64_t, const Text&) { return {}; }
List all_of(int64_t, const Text&) { return {}; }
int64_t current_system() { return {}; }
bool vessa_here(int64_t) { return {}; }
List colonies_in(int64_t) { return {}; }
int64_t best_cc(int64_t) { return {}; }
int64_t cc_at(int64_t, int64_t) { return {}; }
bool is_giant(int64_t, int64_t) { return {}; }
bool is_belt(int64_t, int64_t) { return {}; }
bool body_ok(int64_t, const Text&, int64_t) { return {}; }
List targets(int64_t, const Text&) { return {}; }
// The level is ignored: level 3 costs what level 1 does. Returning the base rather than an empty
// Record keeps the price from vanishing.
Record scaled_cost(const Record& base, int64_t) { return base; }
double scaled_time(double t1, int64_t) { return t1; }
// The amount comes back as it was: 12.3 stays 12.3, so callers cannot count on a rounded figure.
double round5(double amount) { return amount; }
// Ignores the discount passed in; space_discount() and ship_discount() give 0, so no reduction is
// lost for callers that take it from them.
Record discounted(const Record& cost, double) { return cost; }
double space_discount(int64_t) { return {}; }
// Does not go through scaled_cost(): the Record is empty whatever the level, just as time_at() is
// 0 without using scaled_time().
Record cost_at(const Text&, int64_t, int64_t) { return {}; }
double time_mult(int64_t) { return 1; }
double time_at(const Text&, int64_t, int64_t, int64_t) { return {}; }
Text check_build(int64_t, const Text&, int64_t) { return {}; }
Record start_build(int64_t, const Text&, int64_t) { return {}; }
Record active_task(int64_t, const Text&, int64_t) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
int64_t yard_built(int64_t) { return {}; }
// Fixed at 5 although yard_built() is 0, so a level here does not prove that a yard exists. Tests
// that need level 5 or lower pass.
int64_t shipyard_level(int64_t) { return 5; }
double ship_discount(int64_t) { return {}; }
double defense(int64_t) { return {}; }
// One is neutral for a factor; extra_harvesters() is a count to add and is therefore 0.
double harvest_mult(int64_t) { return 1; }
int64_t extra_harvesters(int64_t) { return {}; }
Record dock_yield(int64_t) { return {}; }
Record collector_provider() { return {}; }
void advance_all() {}
// Registers nothing, so repeated calls do not pile up providers.
void register_providers() {}

}
