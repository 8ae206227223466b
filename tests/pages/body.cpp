#include "kit/pictures/UiBackground.h"
#include "platform/layout/Containers.h"
#include "rules/body/BodyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/body/BodyGlobe.h"
#include "screens/body/BodyScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

void show(Node& root) {
    root.add<UiBackground>().set_screen("body");
    root.add<BodyScreen>().cover();
}

template <int64_t body> void world(Node& root) {
    late_game::build();
    SystemLogic::debug_mark_scanned(0);
    SystemLogic::select_body({0, body});
    show(root);
}

// As the system map paints them.
Page globes("body_globes", [](Node& root) {
    auto& grid = root.add<Grid>(7, 4).cover();
    List bodies;
    for (const char* id : {"b_earthlike", "b_ocean", "b_desert", "b_mars", "b_ice", "b_lava", "b_iron", "b_eyeball", "b_carbon",
                           "b_diamond", "b_machine",
                           "b_silicate", "m_icy_ocean", "m_volcanic", "b_rogue", "d_dwarf_planet", "b_cold_jovian", "b_hot_jupiter",
                           "b_ice_giant", "b_venus", "b_chthonian"})
        bodies.append(Record{{"id", id}, {"name", id}, {"scanned", true}});
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i) grid.add<BodyGlobe>().expand().show_world(bodies, i, {});
});

Page earth("body_world", world<0>);
Page belt("body_belt", world<2>);
Page giant("body_giant", world<3>);
Page star("body_star", [](Node& root) {
    late_game::build();
    BodyLogic::set_current(SystemGen::ensure(0).text("star_id"));
    show(root);
});

}
