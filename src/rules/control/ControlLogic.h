// How many planets a mothership holds, and what its type gives to them. Owner of the section `control`.
#pragma once
#include "rules/core/places.h"

namespace ControlLogic {

int64_t limit(int64_t system);
int64_t limit_for_level(int64_t level);
int64_t used(int64_t system);
int64_t remaining(int64_t system);
int64_t level_needed(Place at);                        // of the mothership that looks after the system
Text can_take(Place at);                               // "" or the code of the refusal
Text slots_text(int64_t system);

// Bonuses are shares: 0.1 is a tenth more. For a resource they are sought under its id, "all" and its tier, "t1".
Text colony_pl_type(Place at);
double passive_sum(const Text& resource);              // from all colonies together, for all of them
double system_bonus(int64_t system, Key bonus);
double planet_bonus(Place at, Key bonus);
double capture_time_mult(Place at);

// All that counts for one place.
struct LocalBonuses {
    Record star, planet;
    double pop_growth = 0, level = 0;                  // the level factor of the mothership; 0 without one

    double of_star(Key bonus) const { return star.real(bonus) * level; }
    double of_planet(Key bonus) const { return planet.real(bonus) * level; }
    double mult(const Text& resource) const;           // of a colony there
    double depletion() const;                          // how fast its deposits empty; 1 without a mothership
};

LocalBonuses bonuses_at(Place at);
Record passive_totals();                               // by bonus name, before the cap
double passive_sum_of(const Record& totals, const Text& resource);

void migrate();

}
