// Where the mission's button leads: to the very thing that its step lacks, or, while that takes its time, to what can begin
// meanwhile.
#pragma once
#include "kit/Navigator.h"

struct MissionWay {
    Destination to;
    Text meanwhile = {};                               // what waits there, in words; "" for the step itself

    static MissionWay now();
    friend bool operator==(const MissionWay&, const MissionWay&) = default;
};
