#include "rules/research/AncientLogic.h"

#include "rules/battle/DebrisLogic.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/ResearchLogic.h"

namespace AncientLogic {

// A game in which harvests, debris and decoding can be tried at once. Once per game.
void debug_demo() {
    if (!DebugArgs::enabled() || !Sim::started() || section().flag("demo")) return;

    section().set("demo", true);
    for (Text id : {"energy", "metal", "water", "volatiles"})
        if (double missing = 5000 - Sim::get_resource(id); missing > 0) Sim::add_resource(id, missing);
    for (auto [id, count] :
         Record{{"recon_1", 1}, {"agile_1", 3}, {"transport", 2}, {"harvester_1", 2}, {"harvester_2", 2}})
        FleetLogic::add_ships(id, count.whole());
    DebrisLogic::add(GalaxyLogic::current_index(), {{"metal", 640}, {"energy", 120}},
                     {{"titanium", 18}, {"iridium", 6}});
    spawn_object("demo", 3);
    if (!ResearchLogic::is_done("res_salvage")) ResearchLogic::data().list("done").append("res_salvage");
    Sim::state_changed("all");
}

}
