// The orbits of a new system and the kind of world on each, from the inside out.
#pragma once
#include "base/random.h"
#include "rules/galaxy/StarSystem.h"

#include <vector>

struct Orbit { double au; Text body; };

std::vector<Orbit> draw_orbits(const Star& star, Random& rng);
