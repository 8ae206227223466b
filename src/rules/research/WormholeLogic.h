// Wormholes between systems: found by research, scans and events, and jumped through. Owner of the section `cosmology`.
#pragma once
#include "base/random.h"
#include "base/typed_record.h"
#include "rules/core/Clock.h"

namespace WormholeLogic {

constexpr int64_t STABILIZE_EXOTIC = 200, STABILIZE_SUPERALLOY = 10;

struct Wormhole : TypedRecord {
    using TypedRecord::TypedRecord;

    int64_t a() const { return whole("a", -1); }       // the systems that it joins
    int64_t b() const { return whole("b", -1); }
    bool stable() const { return flag("stable"); }
};

Record section();
List holes();                                          // grants those that research has promised
int64_t hole_between(int64_t a, int64_t b);            // an index, -1 when there is none

int64_t discover(int64_t from, const Text& src);
int64_t on_system_scanned(const Clock::Task& task);

double jump_cost(int64_t index);                       // exotic matter
double cooldown_seconds(int64_t index);
double ready_in();
Text can_jump(int64_t to);
Clock::Task jump(int64_t to, Random* rng = nullptr);   // rng: for the burst of a white hole, else one of its own

Text check_stabilize(int64_t index);
bool stabilize(int64_t index);

}
