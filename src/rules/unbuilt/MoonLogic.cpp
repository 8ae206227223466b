// Neutral answers until the rules stand.
#include "rules/moons/MoonLogic.h"

namespace MoonLogic {

Record section() { return {}; }
// The same empty key for any pair of numbers, so two bodies cannot be told apart by it and it will
// not do as a map key.
Text key_for(int64_t, int64_t) { return {}; }
Record body_of(const Text&) { return {}; }
Record get_entry(const Text&) { return {}; }
bool is_target(const Record&) { return {}; }
int64_t richness(int64_t, int64_t) { return {}; }
// Fits the factor of 1 below, but is not looked up from richness(), which gives 0.
Text richness_id(int64_t, int64_t) { return "normal"; }
// A neutral factor: a yield of 40 stays 40.
double richness_mult(int64_t, int64_t) { return 1; }
Text richness_text(int64_t, int64_t) { return {}; }
Text richness_short(int64_t, int64_t) { return {}; }
bool is_surveyed(const Text&) { return {}; }
int64_t terminal_level(const Text&) { return {}; }
bool in_use(const Text&) { return {}; }
Record active_task(const Text&, const Text&) { return {}; }
double survey_duration() { return {}; }
Record start_survey(int64_t, int64_t) { return {}; }
Record composition(int64_t, int64_t) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
List buildings() { return {}; }
Record building(const Text&) { return {}; }
List building_ids() { return {}; }
int64_t max_level(const Text&, int64_t, int64_t) { return {}; }
double radius_km(int64_t, int64_t) { return {}; }
// Fixed text, not derived from radius_km(), which is 0 for the same body.
Text size_class(int64_t, int64_t) { return "small"; }
// Total and used slots are both 0, so total minus used leaves none free.
int64_t slots_total(int64_t, int64_t) { return {}; }
int64_t slots_used(const Text&) { return {}; }
int64_t b_level(const Text&, const Text&) { return {}; }
int64_t b_target(const Text&, const Text&) { return {}; }
// An index, so the answer for no parent is -1; a default 0 could be read as the first body.
int64_t parent_of(int64_t, int64_t) { return -1; }
Text parent_colony(int64_t, int64_t) { return {}; }
int64_t spaceport_level(int64_t, int64_t) { return {}; }
Record building_cost(const Text&, int64_t) { return {}; }
Record cost_for(int64_t) { return {}; }
double build_seconds(const Text&, int64_t, int64_t, int64_t) { return {}; }
Text check_building(int64_t, int64_t, const Text&) { return {}; }
Record start_building(int64_t, int64_t, const Text&) { return {}; }
// Returns false and removes nothing, so b_level() is 0 both before and after.
bool demolish(int64_t, int64_t, const Text&) { return {}; }
Text check_terminal(int64_t, int64_t) { return {}; }
// False for any body, while check_terminal() returns empty text; neither is worked out from the
// other.
bool can_place_terminal(int64_t, int64_t) { return {}; }
Record place_terminal(int64_t, int64_t) { return {}; }
Record upgrade_terminal(int64_t, int64_t) { return {}; }
double eff(int64_t) { return 1; }
// This and eff() are factors and stay at 1, but yield_per_min() is empty, so there is nothing for
// them to scale.
double terminal_mult(const Text&) { return 1; }
Record yield_per_min(const Text&) { return {}; }
double total_per_min(const Text&) { return {}; }
double energy_use(const Text&) { return {}; }
Record energy_provider() { return {}; }
double storage_of(const Text&) { return {}; }
// A fill share of storage_of() over this would be 0 / 0, so a caller must test for zero before
// dividing.
double storage_total() { return {}; }
int64_t cyborgs(int64_t, int64_t) { return {}; }
Record parent_bonus(int64_t, int64_t) { return {}; }
int64_t advance(const Text&) { return {}; }
// Visits no body, and advance() on a single key does no work either and gives 0.
void advance_all() {}
List terminal_bodies(int64_t) { return {}; }

}
