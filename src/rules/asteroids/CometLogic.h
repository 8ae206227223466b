// Comets pass through every system on a schedule of the seed and stay for eight hours.
// Owner of the section `comets`, which only remembers the harvested ones.
#pragma once
#include "base/values.h"

namespace CometLogic {

double appear_at(int64_t system, int64_t n);
int64_t index_at(int64_t system, double t);            // -1 before the first
Text name_of(int64_t system, int64_t n);

struct Comet {                                         // that passes now
    int64_t n = -1, seed = 0;                          // seed: of its path
    double appear = 0, until = 0;
    bool taken = false;
    Text name = {};

    bool empty() const { return n < 0; }
};
Comet current(int64_t system);
double next_at(int64_t system);
void mark_taken(int64_t system, int64_t n);
bool present(int64_t system);
bool visible_for(int64_t system);
Comet active_visible(int64_t system);

void debug_force(int64_t system);                      // developers: a comet now

Record roll_loot(int64_t system, int64_t n);
Text loot_hint();                                      // what may be in it, in words

}
