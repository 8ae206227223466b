#include "rules/research/WormholeLogic.h"

namespace WormholeLogic {

const Record STABILIZE_COST = {{"exotic", 200}, {"superalloy", 10}};

Record section() { return {}; }
List holes() { return {}; }
int64_t hole_between(int64_t, int64_t) { return -1; }
List links_at(int64_t) { return {}; }
int64_t other_end(int64_t, int64_t) { return -1; }
int64_t pick_target(int64_t, const Text&) { return -1; }
int64_t discover(int64_t, const Text&) { return -1; }
double scan_chance() { return 0; }
int64_t on_system_scanned(const Record&) { return -1; }
Record jump_cost(int64_t) { return {}; }
double cooldown_seconds(int64_t) { return 0; }
double ready_in() { return 0; }
Text can_jump(int64_t) { return {}; }
Record jump(int64_t, Random*) { return {}; }
Record white_hole_burst(Random&) { return {}; }
Text check_stabilize(int64_t) { return {}; }
bool stabilize(int64_t) { return false; }

}
