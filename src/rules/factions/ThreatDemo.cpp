// Trouble on demand, for pictures and for trying out: `--threat-demo` in developer builds.
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/system/SystemLogic.h"

namespace ThreatLogic {

namespace {

constexpr double DAY_NINE = 8.4 * DAY;
constexpr double STOCK = 4200;
constexpr double RAIDS[] = {40, 90, 400};   // two to beat off, one to lose

Place some_colony() {
    if (const Place first = ColonyLogic::keys().at(0); !first.empty()) return first;
    SystemLogic::debug_mark_scanned(0);
    for (int64_t body = 0; body < 12; ++body)   // the one that the mothership orbits
        if (const Place at = ColonyLogic::found({0, body}, true); !at.empty()) return at;
    return {};
}

}


void demo_setup() {
    if (!DebugArgs::has("--threat-demo") || !Sim::started() || ts().flag("demo")) return;
    ts().set("demo", true);
    Clock::skip(std::max(DAY_NINE - Clock::base_seconds(), 0.0));

    for (const char* id : {"metal", "energy", "water", "volatiles", "he3", "plasma"})
        Sim::add_resource(id, STOCK - Sim::get_resource(id));
    for (const char* ship : {"heavy_1", "agile_1", "lance_1"}) FleetLogic::add_ships(ship, 4);
    const Place colony = some_colony();
    const std::vector<Text> raiders = base_factions();
    for (size_t i = 0; i < std::size(RAIDS); ++i) {
        force_strength = RAIDS[i];
        fire(colony, raiders.at(i + 1));
    }
    force_strength = -1;
    for (const Text& raider : raiders)
        ts().record("retal").set(raider, Record{{"until", Clock::base_seconds() + DAY}, {"R", 60.0}, {"system", 0}});
    Sim::state_changed("factions");
}

}
