// Whether the player can work on a daily task in the situation of this moment.
#pragma once
#include "base/random.h"

namespace DailyGates {

Record open(const Record& task, Random& random);       // what the task is about, often nothing; missing when it can't be done

}
