// The home screen as players meet it: the first minute, a world with its wheel, and its card.
#include "base/text.h"
#include "kit/pictures/UiBackground.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/orbital/OrbitalLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/system/OrbitalSurvey.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/system/wheel/ObjectWheel.h"
#include "screens/star/StarInfluencePanel.h"
#include "screens/system/cards/SurveyReport.h"
#include "screens/system/cards/SystemHeader.h"
#include "screens/system/SystemScreen.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

#include <cstdio>

namespace {

SystemScreen& show(Node& root) {
    auto& sky = root.add<UiBackground>();
    sky.set_screen("system");
    auto& screen = root.add<SystemScreen>();
    screen.cover();
    return screen;
}

SystemScreen& late(Node& root) {
    late_game::build();
    SystemLogic::debug_mark_scanned(GalaxyLogic::current_index());
    return show(root);
}

int64_t body_with(int64_t system, const char* kind) {
    const List bodies = SystemGen::ensure(system).list("bodies");
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (bodies.at(i).record().text("kind", "planet") == kind) return i;
    return 0;
}

void choose(SystemScreen& screen, int64_t body, bool card) {
    screen.after_frames(2, [&screen, body, card] {
        screen.select(body);
        if (card) screen.find<PlanetRadial>()->activate("details");
    });
}

Page first("system_first", [](Node& root) {
    Sim::new_game(7);
    show(root);
});
Page home("system_home", [](Node& root) {
    late_game::build();
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    show(root);
});
Page wheel("system_wheel", [](Node& root) { choose(late(root), 0, false); }, 2);
Page landing("system_landing", [](Node& root) {
    Sim::new_game(7);
    SystemLogic::debug_mark_scanned(0);
    SystemScreen& screen = show(root);
    screen.after_frames(2, [&screen] {
        screen.select(0);
        screen.find<PlanetRadial>()->focus_on("base");
    });
}, 2);
Page card("system_card", [](Node& root) { choose(late(root), 0, true); }, 2);
Page moon("system_moon", [](Node& root) {
    SystemScreen& screen = late(root);
    int64_t moon = body_with(screen.system(), "moon");
    MoonLogic::start_survey({screen.system(), moon});
    choose(screen, moon, true);
}, 2);
Page built("system_moon_built", [](Node& root) {
    SystemScreen& screen = late(root);
    int64_t moon = body_with(screen.system(), "moon");
    if (MoonLogic::start_survey({screen.system(), moon}); !MoonLogic::is_surveyed({screen.system(), moon}))
        Clock::skip(3600);
    choose(screen, moon, true);
}, 2);
Page star("system_star", [](Node& root) {
    SystemScreen& screen = late(root);
    screen.after_frames(2, [&screen] {
        auto* map = screen.find<SystemMap>();
        screen.find<ObjectWheel>()->tap(map->star_screen().at);
    });
}, 2);
Page works("system_works", [](Node& root) { late(root).show_works({}); }, 2);
Page arcs("system_arcs", [](Node& root) { late(root).show_works("collector"); }, 2);
Page natives("system_natives", [](Node& root) {
    late_game::build();
    int64_t system = 0, body = 0;
    while (NativesLogic::kind({system, body}) != NativesLogic::Life::People) {
        const bool more = body + 1 < int64_t(SystemGen::ensure(system).list("bodies").size());
        body = more ? body + 1 : 0;
        system += !more;
    }
    NativesLogic::section().set(fmt("%d:%d", system, body), Record{{"v", 2}, {"status", "collaboration"}});
    SystemLogic::debug_mark_scanned(system);
    SystemScreen& screen = show(root);
    screen.after_frames(2, [&screen, system] { screen.show_system(system); });
    screen.after_frames(5, [&screen, body] { screen.select(body); });
}, 2);
// The machines of the late game, and a fleet sent against them.
void meet_machines(Node& root, double gone) {
    late_game::build();
    CyberLogic::advance();
    const Text first = CyberLogic::contacts().at(0).id;
    SystemLogic::debug_mark_scanned(GalaxyLogic::current_index());
    SystemScreen& screen = show(root);
    if (gone < 0) screen.after_frames(20, [&screen] { screen.find<ObjectWheel>()->open_machines(); });
    else if (const Text refusal = CyberLogic::attack(first); !refusal.empty()) std::printf("%s\n", refusal.c_str());
    else {
        Record sortie = CyberLogic::section().record("sortie");
        const double seconds = sortie.real("travel_seconds") + sortie.real("combat_seconds");
        for (const char* moment : {"started_at", "arrives_at", "ends_at"}) sortie.add(moment, -gone * seconds);
    }
    screen.after_frames(20, [&screen] { screen.find<SystemHeader>()->refresh(); });
}
Page machines("system_machines", [](Node& root) { meet_machines(root, -1); }, 2);
Page sortie("system_sortie", [](Node& root) { meet_machines(root, 0.5); }, 2);
Page stopped("system_sortie_over", [](Node& root) { meet_machines(root, 1.1); }, 2);
Page lair("system_pirates", [](Node& root) {
    late_game::build();
    const int64_t system = PirateLogic::lairs().at(0).system;
    Sim::state().record("galaxy").ensure_list("known").append(system);
    SystemLogic::debug_mark_scanned(system);
    SystemScreen& screen = show(root);
    screen.after_frames(2, [&screen, system] { screen.show_system(system); });
    screen.after_frames(5, [&screen] { screen.find<ObjectWheel>()->open("pirate"); });
}, 2);
// The fleet attacks the lair of the system where it is: on its way, and when it is over.
void attack_lair(Node& root) {
    late_game::build();
    const auto [lair, clan, system] = PirateLogic::lairs().at(0);
    Sim::state().record("galaxy").set("current_system", system);
    Sim::state().record("galaxy").ensure_list("known").append(system);
    SystemLogic::debug_mark_scanned(system);
    VessaOrbit::place({system, 0});
    show(root);
    if (const Text refusal = PirateLogic::launch_replay(lair); !refusal.empty()) std::printf("%s\n", refusal.c_str());
}
Page assault("system_assault", [](Node& root) {
    attack_lair(root);
    Record flight = PirateLogic::replay();
    flight.add("started_at", -0.6 * flight.real("travel_seconds"));
}, 2);
Page fought("system_assault_over", [](Node& root) {
    attack_lair(root);
    Record flight = PirateLogic::replay();
    flight.add("started_at", -flight.real("travel_seconds") - flight.real("battle_seconds") - 5);
}, 2);

// The Nexus or the first fortress, with the wheel of one of its nodes.
void show_site(Node& root, bool nexus) {
    late_game::build();
    NexusLogic::reveal_all();
    for (const auto& [id, system, ordinal, shared] : std::vector(NexusLogic::sites())) {
        if ((id == NexusLogic::SITE_NEXUS) != nexus) continue;
        NexusLogic::debug_capture(id, 4);
        SystemLogic::debug_mark_scanned(system);
        SystemScreen& screen = show(root);
        screen.after_frames(2, [&screen, at = system] { screen.show_system(at); });
        screen.after_frames(6,
                            [&screen, site = id] { screen.find<ObjectWheel>()->open("nexus:" + NexusLogic::site_nodes(site).at(4).id); });
        return;
    }
}
Page nexus("system_nexus", [](Node& root) { show_site(root, true); }, 2);
Page fortress("system_fortress", [](Node& root) { show_site(root, false); }, 2);
Page stations("system_stations", [](Node& root) {
    SystemScreen& screen = late(root);
    screen.after_frames(2, [&screen] {
        const Value station = OrbitalLogic::bodies_in(screen.system()).at(0);
        screen.find<SystemMap>()->focus_planet(station.whole());
    });
}, 3);
Page influence("system_influence", [](Node& root) {
    SystemScreen& screen = late(root);
    screen.after_frames(2, [&screen] { screen.find<SystemHeader>()->find<StarInfluencePanel>()->parent()->show(); });
}, 2);
Page report("system_report", [](Node& root) {
    SystemScreen& screen = late(root);
    OrbitalSurvey::debug_complete({screen.system(), 0});
    SurveyReport::open(screen, {screen.system(), 0});
}, 1);

}
