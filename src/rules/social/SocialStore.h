// The two sections of the profile that SocialLogic keeps, healed on every access.
#pragma once
#include "base/clock.h"
#include "base/values.h"

namespace SocialStore {

// Also what is due more than a day ahead: it was written while the device's clock was wrong.
inline bool has_come(double due) { return due <= wall::now() || due > wall::now() + 86400; }

Record friends();                                      // {list, incoming, outgoing, blocked, notices}
Record letters();                                      // {threads, queue, reports, me}
void hear_answers();                                   // of captains whom the player has asked to be friends

}
