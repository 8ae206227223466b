// The very thing that the mission's step still lacks: its button leads there.
#pragma once
#include "rules/missions/MissionLogic.h"

struct MissionAim {
    Text screen;                                       // "" when there is nowhere to go
    Text card = {}, id = {};                           // what to open there: "tech" and "spc_tide", "site" and "0:2/mine"

    bool empty() const { return screen.empty(); }

    static MissionAim of(const MissionLogic::Condition& condition);
    static int64_t star_of(const MissionLogic::Condition& condition);   // of the megastructure that a text calls {place}; -1 for none
};
