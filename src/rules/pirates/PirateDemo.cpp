// A raid under way, for pictures and for trying out: `--pirate-demo` in developer builds, and `--pirate-lair` to stand
// before the first lair.
#include "rules/colony/ColonyLogic.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"

namespace PirateLogic {

void maybe_demo() {
    if (!DebugArgs::has("--pirate-demo") || !Sim::started() || st().flag("demo")) return;
    st().set("demo", true);
    for (const char* ship : {"heavy_2", "agile_2", "lance_2"}) FleetLogic::add_ships(ship, 6);

    const Text colony = ColonyLogic::keys().at(0).text();
    if (Record home = ColonyLogic::get_colony(colony); !home.empty()) {
        Record slot{{"day", day()},      {"i", 99},         {"key", "demo"},
                    {"t", now() + HOUR}, {"warn_t", now()}, {"elite", false}};
        announce_raid(slot, {{"fid", lairs().at(0).record().text("faction")},
                             {"colony", colony},
                             {"system", home.get("system")},
                             {"r", 90.0}});
    }
    if (!DebugArgs::has("--pirate-lair") || lairs().empty()) return;
    Sim::state().record("galaxy").set("current_system", lairs().at(0).record().get("system"));
    Sim::state_changed("galaxy");
}

}
