// Not built yet: answers as if there were none.
#include "rules/fleet/StarLogic.h"

namespace StarLogic {

Record star_of(int64_t) { return {}; }
int64_t star_tier(int64_t) { return 1; }
Record arcs() { return {}; }
Record arc(int64_t) { return {}; }
int64_t level(int64_t) { return {}; }
Record cost(int64_t) { return {}; }
Text check_build(int64_t) { return {}; }
// No task is created, so level() stays 0 after a call.
Record start_build(int64_t) { return {}; }
double capture(int64_t) { return {}; }
// Activity is a factor and rests at 1, whereas energy_per_min() is an amount and rests at 0;
// multiplying the two still gives 0.
double activity(int64_t) { return 1; }
double energy_per_min(int64_t) { return {}; }
int64_t advance(int64_t) { return {}; }
void advance_all() {}
void handle_task_finished(const Record&) {}
void reconcile() {}

}
