/*
 * Reports that no planet is held: limit() and used() are both 0, no miner is present, and
 * contract() and evict() return false. miner_factor() gives 1, so output multiplied by it keeps
 * its size. No call changes state, which leaves reconcile() nothing to settle.
 */
#include "rules/control/PlanetControl.h"

namespace PlanetControl {

Record ensure() { return {}; }
Record body_of(int64_t, int64_t) { return {}; }
Text control_class(int64_t, int64_t) { return {}; }
bool is_super(int64_t, int64_t) { return false; }
int64_t limit(int64_t) { return 0; }
int64_t used(int64_t) { return 0; }
Text can_take(int64_t, int64_t) { return {}; }
void reconcile() {}
bool has_miner(int64_t, int64_t) { return false; }
Text miner_state(int64_t, int64_t) { return {}; }
double miner_factor(int64_t, int64_t) { return 1; }
Text check_miner(int64_t, int64_t, const Text&) { return {}; }
bool contract(int64_t, int64_t) { return false; }
bool evict(int64_t, int64_t) { return false; }
bool is_storm(const Text&, int64_t) { return false; }

}
