// Whether characters have a mind at all, and what the captains' one makes of the player.
#pragma once
#include "base/values.h"

class Catalogue;

namespace BotMind {

Catalogue& catalogue();                    // data/bots/mind.json
bool enabled();                            // while false nobody remembers anything and nobody's mind is written to

}
