// The lots that NpcEventLogic draws: each from its own generator, which the number of rolls moves on.
#pragma once
#include "base/random.h"

namespace NpcEventLogic {

enum class Lot { First = 1, Pick = 2, Pause = 3 };
Random lot(Lot salt);

}
