// The very thing that the mission's step still lacks, and what else can begin meanwhile: the strip of guidance, the
// headquarters and Science all lead there.
#pragma once
#include "base/text.h"

#include <vector>

struct MissionAim {
    Text screen;                                       // "" when there is nowhere to go
    Text card = {}, id = {};                           // what to open there: "tech" and "spc_tide", "building" and "mine"

    bool empty() const { return screen.empty(); }

    static MissionAim now();                           // of the active step
    static MissionAim of(const Record& condition);
    static int64_t star_of(const Record& condition);   // the lair or megastructure that a text calls {place}; -1 for none

    static Text wanted_tech();                         // what mission and colonies wait for; "" when they wait for none
    static Text idle_research();                       // a tech that could begin at once in a free place
    static bool waits();                               // the step goes on by itself, or lacks only time and means
    static std::vector<MissionAim> meanwhile(size_t most = 9);     // what can begin at once, the most useful first
};
