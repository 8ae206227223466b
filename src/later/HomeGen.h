// A home system for each player of a shared galaxy: different worlds, equal worth.
#pragma once
#include "rules/galaxy/StarSystem.h"

namespace HomeGen {

constexpr double VALUE_REF = 5600;

Text star_id_for(int64_t seed);
Record generate(int64_t seed, const Text& name);       // empty when no attempt gave a system
List validate(const StarSystem& system);               // codes of what is wrong; empty when it is a good home

double system_value_of(const List& bodies);

}
