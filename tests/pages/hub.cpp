#include "kit/NeonButton.h"
#include "kit/UiBackground.h"
#include "platform/layout/Containers.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/materials/MaterialsLogic.h"
#include "screens/economy/StoragePanel.h"
#include "screens/hub/HubScreen.h"
#include "screens/vessa/ShipScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

HubScreen& screen(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("hub");
    root.add<Node>().cover().backdrop(true);
    return root.add<Margin>(10, 72, 10, 78).cover().add<HubScreen>();     // as the shell leaves room
}

void section(Node& root, const Text& id) {
    late_game::build();
    screen(root).show_section(id);
}

void fresh(Node& root, const Text& id) {
    Sim::new_game(7);
    screen(root).show_section(id);
}

void storage(Node& root) {
    section(root, "dash");
    StoragePanel::open(root).expand("metal");
}

void ship(Node& root, const Text& press) {
    late_game::build();
    for (Record task : Clock::tasks()) Clock::cancel_task(task.whole("id"));
    MaterialsLogic::reconcile();
    auto& ship = root.add<Margin>(10, 72, 10, 78).cover().add<ShipScreen>();
    ship.after_frames(3, [&ship, press] {
        if (auto* button = ship.find<NeonButton>(press)) button->press();
    });
}

Page pages[] = {{"hub", [](Node& root) { section(root, "dash"); }}, {"hub_new", [](Node& root) { fresh(root, "dash"); }},
                {"hub_power", [](Node& root) { section(root, "power"); }}, {"storage", storage},
                {"ship", [](Node& root) { ship(root, ""); }}, {"ship_workshop", [](Node& root) { ship(root, "Workshop"); }},
                {"hub_power_new", [](Node& root) { fresh(root, "power"); }}};

}
