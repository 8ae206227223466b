// The last step of every galaxy: a few neutron stars of each rare kind, neither none nor a sky full of them.
#pragma once
#include "base/values.h"

namespace StellarPopulation {

void apply(const List& systems, int64_t seed);

}
