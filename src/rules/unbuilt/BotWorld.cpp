// Nobody is there.
#include "rules/bots/BotWorld.h"

namespace BotWorld {

int64_t tick_light() { return 0; }

}
