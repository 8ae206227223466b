// The bag and the shop: full, as a new player finds them, and with what a press opens.
#include "base/text.h"
#include "kit/hub/HubWidgets.h"
#include "kit/pictures/UiBackground.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/ShopLogic.h"
#include "screens/hub/HubScreen.h"
#include "tests/pages/pages.h"

namespace {

void show(Node& root, const char* section, const Text& press = {}) {
    root.add<UiBackground>().set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    auto& hub = root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();
    hub.show_section(section);
    hub.after_frames(5, [&hub, press] {
        auto* button = press.empty() ? nullptr : hub.find<NeonButton>(press);
        if (!button) return;
        button->above<Scroll>()->reveal(*button);
        button->after_frames(2, [button] { button->press(); });
    });
}

void bag(Node& root, const Text& press = {}) {
    Sim::new_game(7);
    SystemGen::ensure(0).set("scanned", true);
    Clock::start_task("colony_build", 7200);
    for (const char* id : {"pack_settler", "skip_build_15m", "skip_research_1h", "shield_planet_24h", "haste_1h", "load_metal",
                           "plasma_drip_8h", "tp_recall", "tp_orbit", "drawer_odds"})
        ShopLogic::add_item(id, 2);
    ShopLogic::use("shield_planet_24h");
    show(root, "inventory", press);
}

void shop(Node& root, double dark_matter, const Text& press = {}) {
    Sim::new_game(7);
    Sim::add_resource("dark_matter", dark_matter);
    show(root, "shop", press);
}

void empty_bag(Node& root) {
    Sim::new_game(7);
    show(root, "inventory");
}

Page pages[] = {{"bag", [](Node& root) { bag(root); }}, {"bag_pack", [](Node& root) { bag(root, "use:pack_settler"); }},
                {"bag_leap", [](Node& root) { bag(root, "use:tp_orbit"); }}, {"bag_empty", empty_bag},
                {"shop", [](Node& root) { shop(root, 50); }}, {"shop_new", [](Node& root) { shop(root, 0); }},
                {"shop_coats", [](Node& root) { shop(root, 100, "cosmetics"); }},
                {"shop_buy", [](Node& root) { shop(root, 0, "buy:skip_build_15m"); }}};

}
