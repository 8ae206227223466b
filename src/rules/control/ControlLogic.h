// How many planets a mothership holds, and what its type gives to them. Owner of the section `control`.
#pragma once
#include "base/values.h"

namespace ControlLogic {

Record vessa_for(int64_t system);
int64_t limit(int64_t system);
int64_t limit_for_level(int64_t level);
int64_t used(int64_t system);
int64_t remaining(int64_t system);
Record summary(int64_t system);                        // {has_vessa, limit, used, left, level, over}
Text can_take(int64_t system, int64_t body);           // "" or the code of the refusal
Text slots_text(int64_t system);

Text pl_type(int64_t system, int64_t body);
Text colony_pl_type(const Text& key);
List keys_for(const Text& resource);
double passive_sum(const Text& resource);
double passive_mult(const Text& resource);
double pop_growth_bonus(const Text& key);
double system_bonus(int64_t system, const Text& bonus);
double planet_bonus(int64_t system, int64_t body, const Text& bonus);
double colony_mult(const Text& key, const Text& resource);
double capture_time_mult(int64_t system, int64_t body);

void migrate();

}
