// What all captains share when they read and write.
#pragma once
#include "base/values.h"

namespace BotData {

Text canon_arch(const Text& name);         // "Pirate" is a "raider"; an unknown one stays, trimmed and small

}
