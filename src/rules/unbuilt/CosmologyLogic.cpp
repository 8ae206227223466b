/*
 * Leaves every system unaffected: bonuses are 0, multipliers are 1, and no string or event is ever
 * reported.
 */
#include "rules/research/CosmologyLogic.h"

namespace CosmologyLogic {

Record section() { return {}; }
bool compact(int64_t) { return false; }
double energy_bonus(int64_t) { return 0; }
double exotic_bonus(int64_t) { return 0; }
double solar_mult(int64_t) { return 1; }
List string_anchors() { return {}; }
double string_distance(int64_t) { return 0; }
bool on_string(int64_t) { return false; }
double string_mult(int64_t, int64_t) { return 1; }
double lens_range() { return 0; }
double lens_ready_in() { return 0; }
Text can_lens(int64_t) { return {}; }
bool lens_scan(int64_t) { return false; }
// An interval of 0 must not be used as a divisor; event_due() gives the plain answer, false.
double event_interval() { return 0; }
bool event_due() { return false; }
Text roll_event() { return {}; }

}
