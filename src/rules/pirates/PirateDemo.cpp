// A raid under way, for pictures and for trying out: `--pirate-demo` in developer builds, and `--pirate-lair` to stand
// before the first lair.
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"

namespace PirateLogic {

void maybe_demo() {
    if (!DebugArgs::has("--pirate-demo") || !Sim::started() || st().flag("demo") || Clock::catching_up() > 0) return;
    st().set("demo", true);
    for (const char* ship : {"heavy_2", "agile_2", "lance_2"}) FleetLogic::add_ships(ship, 6);

    const Place colony = ColonyLogic::keys().at(0);
    if (Record home = ColonyLogic::get_colony(colony); !home.empty()) {
        const double now = Clock::base_seconds();
        announce_raid({.day = ThreatLogic::day(), .number = 99, .key = "demo", .at = now + HOUR, .warn_at = now},
                      {lairs().at(0).faction, colony, home.whole("system"), 90});
    }
    if (!DebugArgs::has("--pirate-lair") || lairs().empty()) return;
    Sim::state().record("galaxy").set("current_system", lairs().at(0).system);
    Sim::state_changed("galaxy");
}

}
