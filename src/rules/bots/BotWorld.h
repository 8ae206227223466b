// The captains who live beside the player: when they are there, what they say and trade.
#pragma once
#include "base/values.h"

namespace BotWorld {

int64_t tick_light();                      // once a minute; messages delivered

}
