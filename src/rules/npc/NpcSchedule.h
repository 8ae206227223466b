// What the files of the encounters share.
#pragma once
#include "base/random.h"
#include "rules/npc/NpcEventLogic.h"

namespace NpcEventLogic {

constexpr double ROLL_MIN = 1200, ROLL_MAX = 2400;     // seconds from an answer to the next roll, the longest pause

enum class Lot { First = 1, Pick = 2, Pause = 3 };     // each is drawn from its own generator, which the number of rolls moves on
Random lot(Lot salt);

Text check_needs(const Event& event, const Record& needs);     // of an encounter, or of an answer

}
