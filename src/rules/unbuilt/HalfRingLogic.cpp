// Neutral answers until the rules stand.
#include "rules/space/HalfRingLogic.h"

namespace HalfRingLogic {

Record cfg() { return {}; }
Record ring(int64_t) { return {}; }
// Empty braces on an int64_t give 0, so the level, the segments and the segment being built all
// read as 0.
int64_t level(int64_t) { return {}; }
int64_t segments(int64_t) { return {}; }
int64_t building_segment(int64_t) { return {}; }
// The declared constant rather than 0, so the upper limit keeps its value while level() stays at
// 0.
int64_t max_level() { return MAX_LEVEL; }
Record cost_at(int64_t, int64_t) { return {}; }
double build_seconds(int64_t, int64_t) { return {}; }
Text check_build(int64_t) { return {}; }
Record start_build(int64_t) { return {}; }
Record active_task(int64_t) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
Record base_output(int64_t) { return {}; }
bool is_sweeping(int64_t) { return {}; }
// A factor, so its neutral value is 1; output() is an amount and is 0.
double star_mult(int64_t, const Text&) { return 1; }
double output(int64_t, const Text&) { return {}; }
double energy_per_min(int64_t) { return {}; }
double plasma_per_min(int64_t) { return {}; }
double tritium_per_min(int64_t) { return {}; }
Record energy_provider() { return {}; }
int64_t advance(int64_t) { return {}; }
void advance_all() {}
// The same angle for any time passed in, so nothing turns.
double angle(int64_t, double) { return {}; }

}
