// Neutral answers until the rules stand.
#include "rules/factions/ThreatLogic.h"

namespace ThreatLogic {

// All three start at -1, which stays distinct from a value forced to 0.
double force_strength = -1, force_defense = -1, force_sod = -1;

void reset_hooks() {}
Record cfg() { return {}; }
// The time is ignored: any moment falls on day 1, in step with day().
int64_t day_of(double) { return 1; }
int64_t day() { return 1; }
void migrate(const Record&, bool) {}
Record ts() { return {}; }
double grace_left() { return {}; }
// Matches grace_left(), which is 0; keep the two in agreement.
bool in_grace() { return {}; }
int64_t band_day(int64_t) { return {}; }
Record band(int64_t) { return {}; }
// No raids in a day goes with an empty schedule() and an empty upcoming() list.
int64_t raids_per_day(int64_t) { return {}; }
bool is_elite_day(int64_t) { return {}; }
double warn_minutes(int64_t) { return {}; }
double sod0() { return {}; }
List schedule(int64_t) { return {}; }
double effect(const Text&) { return {}; }
// Tech tests pass although effect() is 0: a tech opens what it gates but adds no strength.
bool tech_ok(const Text&) { return true; }
Record plan_for(const Record&) { return {}; }
int64_t advance() { return {}; }
List upcoming(int64_t) { return {}; }
Record summary() { return {}; }
Record fleet_units() { return {}; }
double colony_def(const Text&) { return {}; }
double garrison_def(const Text&) { return {}; }
// Zero, as are colony_def() and garrison_def(), so a ratio with this power as its divisor needs a
// test first.
double defense_power(const Text&) { return {}; }
// Empty because no colony is known; eligible_colonies() and pick_colony() agree.
Text best_colony() { return {}; }
bool has_building(const Text&, const Text&) { return {}; }
double strength_from(double, const Record&, double, bool, bool) { return {}; }
// False for any moment, including those before the first day.
bool offline_at(double) { return {}; }
double tier_power(int64_t) { return {}; }
Record line_stats(const Text&, int64_t) { return {}; }
List lines_of(const Text&) { return {}; }
int64_t pick_tier(const Record&, double, int64_t) { return {}; }
Record compose(const Text&, int64_t, double) { return {}; }
Record defender_side(const Text&) { return {}; }
List candidates(const Text&) { return {}; }
// No quiet time is left, but that alone brings no raid, since pick_faction() names nobody.
double quiet_left(const Text&) { return {}; }
Text pick_faction(const Record&, int64_t) { return {}; }
List eligible_colonies(bool) { return {}; }
Text pick_colony(int64_t, bool) { return {}; }
Record win_rewards(const Text&, double, int64_t) { return {}; }
Record raid_plan(const Text&, const Text&, const Record&, const Record&) { return {}; }
// Neither this nor raid_plan() stores or launches a raid, so advance() has none to work through
// and returns 0.
Record fire(const Text&, const Text&, const Record&, const Record&) { return {}; }
// Level 0 for any day goes with base_factions() and bases() being empty.
int64_t base_level_for_day(int64_t) { return {}; }
List base_factions() { return {}; }
Record bases() { return {}; }
double garrison_power(const Text&, int64_t) { return {}; }
double retaliation_left(const Text&) { return {}; }
Text level_tech(int64_t) { return {}; }
Record base_info(const Text&) { return {}; }
Record strike_group(double) { return {}; }
Record garrison_side(const Text&, int64_t) { return {}; }
double strike_seconds(const Text&) { return {}; }
Record strike_preview(const Text&, double) { return {}; }
// An empty text does not mean that a strike will follow: start_strike() returns an empty Record
// and leaves finish_strike() nothing to end.
Text check_strike(const Text&, double) { return {}; }
Record start_strike(const Text&, double) { return {}; }
void finish_strike(const Record&) {}
Record strike_loot(const Text&, int64_t) { return {}; }

}
