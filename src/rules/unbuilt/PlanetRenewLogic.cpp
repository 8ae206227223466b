/*
 * Describes planets that never renew: the state tests are false, the cooling times are 0 and
 * start_impact() returns false, so process() has no impact to carry forward.
 */
#include "rules/system/PlanetRenewLogic.h"

// Not built yet.
namespace PlanetRenewLogic {

Record renew_of(const Record&) { return {}; }
bool is_renewing(const Record&) { return false; }
bool is_hot(const Record&) { return false; }
bool is_incoming(const Record&) { return false; }
Text visual_id(const Record&) { return {}; }
double cool_left(const Record&) { return 0; }
double incoming_progress(const Record&) { return 0; }
// A very large span rather than 0, because 0 would read as a hit at this very moment.
double since_hit(const Record&) { return 1e9; }
bool eligible(int64_t, int64_t) { return false; }
List zone_pool(int64_t, int64_t) { return {}; }
Text pick_new_type(int64_t, int64_t, int64_t) { return {}; }
double hit_delay(int64_t, int64_t, int64_t) { return 0; }
double cool_seconds() { return 0; }
bool start_impact(int64_t, int64_t) { return false; }
Record evacuate(const Text&) { return {}; }
void process() {}
void debug_force(int64_t, int64_t, const Text&, double) {}

}
