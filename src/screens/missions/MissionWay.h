// Where the mission's button leads: to the very thing that its step lacks.
#pragma once
#include "kit/Navigator.h"

namespace MissionWay {

Destination now();
Destination of(const Record& condition);

}
