// Rewards that the player takes by hand: of the day, of a chapter, of a league. Whoever pays one says so here.
#pragma once
#include "base/signal.h"

namespace Rewards {

extern Signal<> claimed;

}
