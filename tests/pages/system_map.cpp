// The system map alone, over the sky of its system: from a lone dwarf to a triple star, near and far.
#include "kit/pictures/UiBackground.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/ScoutLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/fleet/DevourerArt.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/marks/CometView.h"
#include "screens/system/marks/HalfRingView.h"
#include "screens/system/marks/MegaMarker.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

constexpr const char* STARS[] = {"star_m",    "star_g",      "star_a",       "binary_system", "triple_system",
                                 "giant_red", "white_dwarf", "neutron_star", "bh_stellar",    "bd_l"};

SystemMap& show(Node& root, int64_t system, bool scanned = true) {
    if (!Sim::started()) late_game::build();
    if (scanned) SystemLogic::debug_mark_scanned(system);
    auto& sky = root.add<UiBackground>();
    sky.set_screen("system");
    sky.apply_sky(SkyLogic::sky_for(system));
    auto& map = root.add<SystemMap>().cover();
    const Record record = SystemGen::ensure(system);
    map.set_system(system, SystemGen::display_star(record, system), record.list("bodies"));
    return map;
}

int64_t system_around(const char* star) {
    const List systems = GalaxyGen::ensure();
    for (int64_t i = 1; i < int64_t(systems.size()); ++i)
        if (systems.at(i).record().text("star_id") == star) return i;
    return 0;
}

template <size_t number> void show_star(Node& root) {
    if (!Sim::started()) late_game::build();
    show(root, system_around(STARS[number])).select(0);
}

// Once it has its size.
void later(SystemMap& map, std::function<void()> what) { map.after_frames(2, std::move(what)); }

Page first("map_first", [](Node& root) {
    Sim::new_game(late_game::SEED);
    show(root, 0, false);
});
Page scan("map_scan", [](Node& root) {
    Sim::new_game(late_game::SEED);
    show(root, 0, false);
    SystemLogic::start_scan(0);
}, 3);
Page unveiled("map_unveiled", [](Node& root) {
    Sim::new_game(late_game::SEED);
    SystemMap& map = show(root, 0, false);
    later(map, [] { SystemLogic::debug_mark_scanned(0); });
}, 1.3);
Page home("map_home", [](Node& root) { show(root, 0); });
Page far("map_far", [](Node& root) {
    SystemMap& map = show(root, 0);
    later(map, [&] { map.show_all(true), map.zoom_at(map.scene().camera.center(), 0.55f); });
});
Page moons("map_moons", [](Node& root) {
    SystemMap& map = show(root, 0);
    later(map, [&] {
        for (int64_t i = 0; i < int64_t(map.bodies().size()); ++i)
            if (map.bodies().at(i).id() == "b_cold_jovian") map.select(i);
        map.auto_focus();
    });
}, 3);
// Everything that may stand around a star, and everybody on the way.
int64_t index_of(const List& bodies, const char* id) {
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (bodies.at(i).record().text("id") == id) return i;
    return 0;
}

void set_out(int64_t from, int64_t to) {
    VessaOrbit::place({0, from});
    Clock::Task task = VessaOrbit::start_move({0, to});
    task.set("started_at", 2 * task.real("started_at") - task.real("ends_at"));   // half the way is done
    ScoutLogic::send({0, from});
}

void add_overlays(SystemMap& map) {
    StationLogic::section().ensure_record("ring").set(Text(std::to_string(map.scene().system)), Record{{"level", 3}});
    map.set_arc_level(2);
    map.add<CometView>(map);
    map.add<MegaMarker>(map);
    HalfRingView::attach(map);
}

Page alive("map_alive", [](Node& root) {
    SystemMap& map = show(root, 0);
    set_out(index_of(map.bodies(), "b_cold_jovian"), 0);
    add_overlays(map);
    map.surface_markers({0});
    map.select(0);
});
// A colony at work, the Vessa beside it, and pirates on their way.
Page lived("map_lived", [](Node& root) {
    Sim::new_game(late_game::SEED);
    SystemLogic::debug_mark_scanned(0);
    const int64_t home = index_of(SystemGen::ensure(0).list("bodies"), "b_earthlike");
    VessaOrbit::place({0, home});
    ColonyLogic::found({0, home}, true).key();
    const Place at = Place{0, home};
    for (const char* wanted : {"power_solar", "mine", "depot", "water_intake"}) {
        const Cell place = ColonyLogic::probe_cell(at, wanted);
        ColonyLogic::start_build(at, place, wanted);
    }
    const int64_t giant = index_of(SystemGen::ensure(0).list("bodies"), "b_cold_jovian");
    PirateLogic::st().record("raids").set("near", Record{{"colony", Place{0, giant}.key()}, {"status", "inbound"}});
    show(root, 0);
}, 2);
Page near("map_near", [](Node& root) {
    SystemMap& map = show(root, 0);
    VessaOrbit::place({0, 0});
    later(map, [&] { map.select(0), map.view_to({}, 7 * map.scene().camera.start_zoom(), 0); });
}, 3);
Page comet("map_comet", [](Node& root) {
    if (!Sim::started()) late_game::build();
    const int64_t next = CometLogic::index_at(0, Clock::base_seconds()) + 1;
    const double seen = CometLogic::appear_at(0, next) + 0.4 * 8 * 3600;
    Clock::from_dict({{"base_seconds", seen}, {"ship_seconds", seen}});
    add_overlays(show(root, 0));
});
Page mega("map_mega", [](Node& root) {
    if (!Sim::started()) late_game::build();
    MegaLogic::reveal_all();
    add_overlays(show(root, MegaLogic::objects().at(1).system));
});
Page crowded("map_crowded", [](Node& root) {
    if (!Sim::started()) late_game::build();
    int64_t fullest = 0;
    for (int64_t i = 0; i < 60; ++i)
        if (SystemGen::ensure(i).list("bodies").size() > SystemGen::ensure(fullest).list("bodies").size()) fullest = i;
    SystemMap& map = show(root, fullest);
    later(map, [&] { map.show_all(true); });
});
Page nexus("map_nexus", [](Node& root) {
    if (!Sim::started()) late_game::build();
    NexusLogic::reveal_all();
    show(root, NexusLogic::nexus_site().system);
});
Page devourers("devourers", [](Node& root) {
    SystemMap& map = show(root, 0);
    for (int64_t tier = 1; tier <= 5; ++tier) {
        auto& devourer = map.add<DevourerArt>().tier(tier).devouring(true).heading({-1, 0.35f});
        devourer.rect({330 * float(tier) - 120, 380, 150, 93}).next_to(map.arc_layer());
    }
});
Page stars[] = {{"map_0", show_star<0>}, {"map_1", show_star<1>}, {"map_2", show_star<2>}, {"map_3", show_star<3>}, {"map_4", show_star<4>},
                {"map_5", show_star<5>}, {"map_6", show_star<6>}, {"map_7", show_star<7>}, {"map_8", show_star<8>},
                {"map_9", show_star<9>}};

}
