// When encounters come. Each lot is drawn from its own generator, which the number of rolls moves on.
#pragma once
#include "base/random.h"

namespace NpcEventLogic {

constexpr double ROLL_MIN = 1200, ROLL_MAX = 2400;     // seconds from an answer to the next roll, the longest pause

enum class Lot { First = 1, Pick = 2, Pause = 3 };
Random lot(Lot salt);

}
