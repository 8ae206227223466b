#include "rules/battle/ScoutLogic.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "tests/late_game/late_game.h"

namespace {

// As many ships as she can command, most of them warships, some of them in the dock.
void build_fleet(Random& random) {
    const char* squadrons[] = {"scout_3", "recon_3", "collector_4", "miner_2", "harvester_2", "transport_3",
                               "heavy_4", "agile_4", "lance_4",     "heavy_3", "agile_3",     "lance_3"};
    for (const char* id : squadrons) FleetLogic::add_ships(id, random.whole(2, 4));
    while (FleetLogic::cp_free() >= FleetLogic::ship("heavy_4").cp) FleetLogic::add_ships("heavy_4");
    FleetLogic::promote({{"heavy_4", List::of(3, 2, 1)}, {"agile_4", List::of(2, 1, 0)}});
    FleetLogic::damage_ships({{"heavy_3", 1}, {"agile_3", 1}});
    ScoutLogic::add(9);
}

// Every module that fits, and a sister on station in another system.
void build_vessa(Random& random) {
    Record districts = Sim::state().record("ship").record("districts");
    for (auto [id, level] : districts) districts.set(id, random.whole(2, 4));
    VessaFleetLogic::fleet().record("vessas").record(VessaFleetLogic::MAIN_ID).set("level", 4);
    Record placed = VessaLogic::deck().record("mods");
    CellSize size = VessaLogic::grid_size();
    for (const VessaLogic::Module& module : VessaLogic::modules())
        for (int64_t cell = 0; cell < size.width * size.height; ++cell) {
            Text code = VessaLogic::check_place({cell % size.width, cell / size.width}, module.id);
            if (code == "shaft" || code == "zone" || code == "occupied") continue;
            placed.set(Cell{cell % size.width, cell / size.width}.key(),
                       Record{{"module", module.id}, {"rot", false}, {"level", random.whole(1, 3)}});
            break;
        }

    Record own = VessaFleetLogic::fleet();
    own.record("vessas").set("k2", Record{{"id", "k2"},
                                          {"type", "vessa_granary"},
                                          {"level", 3},
                                          {"state", "orbit"},
                                          {"home_system", 1},
                                          {"body", 0},
                                          {"deploys", 2},
                                          {"deployed_bodies", List::of("1:0")}});
    own.list("order").append("k2");
    own.set("next", 3);
}

const late_game::Part vessa(late_game::Turn::Facilities, "vessa", build_vessa);
const late_game::Part fleet(late_game::Turn::Fleet, "fleet", build_fleet);

}
