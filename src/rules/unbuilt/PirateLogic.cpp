// Neutral answers until the rules stand.
#include "rules/pirates/PirateLogic.h"

namespace PirateLogic {

bool enabled = true;
// A negative start value stays distinct from a forced power of 0.
double force_player_power = -1;

void reset_hooks() {}
Record cfg() { return {}; }
// Hands back the caller's own default, so num(a, b, 2.5) gives 2.5 whatever the two keys are.
double num(const Text&, const Text&, double otherwise) { return otherwise; }
// Empty braces give 0 for a double, so this clock stands still. day() is fixed at 1 on its own and
// cannot be worked out from it.
double now() { return {}; }
int64_t day() { return 1; }
// The trailing underscore is needed because protected is a C++ keyword.
bool protected_() { return true; }
Record st() { return {}; }
Record stats() { return {}; }
List history() { return {}; }
Text system_name(int64_t) { return {}; }
// In a function returning bool the empty braces mean false; in the numeric ones they mean 0.
bool known(int64_t) { return {}; }
List lairs() { return {}; }
Record lair_def(const Text&) { return {}; }
Record lair_at(int64_t) { return {}; }
int64_t start_level() { return {}; }
Record lair_state(const Text&) { return {}; }
// Growth is a factor, so its neutral value is 1; lair_power() and stage_power() are amounts and
// rest at 0.
double growth() { return 1; }
double player_ref() { return {}; }
double lair_power(int64_t) { return {}; }
double stage_power(int64_t, int64_t) { return {}; }
double raid_cap(double) { return {}; }
List group_ids() { return {}; }
Record group_def(const Text&) { return {}; }
List prey_systems() { return {}; }
Record group_state(const Text&) { return {}; }
double group_power(const Text&) { return {}; }
Record group_view(const Text&) { return {}; }
List groups_view() { return {}; }
List groups_at(int64_t) { return {}; }
Text hunter_at(int64_t) { return {}; }
Record lair_stacks(const Text&, int64_t, double, double) { return {}; }
Text ship_of(const Text&) { return {}; }
// Passes the result through unchanged. Returning an empty Record as the neighbours do would throw
// away what the caller had gathered.
Record dock_result(const Record& res, const Text&, double) { return res; }
Record ambush_on_return(int64_t, const Record&, const Record&, bool) { return {}; }
bool handles(const Text&) { return {}; }
double safe_amount(const Text&) { return {}; }
Record raids() { return {}; }
Record raid_rec(const Text&) { return {}; }
Record announce_raid(const Record&, const Record&) { return {}; }
List inbound() { return {}; }
void advance() {}
bool set_stance(const Text&, const Text&) { return {}; }
Text shield_item(const Text&) { return {}; }
Text use_shield(const Text&) { return {}; }
Record raid_forecast(const Text&, bool) { return {}; }
// The text is not empty, yet no raid is settled here and neither the Record passed in nor any list
// is changed.
Text resolve_raid(const Record&, const Text&, const Text&) { return "done"; }
Record stage_side(const Text&, int64_t) { return {}; }
Record stage_reward(int64_t, int64_t) { return {}; }
Record shares(const Record&) { return {}; }
double coop_mult(int64_t) { return 1; }
Record lair_info(const Text&) { return {}; }
Text check_attack(const Text&) { return {}; }
Record attack_forecast(const Text&, bool) { return {}; }
Record attack_stage(const Text&, const Record&) { return {}; }
// This overload does not forward to the one above, so a change to the two-argument form has to be
// made here as well.
Record attack_stage(const Text&) { return {}; }
Record retreat(const Text&) { return {}; }
Record launch_replay(const Text&) { return {}; }
Record attack_forecast_for_group(const Text&, const Record&) { return {}; }
double lair_orbit_au(const Text&, int64_t) { return {}; }
Record replay() { return {}; }
// Agrees with replay(), which is empty: a caller that waits for true does not go on to read a
// Record without fields.
bool replay_ready() { return {}; }
Record report_for_system(int64_t) { return {}; }
void acknowledge_report(int64_t) {}
void acknowledge_replay() {}
void advance_replay() {}
void register_recon(const Text&) {}

}
