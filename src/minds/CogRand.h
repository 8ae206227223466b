// Chance without a generator: the same seed text gives the same result, everywhere and always.
#pragma once
#include "base/values.h"

#include <vector>

namespace CogRand {

uint32_t hash32(std::string_view seed);
double hashf(std::string_view seed);                                   // 0 <= x < 1
double range_f(std::string_view seed, double lo, double hi);
int64_t range_i(std::string_view seed, int64_t lo, int64_t hi);        // both ends included
bool chance(std::string_view seed, double p);
Value pick(const List& items, std::string_view seed);                  // nothing out of an empty list
Value pick_weighted(const List& items, const std::vector<double>& weights, std::string_view seed);
Text hex8(std::string_view seed);
double noise(std::string_view seed, double scale = 1);                 // round 0, seldom far from it

}
