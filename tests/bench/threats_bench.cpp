#include "base/clock.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Orders.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/StarLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "tests/bench/bench.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr double START = 1.9e9, MINUTE = 60;

void begin() {
    wall::pretend(START);
    late_game::build();
}

void pass(double seconds) {
    wall::advance(seconds);
    Clock::advance_to_now();
}

// Raids, pirates and waves, and the rivals of the megastructures.
void threats() {
    pass(5);
    MegaLogic::advance();
    Orders::reconcile();
    ThreatLogic::advance();
}

// A whole minute of moons, stations, half rings, arcs and orbital stations is due each time.
void facilities() {
    pass(MINUTE);
    Orders::reconcile();
    OrbitalLogic::advance_all();
    StarLogic::advance_all();
}

double measured(void (*work)()) {
    begin();
    return bench::milliseconds(work);
}

const bench::Measure threat("threat_tick_ms", "ms", [] { return measured(threats); });
const bench::Measure facility("facility_tick_ms", "ms", [] { return measured(facilities); });
const bench::Measure bonus("mega_bonus_ns", "ns", [] {
    begin();
    return bench::nanoseconds([] { bench::keep(MegaLogic::bonus("energy_mult")); });
});

}
