// The fleet's screen: new, in the late game, with ships in the yard, and the dossier of a ship.
#include "kit/pictures/UiBackground.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/research/AncientLogic.h"
#include "screens/fleet/FleetScreen.h"
#include "screens/fleet/FleetSummary.h"
#include "screens/fleet/Shipyard.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

FleetScreen& show(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen("fleet");
    root.add<Node>().cover().backdrop(true);
    return root.add<Margin>(10, 72, 10, 78).cover().add<FleetScreen>();   // as the shell leaves room
}

// Orders for some ships, of which the first are half done.
void order_ships() {
    for (const char* id : {"metal", "energy", "plasma", "he3", "titanium", "gems"}) Sim::add_resource(id, 1e6);
    for (const char* ship : {"scout", "collector", "collector"}) FleetLogic::start_build(ship);
    for (Clock::Task task : Clock::tasks()) {
        const double passed = 0.4 * (task.real("ends_at") - task.real("started_at"));
        task.add("started_at", -passed);
        task.add("ends_at", -passed);
    }
}

void show_new(Node& root) {
    Sim::new_game(7);
    show(root);
}

void show_late(Node& root, const char* tab) {
    late_game::build();
    FleetScreen& screen = show(root);
    screen.after_frames(2, [&screen, tab] { screen.find<Shipyard>()->show_tab(tab); });
}

void show_work(Node& root) {
    Sim::new_game(7);
    order_ships();
    show(root);
}

void show_dossier(Node& root, const char* ship) {
    late_game::build();
    FleetScreen& screen = show(root);
    screen.after_frames(3, [&screen, ship] { screen.open_card("ship", ship); });
}

void show_wheel(Node& root) {
    late_game::build();
    FleetScreen& screen = show(root);
    screen.after_frames(3, [&screen] {
        auto& fleet = *screen.find<FleetSummary>();
        fleet.ship_picked(Text("heavy_3"), fleet.window_rect().center());
    });
}

// One group is out, another has come back, and something old was found.
void show_expeditions(Node& root) {
    late_game::build();
    ExpeditionLogic::targets();                        // are drawn when first asked for
    const Record group = ExpeditionLogic::auto_group(), goal = ExpeditionLogic::section().list("targets").at(1);
    Record back = ExpeditionLogic::roll({{"target", goal}, {"ships", group}}, "1", "ship").saved();
    back.set("target", goal);
    ExpeditionLogic::section().set("last", back);
    ExpeditionLogic::send(0, group);
    AncientLogic::spawn_object("x1", 3);
    FleetScreen& screen = show(root);
    screen.after_frames(2, [&screen] { screen.open_card("part", "expedition"); });
}

// Pirates have been met on the way home.
void show_battle(Node& root) {
    late_game::build();
    const Record pirates = {{"pirate_heavy_3", Record{{"n", 9}, {"atk", 30}, {"def", 12}, {"hull", 90}, {"shield", 20}, {"line", "heavy"}}},
                            {"pirate_agile_2", Record{{"n", 30}, {"atk", 12}, {"def", 5}, {"hull", 30}, {"line", "agile"}}}};
    BattleLogic::fight(pirates, Battle::DEFENDER, 5, 0);
    BattleLogic::annotate_last({{"source", "ambush"}, {"faction", "biomorph"}, {"rewards", Record{{"metal", 1200}, {"titanium", 40}}}});
    FleetScreen& screen = show(root);
    screen.after_frames(2, [&screen] { screen.find<NeonButton>("LastBattle")->press(); });
}

// Machines were too strong, and the fleet withdrew.
void show_defeat(Node& root) {
    late_game::build();
    const Record machines = {{"cyber_glitch_drone", Record{{"n", 8}, {"atk", 900}, {"def", 300}, {"hull", 4000}, {"line", "light"}}}};
    BattleLogic::fight(machines, Battle::ATTACKER, 5, -1);
    BattleLogic::annotate_last({{"source", "cyber"}, {"level", 9}, {"line", "light"}, {"target", "Glitch drone"}});
    FleetScreen& screen = show(root);
    screen.after_frames(2, [&screen] { screen.open_card("part", "battle"); });
}

Page pages[] = {{"fleet", [](Node& root) { show_late(root, "heavy"); }},
                {"fleet_new", show_new},
                {"fleet_work", show_work},
                {"fleet_battle", show_battle},
                {"fleet_defeat", show_defeat},
                {"fleet_exp", show_expeditions},
                {"fleet_wheel", show_wheel},
                {"fleet_ship", [](Node& root) { show_dossier(root, "heavy_3"); }},
                {"fleet_ship_far", [](Node& root) { show_dossier(root, "scout_5"); }}};

}
