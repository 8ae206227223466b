// Whether the player can work on a daily task in the situation of this moment.
#pragma once
#include "base/random.h"
#include "rules/core/places.h"
#include "rules/daily/DailyLogic.h"

namespace DailyGates {

// What the task is about, often nothing; missing when it can't be done.
Record open(const DailyLogic::Template& task, Random& random);

bool open_to_terms(Place at);                          // natives who would talk, and have none with the player yet

}
