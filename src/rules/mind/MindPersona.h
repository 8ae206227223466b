// What somebody is like, from 0 to 1 in six ways: by temperament, calling and people, and a little by chance. Drives,
// moods and decisions all follow from it. Makes no record of anybody.
#pragma once
#include "base/values.h"

namespace MindPersona {

constexpr const char* CAPTAIN_PREFIX = "cap_";         // before the public id of a captain

struct Traits {
    double temper = 0.5, warmth = 0.5, openness = 0.5, risk = 0.5, order = 0.5, volatility = 0.5;
};

Traits of(const Text& id);
void clear_cache();

}
