// Nothing is counted.
#include "rules/stats/StatsLogic.h"

#include "base/text.h"

namespace StatsLogic {

void note(const Text&, int64_t) {}
// Stays 0 after note(), which keeps nothing, so invalidate() has no figure to drop.
double metric(const Text&) { return 0; }
void invalidate() {}
void advance() {}
Text fmt_full(double v) { return text::fixed(v, 0); }

}
