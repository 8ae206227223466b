// The very thing that the mission's step still lacks: its button leads there.
#pragma once
#include "rules/core/Destination.h"
#include "rules/missions/MissionLogic.h"

namespace MissionAim {

Destination now();                                     // of the active step
Destination of(const MissionLogic::Condition& condition);
int64_t star_of(const MissionLogic::Condition& condition);     // of the megastructure that a text calls {place}; -1 for none

}
