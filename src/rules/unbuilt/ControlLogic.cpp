/*
 * Gives every system the same neutral control figures: no slots, bonuses of 0 and multipliers of
 * 1, none of which depend on earlier calls.
 */
#include "rules/control/ControlLogic.h"

namespace ControlLogic {

Record vessa_for(int64_t) { return {}; }
int64_t limit(int64_t) { return 0; }
// Fixed at 2 for every level and not fed into limit(), which is 0; remaining() matches limit()
// minus used().
int64_t limit_for_level(int64_t) { return 2; }
int64_t used(int64_t) { return 0; }
int64_t remaining(int64_t) { return 0; }
Record summary(int64_t) { return {}; }
Text can_take(int64_t, int64_t) { return {}; }
Text slots_text(int64_t) { return {}; }
Text pl_type(int64_t, int64_t) { return {}; }
Text colony_pl_type(const Text&) { return {}; }
List keys_for(const Text&) { return {}; }
double passive_sum(const Text&) { return 0; }
double passive_mult(const Text&) { return 1; }
double pop_growth_bonus(const Text&) { return 0; }
double system_bonus(int64_t, const Text&) { return 0; }
double planet_bonus(int64_t, int64_t, const Text&) { return 0; }
double colony_mult(const Text&, const Text&) { return 1; }
double capture_time_mult(int64_t, int64_t) { return 1; }
void migrate() {}

}
