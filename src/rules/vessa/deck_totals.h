// What all modules and districts of the deck amount to, before energy is short.
#pragma once
#include "base/values.h"

namespace VessaLogic {

struct Totals {
    int64_t count = 0;
    double energy_use = 0, pop = 0, life = 0, defense = 0, hangar = 0, storage = 0, build_speed = 0;
    Record raw, fx;                                    // yields per minute; effects that only add up
};

Totals total();

}
