// Not built yet: answers as if there were none.
#include "rules/body/PlanetStyle.h"

namespace PlanetStyle {

Record defaults() { return {}; }
Record style_for(const Text&, int64_t) { return {}; }
Record ring_spec(const Text&) { return {}; }
Colour texture_tint(int64_t) { return {1, 1, 1}; }
Text ring_profile() { return {}; }

}
