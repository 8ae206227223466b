// Chance events of travel and research, and what the player chose. Owner of the section `events`.
#pragma once
#include "base/values.h"

namespace EventLogic {

Record section();                          // {flags, seen, queue}

}
