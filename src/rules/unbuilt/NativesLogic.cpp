/*
 * Answers as if no world had natives: kinds are "none", lists and records are empty, bonuses are 0
 * and factors are 1. Starting a policy, a study or a suppression returns an empty or false result
 * and stores nothing, so status and task queries do not change after it. The two override
 * variables at the end can hold a value, but the rolls return false whatever they contain.
 */
#include "rules/natives/NativesLogic.h"

// Not built yet.
namespace NativesLogic {

Record data() { return {}; }
Record first_contact_cfg() { return {}; }
Record section() { return {}; }
Record get_entry(const Text&) { return {}; }
// A real word, not empty text, and one that goes with is_peaceful() and is_free() both being
// false.
Text status(const Text&) { return "untouched"; }
Text pending_policy(const Text&) { return {}; }
bool is_peaceful(const Text&) { return false; }
bool is_peaceful_status(const Text&) { return false; }
bool is_free(const Text&) { return false; }
Record reputation() { return {}; }
int64_t marauder() { return 0; }
bool is_marauder() { return false; }
// Drops the amount: after adding 5, marauder() is still 0 and is_marauder() still false.
void add_marauder(int64_t) {}
// Compare with "none", not with empty text, to find that a body has no natives.
Text kind(int64_t, int64_t) { return "none"; }
bool is_candidate(const Record&) { return false; }
bool has_living_civ(int64_t, int64_t) { return false; }
bool is_visible(int64_t, int64_t) { return false; }
Record special_def(const Record&) { return {}; }
Record special_of(int64_t, int64_t) { return {}; }
List archetypes() { return {}; }
Record archetype(int64_t, int64_t) { return {}; }
// 1 and not 0, so dividing by it stays defined. It is no sign of natives, since has_living_civ()
// is false for the same body.
int64_t strength(int64_t, int64_t) { return 1; }
double bio_bonus(int64_t, int64_t) { return 0; }
double fleet_power() { return 0; }
List policies() { return {}; }
Record policy_def(const Text&) { return {}; }
bool is_violent(const Text&) { return false; }
Record policy_cost(const Text&) { return {}; }
double policy_seconds(int64_t, int64_t, const Text&) { return 0; }
// Needed power and fleet_power() are both 0, so a "power >= needed" test passes; it is
// start_policy() that begins nothing.
double power_needed(int64_t, int64_t, const Text&) { return 0; }
Record policy_gift(int64_t, int64_t, const Text&) { return {}; }
int64_t policy_reputation(int64_t, int64_t, const Text&) { return 0; }
bool focus_matches(int64_t, int64_t) { return false; }
// A fixed figure that destroy_roll() does not draw on: the roll is false each time, not true in 15
// of 100 cases.
double destroy_chance() { return 0.15; }
bool destroy_roll(const Text&) { return false; }
Text check_policy(int64_t, int64_t, const Text&) { return {}; }
Record start_policy(int64_t, int64_t, const Text&) { return {}; }
Text check_break(int64_t, int64_t) { return {}; }
bool break_pact(int64_t, int64_t) { return false; }
Record study_cost() { return {}; }
double study_seconds(int64_t, int64_t) { return 0; }
Text check_study(int64_t, int64_t) { return {}; }
Record start_study(int64_t, int64_t) { return {}; }
Record active_task(const Text&) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
int64_t advance() { return 0; }
Record policy_income(int64_t, int64_t, const Text&) { return {}; }
Text income_resource(int64_t, int64_t) { return {}; }
double science_per_min(int64_t, int64_t) { return 0; }
// A factor, hence 1, where the bonuses that follow are amounts to add, hence 0.
double yield_factor(const Text&) { return 1; }
int64_t pop_cap_bonus(const Text&) { return 0; }
double defense_bonus(const Text&) { return 0; }
double ally_power() { return 0; }
// Zero takes nothing off: a price of 200 times (1 - 0) is still 200.
double research_discount() { return 0; }
double uprising_chance(const Text&) { return 0; }
bool uprising_roll(const Text&, int64_t) { return false; }
bool uprising_active(const Text&) { return false; }
double uprising_remaining(const Text&) { return 0; }
Record suppress_cost() { return {}; }
Text check_suppress(const Text&) { return {}; }
bool suppress(const Text&) { return false; }
Text cost_text(const Record&) { return {}; }
Text amount_text(double) { return {}; }
// One variable for the whole program, so a value written from another file stays until it is
// written again.
int64_t destroy_override = -1;
int64_t uprising_override = -1;

}
