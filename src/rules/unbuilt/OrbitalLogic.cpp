// Neutral answers until the rules stand.
#include "rules/orbital/OrbitalLogic.h"

namespace OrbitalLogic {

Record cfg() { return {}; }
// Both this and level() are 0, so a "level < max" test is false and no further level is on offer.
int64_t max_level() { return {}; }
Record level_def(int64_t) { return {}; }
Record cost_at(int64_t) { return {}; }
double build_seconds(int64_t) { return {}; }
// Zero for any level, unlike research_mult() below, so a rate multiplied by both comes out as 0.
double level_mult(int64_t) { return {}; }
double research_mult() { return 1; }
int64_t min_vessa(int64_t) { return {}; }
Record refund_of(int64_t) { return {}; }
double ship_period() { return 180; }
// Longer than ship_period(): if one ship leaves each period, the second sets off at 180 while the
// first is under way until 200. ship_phases() still returns an empty list.
double ship_flight() { return 200; }
Record section() { return {}; }
Text key_for(int64_t, int64_t) { return {}; }
// Zero can also be a real index, so this result does not tell that the key is unknown; exists()
// does, by being false.
int64_t system_of(const Text&) { return {}; }
int64_t body_of(const Text&) { return {}; }
Record entry(const Text&) { return {}; }
int64_t level(const Text&) { return {}; }
bool exists(const Text&) { return {}; }
List keys() { return {}; }
List bodies_in(int64_t) { return {}; }
int64_t count() { return {}; }
// The limit and count() are both 0, so there is no room for another.
int64_t limit() { return {}; }
bool is_gas(int64_t, int64_t) { return {}; }
List body_groups(int64_t, int64_t) { return {}; }
Record body_resources(int64_t, int64_t) { return {}; }
Record open_resources(int64_t, int64_t) { return {}; }
int64_t locked_level(int64_t, int64_t) { return {}; }
Record deposit(const Text&, const Text&) { return {}; }
Record peek_deposit(const Text&, const Text&) { return {}; }
double reserve_left(const Text&, const Text&) { return {}; }
double reserve_total(const Text&, const Text&) { return {}; }
Record active_resources(const Text&) { return {}; }
// False although both reserve_left() and reserve_total() are 0, so it must not be read as a sign
// that something remains.
bool is_exhausted(const Text&) { return {}; }
bool is_new_build(const Text&) { return {}; }
bool is_working(const Text&) { return {}; }
Record rate_per_hour(const Text&) { return {}; }
Record income_per_hour() { return {}; }
Text source_nav(const Text&) { return {}; }
double hours_left(const Text&) { return {}; }
Text check_build(int64_t, int64_t) { return {}; }
// Returns false and stores nothing, so is_building() stays false and keys() stays empty.
bool start_build(int64_t, int64_t) { return {}; }
Text check_upgrade(const Text&) { return {}; }
bool start_upgrade(const Text&) { return {}; }
bool demolish(const Text&) { return {}; }
bool is_building(const Text&) { return {}; }
int64_t building_to(const Text&) { return {}; }
double build_remaining(const Text&) { return {}; }
// Zero here does not mean that a build has just begun; is_building() is false at the same time.
double build_progress(const Text&) { return {}; }
// Returns 0 and moves no resources, and advance_all() does not call it.
double advance(const Text&) { return {}; }
void advance_all() {}
List ship_phases(const Text&, double, int64_t) { return {}; }

}
