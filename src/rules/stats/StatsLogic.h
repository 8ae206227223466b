// Counters and measures of how the game goes. Owner of the section `stats`.
#pragma once
#include "base/values.h"

namespace StatsLogic {

void note(const Text& key, int64_t n = 1);
double metric(const Text& id);
void invalidate();
void advance();
Text fmt_full(double v);                   // "1 234 567"

}
