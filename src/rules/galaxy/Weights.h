// A choice among things of different likelihood. Their written order is part of every world.
#pragma once
#include "base/random.h"

#include <vector>

struct Weight { Text id; double weight; };

// One draw. "" when nothing weighs anything.
inline Text weighted(const std::vector<Weight>& pool, Random& rng) {
    List weights;
    for (const Weight& entry : pool) weights.append(entry.weight);
    int64_t chosen = rng.weighted(weights);
    return chosen < 0 ? Text() : pool[size_t(chosen)].id;
}
