// No landings yet.
#include "rules/planetary_ops/Worlds.h"

namespace Worlds {

Record describe(int64_t, int64_t) { return {}; }
Record visible_planet(int64_t, int64_t) { return {}; }
int64_t available_planet(int64_t) { return -1; }

}
