// The colony screen: full and new, its menu, an order about to be given, and the first landing.
#include "base/random.h"
#include "base/translate.h"
#include "kit/pictures/UiBackground.h"
#include "platform/widgets/Choice.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/colony/ColonyScreen.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/BuildingPlans.h"
#include "screens/colony/art/BuildingStyle.h"
#include "screens/colony/art/ColonyGround.h"
#include "screens/colony/build/BuildMenu.h"
#include "screens/colony/build/BuildRec.h"
#include "screens/colony/founding/LandingSplash.h"
#include "screens/colony/plan/ColonyGrid.h"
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

Place found_first() {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    return ColonyLogic::found({0, 0});
}

Page full("colony", [](Node& root) { show_late(root); });
Page fresh("colony_new", [](Node& root) {
    const Place at = found_first();
    ColonyLogic::start_build(at, {3, 2}, "mine");
    show(root);
});
// The command centre is being raised, as it was advised.
Page growing("colony_growing", [](Node& root) {
    const Place world = found_first();
    Record colony = ColonyLogic::get_colony(world), cells = colony.record("cells");
    for (const char* at : {"0,0", "1,0", "2,0", "3,0", "4,0", "5,0"}) cells.set(at, Record{{"module", "power_solar"}, {"level", 1}});
    for (const char* id : {"metal", "water", "energy"}) Sim::add_resource(id, 1e6);
    ColonyLogic::start_upgrade(world, {2, 2});
    show(root);
});
Page menu("colony_menu", [](Node& root) {
    found_first().key();
    ColonyScreen& screen = show(root);
    screen.after_frames(3, [&screen] { screen.find<PlanView>()->cell_tapped(Cell{1, 3}); });
});
Page card("colony_card", [](Node& root) {
    ColonyScreen& screen = show_late(root);
    screen.after_frames(3, [&screen] { screen.open_card("building", "mine"); });
});
Page list("colony_list", [](Node& root) {
    ColonyScreen& screen = show_late(root);
    screen.after_frames(3, [&screen] { screen.find<Choice>()->press(); });
});
// Grown colonies on one world of each kind.
constexpr const char* WORLDS[] = {"b_earthlike", "b_ice", "b_lava", "b_cold_jovian", "b_ocean", "b_snowball"};
template <size_t number> void show_world(Node& root) {
    late_game::build();
    ColonyScreen& screen = show(root);
    for (Place at : ColonyLogic::keys())
        if (ColonyLogic::get_colony(at).text("body_id") == WORLDS[number]) screen.select_colony(at);
}
Page worlds[] = {{"colony_0", show_world<0>}, {"colony_1", show_world<1>}, {"colony_2", show_world<2>},
                 {"colony_3", show_world<3>}, {"colony_4", show_world<4>}, {"colony_5", show_world<5>}};

// The plan alone, as large as the study that it was drawn after.
Page plan("colony_plan", [](Node& root) {
    late_game::build();
    for (Place at : ColonyLogic::keys())
        if (ColonyLogic::get_colony(at).text("body_id") == "b_earthlike") root.add<ColonyGrid>().cover().view({at, {}, {}, {}, false});
});

Page industrial("colony_industrial", [](Node& root) {
    show_world<0>(root);
    BuildingStyle::choose("industrial");
});

// Sites of all ages, and two buildings that are being raised.
Page work("colony_work", [](Node& root) {
    const Place world = found_first();
    for (const char* id : {"metal", "water", "energy", "volatiles"}) Sim::add_resource(id, 1e6);
    Record colony = ColonyLogic::get_colony(world), cells = colony.record("cells");
    cells.record("2,2").set("level", 5);
    for (const char* at : {"1,1", "4,2"}) cells.set(at, Record{{"module", "power_solar"}, {"level", 2}});
    const char* rising[] = {"mine", "depot", "observatory", "water_intake"};
    for (int64_t i = 0; i < 4; ++i) {
        Clock::Task task = ColonyLogic::start_build(world, {i + 1, 4 - i % 2}, rising[i]);
        const double passed = (task.real("ends_at") - task.real("started_at")) * (0.1 + 0.28 * double(i));
        task.add("started_at", -passed);
        task.add("ends_at", -passed);
    }
    auto& plan = root.add<ColonyGrid>().cover();
    plan.view({world, {1, 1}, {}, {}, false});
    plan.after_frames(2, [&plan] { plan.play(BuildFx::Kind::Complete, {4, 2}); });
}, 0.6);

Page confirm("colony_confirm", [](Node& root) {
    found_first().key();
    Sim::add_resource("metal", 10 - Sim::get_resource("metal"));
    ColonyScreen& screen = show(root);
    screen.after_frames(3, [&screen] { screen.find<BuildRec>()->do_pressed(ColonyLogic::next_step(ColonyLogic::keys().at(0))); });
    screen.after_frames(8, [&screen] { screen.find<PlanView>()->cell_tapped(Cell{3, 3}); });
});
Page unseen("colony_unseen", [](Node& root) {
    Sim::new_game(late_game::SEED);
    show(root);
});
Page founding("colony_founding", [](Node& root) {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    show(root);
});
Page awaited("colony_awaited", [](Node& root) {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::start_move({0, 0});
    show(root);
});
Page ready("colony_ready", [](Node& root) {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    show(root);
});
Page landing("colony_landing", [](Node& root) {
    LandingSplash::show_on(show(root), found_first());
}, 2.2);
Page placing("colony_placing", [](Node& root) {
    found_first().key();
    ColonyScreen& screen = show(root);
    screen.after_frames(3, [&screen] { screen.find<BuildRec>()->do_pressed(ColonyLogic::next_step(ColonyLogic::keys().at(0))); });
});
Page info("colony_info", [](Node& root) {
    found_first().key();
    ColonyScreen& screen = show(root);
    screen.after_frames(3, [&screen] { screen.open_card("building", "colony_settlement"); });
});

// The same catalogue over another screen.
Page sheet("build_menu", [](Node& root) {
    const Place at = found_first();
    root.add<UiBackground>();
    std::vector<BuildCategory> categories;
    for (const BuildItems::Category& category : BuildItems::categories())
        categories.push_back(BuildCategory{category.id, category.emoji, tr("build.cat." + category.id)});
    auto& menu = root.add<BuildMenu>(tr("build.title.deck"), categories);
    menu.show_items(BuildItems::all(at));
    menu.open(tr("b156.list.sub"));
});

// The land of every kind of world that is seen at an angle.
Page lands("colony_lands", [](Node& root) {
    Sim::new_game(late_game::SEED);
    auto& grid = root.add<Grid>(3, 4.0f).cover();
    for (const char* id : {"b_earthlike", "b_ocean", "b_delta_ocean", "b_super_earth", "b_eyeball", "c_circumbinary", "b_hot_jupiter",
                           "b_ice_giant", "b_puffy"}) {
        auto& ground = grid.add<ColonyGround>().expand();
        ground.after_frames(2, [&ground, id] {
            const Record land = {{"body_id", id}, {"habitable", ColonyLogic::is_habitable(id)}};
            ground.show_colony(ColonyLogic::Colony({0, hash_text(id)}, land), ColonyPlan::fit(ground.size()));
        });
    }
});

// Every building at its levels.
Page buildings("colony_buildings", [](Node& root) {
    root.add<Drawing>([](Canvas& canvas, Vec2 size) {
        const int columns = 16;
        const float tile = size.x / float(columns);
        int place = 0;
        for (Text id : BuildingPlans::ids())
            for (int level : {1, 2, 3, 5}) {
                BuildingArt::draw(canvas, {(float(place % columns) + 0.5f) * tile, (float(place / columns) + 0.75f) * tile * 0.86f},
                                  tile * 0.92f, id, level, 0.6);
                ++place;
            }
    }).cover();
});

}
