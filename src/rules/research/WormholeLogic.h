// Wormholes between systems: found by research, scans and events, and jumped through. Owner of the section `cosmology`.
#pragma once
#include "base/random.h"

namespace WormholeLogic {

extern const Record STABILIZE_COST;

Record section();
List holes();                                          // grants those that research has promised
int64_t hole_between(int64_t a, int64_t b);            // an index, -1 when there is none
int64_t other_end(int64_t index, int64_t system);

int64_t discover(int64_t from, const Text& src);
int64_t on_system_scanned(const Record& task);

Record jump_cost(int64_t index);
double cooldown_seconds(int64_t index);
double ready_in();
Text can_jump(int64_t to);
Record jump(int64_t to, Random* rng = nullptr);

Text check_stabilize(int64_t index);
bool stabilize(int64_t index);

}
