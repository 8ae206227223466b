// The bag: full, with a trunk looked at, and as a new player finds it.
#include "kit/HubWidgets.h"
#include "kit/UiBackground.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "screens/hub/HubScreen.h"
#include "tests/pages/pages.h"

namespace {

void bag(Node& root, const Text& item) {
    Sim::new_game(7);
    if (!item.empty()) {
        Clock::start_task("colony_build", 7200);
        for (const char* id : {"pack_settler", "skip_build_15m", "skip_research_1h", "finish_build", "shield_planet_8h", "shield_planet_3d", "plasma_flask",
                               "load_metal", "tp_recall", "tp_orbit", "drawer_odds", "haste_24h"})
            ShopLogic::add_item(id, 2);
        ShopLogic::use("shield_planet_8h");
    }
    root.add<UiBackground>().set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    auto& hub = root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();
    hub.show_section("inventory");
    hub.after_frames(3, [&hub, item] {
        if (auto* cell = hub.find<HubWidgets::Card>(item)) cell->pressed();
    });
}

Page pages[] = {{"bag", [](Node& root) { bag(root, "pack_settler"); }}, {"bag_task", [](Node& root) { bag(root, "skip_build_15m"); }},
                {"bag_empty", [](Node& root) { bag(root, ""); }}};

}
