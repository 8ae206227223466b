// Far travelled: a third of the home galaxy visited, half of it known, the first of the other galaxies open.
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "tests/late_game/late_game.h"

namespace {

constexpr int64_t VISITED = 36, KNOWN = 60;

void travel_far(Random&) {
    Record galaxy = Sim::state().record("galaxy");
    galaxy.set("nav_floor", 5);
    GalaxyGen::ensure();
    SystemLogic::debug_mark_scanned(0);
    for (int64_t i = 1; i < KNOWN; ++i) {
        galaxy.list("known").append(i);
        if (i >= VISITED) continue;
        galaxy.list("visited").append(i);
        SystemLogic::debug_mark_scanned(i);
    }
}

late_game::Part part(late_game::Turn::Galaxy, "galaxy", travel_far);

}
