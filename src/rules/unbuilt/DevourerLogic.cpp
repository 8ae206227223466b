// Not built yet: answers as if there were none.
#include "rules/fleet/DevourerLogic.h"

namespace DevourerLogic {

Record state() { return {}; }
Record pending() { return {}; }
int64_t running_count() { return {}; }
Record owned() { return {}; }
int64_t tier() { return {}; }
int64_t count() { return {}; }
int64_t ready_count() { return {}; }
int64_t ready_tier() { return {}; }
// One more than count(), which is 0, so a comparison of the two finds room for one.
int64_t limit() { return 1; }
Record tier_def(int64_t) { return {}; }
Text ship_id(int64_t) { return {}; }
Colour tier_color(int64_t) { return {}; }
int64_t tier_of_id(const Text&) { return {}; }
bool is_star_body(const Record&) { return {}; }
bool is_devoured(const Record&) { return {}; }
Text check_devour(int64_t, int64_t) { return {}; }
// FleetLogic has its own devour(), check_devour() and devour_task() that do not call these, so a
// change here does not reach them.
Record devour(int64_t, int64_t) { return {}; }
double devour_seconds(int64_t, int64_t) { return {}; }
double speed_factor(const Text&) { return 1; }
// A mass of 1 can be divided by; yield_of() does not scale with it.
double body_mass(const Record&) { return 1; }
Record yield_of(const Record&) { return {}; }
Record yield_for(int64_t, int64_t, int64_t) { return {}; }
double cap_for(int64_t) { return {}; }
Record payout(int64_t, int64_t, int64_t) { return {}; }
double cooldown_seconds() { return {}; }
// Zero for both the length and the rest of the cooldown: nothing to wait for, yet ready_count() is
// 0 too.
double cooldown_remaining() { return {}; }
Record devour_task(int64_t, int64_t) { return {}; }
Record active_devour(int64_t) { return {}; }
Text err_text(const Text&) { return {}; }
List info_lines(int64_t, int64_t) { return {}; }
Text moon_status(int64_t, int64_t) { return {}; }
Record flight_state() { return {}; }
int64_t evolve_from() { return {}; }
Record evolve_cost(int64_t) { return {}; }
double evolve_seconds(int64_t) { return {}; }
Text check_evolve() { return {}; }
Record evolve() { return {}; }
Record evolve_state() { return {}; }
// Stays false after evolve(), which records nothing for evolve_state() to show.
bool is_evolving() { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}

}
