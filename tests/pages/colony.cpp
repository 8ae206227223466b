// The colony screen: full and new, its menu, an order about to be given, and the first landing.
#include "kit/UiBackground.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/colony/BuildingArt.h"
#include "screens/colony/BuildingPlans.h"
#include "screens/colony/ColonyScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

ColonyScreen& show(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.set_screen("colony");
    return root.add<ColonyScreen>().cover();
}

ColonyScreen& show_late(Node& root) {
    late_game::build();
    return show(root);
}

Text found_first() {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place(0, 0);
    return ColonyLogic::found(0, 0);
}

Page full("colony", [](Node& root) { show_late(root); });
Page fresh("colony_new", [](Node& root) {
    const Text key = found_first();
    ColonyLogic::start_build(key, 3, 2, "mine");
    show(root);
});
Page menu("colony_menu", [](Node& root) {
    found_first();
    ColonyScreen& screen = show(root);
    screen.after_frames(3, [&screen] { screen.find<PlanView>()->cell_tapped(ColonyLogic::Cell{1, 3}); });
});
Page card("colony_card", [](Node& root) {
    ColonyScreen& screen = show_late(root);
    screen.after_frames(3, [&screen] { screen.open_card("building", "mine"); });
});
Page landing("colony_landing", [](Node& root) {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    show(root);
});

// Every building at its three levels.
Page buildings("colony_buildings", [](Node& root) {
    root.add<Drawing>([](Canvas& canvas, Vec2 size) {
        const int columns = 14;
        const float tile = size.x / float(columns);
        int place = 0;
        for (Text id : BuildingPlans::ids())
            for (int level = 1; level <= 3; ++level, ++place)
                BuildingArt::draw(canvas, {(float(place % columns) + 0.5f) * tile, (float(place / columns) + 0.75f) * tile * 0.86f}, tile * 0.92f, id, level, 0.6);
    }).cover();
});

}
