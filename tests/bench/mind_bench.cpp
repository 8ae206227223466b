#include "base/clock.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/mind/MindCore.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "tests/bench/bench.h"

namespace {

// A minute in the heads of 160 people whom the player has met.
double mind_tick_us() {
    wall::pretend(1.9e9);
    Sim::new_game(7);
    for (int64_t i = 0; i < 160; ++i) NpcLogic::mark_met(NpcLogic::all().at(size_t(i)).id);
    return bench::milliseconds([] { MindCore::tick(60); }) * 1000;
}

const bench::Measure tick("mind_tick_us", "us", mind_tick_us);

}
