#include "base/text.h"
#include "base/translate.h"
#include "platform/layout/Scroll.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/galaxy/GalaxyScreen.h"
#include "screens/main/MainScreen.h"
#include "screens/pirates/PiratePanel.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

GalaxyScreen& late_screen(Node& root) {
    late_game::build();
    Sim::add_resource("plasma", 5000);
    auto& screen = root.add<GalaxyScreen>();
    screen.cover();
    return screen;
}

int64_t reachable() {
    for (int64_t i = GalaxyGen::COUNT - 1; i > 0; --i)
        if (GalaxyLogic::can_travel(i).empty()) return i;
    return 1;
}

void card(Node& root) { late_screen(root).focus_system(reachable()); }

void route(Node& root) {
    auto& screen = late_screen(root);
    int64_t to = reachable();
    Clock::Task trip = GalaxyLogic::start_travel(to);
    trip.add("started_at", -0.45 * GalaxyLogic::duration_to(to));
    screen.focus_system(to);
}

void universe(Node& root) { late_screen(root).find<UniverseList>()->toggle(GalaxyGen::HOME_ID); }

void fresh(Node& root) {
    Sim::new_game(7);
    root.add<GalaxyScreen>().cover();
}

void near(Node& root, float factor) {
    auto& screen = late_screen(root);
    screen.after_frames(5, [&screen, factor] {
        auto& map = *screen.find<GalaxyMap>();
        map.zoom_at(map.chart().view.focus(), factor);
        map.center_on(GalaxyLogic::current_index());
    });
}

void structure(Node& root) {
    MegaLogic::reveal_all();
    auto& screen = late_screen(root);
    for (const MegaLogic::Structure& object : MegaLogic::known_objects())
        if (!MegaLogic::is_player(object.id)) return screen.focus_system(object.system);
}

void nexus(Node& root) {
    auto& screen = late_screen(root);
    NexusLogic::reveal_all();
    screen.focus_system(NexusLogic::nexus_site().system);
}

void wheel(Node& root) {
    auto& screen = late_screen(root);
    screen.after_frames(5, [&screen] {
        screen.find<GalaxyMap>()->system_selected(reachable());
        screen.find<GalaxyWheel>()->focus_on("travel");
    });
}

void lair(Node& root) {
    auto& screen = late_screen(root);
    for (const PirateLogic::Lair& lair : PirateLogic::lairs())
        if (PirateLogic::known(lair.system)) return screen.focus_system(lair.system);
}

void pirates(Node& root) {
    late_game::build();
    auto& panel = root.add<Margin>(20).cover().add<Scroll>().add<NeonPanel>().set_title(tr("pirates.title"), "pirate");
    panel.add<PiratePanel>();
}

void beyond_the_gate(Node& root) {
    auto& screen = late_screen(root);
    GalaxyGen::ensure_extras();
    screen.focus_system(GalaxyGen::COUNT + 3);
}

void shell_card(Node& root) {
    late_game::build();
    Sim::add_resource("plasma", 5000);
    DebugArgs::set(List::of("--no-start", "--screen=galaxy", fmt("--galaxy-focus=%d", reachable())));
    root.add<MainScreen>(nullptr);
}

Page in_shell("galaxy_shell", shell_card, 2);
Page far("galaxy_beyond", beyond_the_gate);
Page pages[] = {{"galaxy_lair", lair}, {"pirates", pirates}, {"galaxy_wheel", wheel}, {"galaxy_structure", structure},
                {"galaxy_nexus", nexus},
                {"galaxy_near", [](Node& root) { near(root, 3); }}, {"galaxy_close", [](Node& root) { near(root, 8); }},
                {"galaxy_new", fresh}, {"galaxy_card", card}, {"galaxy_route", route}, {"galaxy_universe", universe}};

}
