// The shell as players see it: the way in, the first steps of a newcomer, and a game far on.
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Absence.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/missions/MissionLogic.h"
#include "rules/npc/FirstContactLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/main/MainScreen.h"
#include "screens/main/ReturnSheet.h"
#include "screens/system/wheel/PlanetRadial.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

MainScreen& shell(Node& root, const List& switches) {
    DebugArgs::set(switches);
    return root.add<MainScreen>(nullptr);
}

void start(Node& root) {
    Sim::new_game(late_game::SEED);
    shell(root, {});
}

// Into a new game, past the tour, and as many steps on.
void newcomer(Node& root, int steps, const Text& screen = "system") {
    Sim::new_game(late_game::SEED);
    TipLogic::set_tour_done(steps >= 0);
    TipLogic::mark_types_seen();
    TipLogic::set_collapsed(false);
    shell(root, List::of("--no-start", fmt("--screen=%s", screen)));
    if (steps >= 1) {
        SystemLogic::start_scan(0);
        Clock::skip(120);
    }
    if (steps >= 2) {
        MissionLogic::evaluate();
        int64_t best = 0;
        List bodies = SystemGen::ensure(0).list("bodies");
        for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
            if (ColonyLogic::is_habitable(bodies.at(i).record().text("id"))) best = i;
        VessaOrbit::start_move({0, best});
        Clock::skip(1200);
        MissionLogic::evaluate();
        if (steps >= 3) ColonyLogic::found({0, best}).key();
    }
}

void send_visitors_away() {
    NpcEventLogic::reset();
    FirstContactLogic::postpone({});
}

// An hour later the first colony has done all that its crew suggested.
void first_hour(Node& root, const Text& screen) {
    newcomer(root, 3, screen);
    const Place colony = ColonyLogic::keys().at(0);
    for (int minute = 0; minute < 60; minute += 3) {
        NpcEventLogic::set_next_at(1e12);              // no visitors
        const ColonyLogic::Step step = ColonyLogic::next_step(colony);
        const Text& wanted = step.building;
        const Cell place = ColonyLogic::probe_cell(colony, wanted);
        if (step.kind == step.Build) ColonyLogic::start_build(colony, place, wanted);
        else ColonyLogic::start_upgrade(colony, step.at);
        Clock::skip(180);
        for (int tick = 0; tick < 36; ++tick) Economy::tick();
        MissionLogic::evaluate();
    }
    send_visitors_away();
}

void late(Node& root, const char* screen) {
    late_game::build();
    send_visitors_away();
    TipLogic::set_collapsed(false);
    shell(root, List::of("--no-start", fmt("--screen=%s", screen)));
}

// After a night in which something was lost, too.
void return_sheet(Node& root) {
    Sim::new_game(late_game::SEED);
    Sim::state().ensure_record("effects").set(ShopLogic::SHIELD_PLANET, 3600.0);
    Absence::see();
    Clock::skip(8 * 3600);
    Sim::add_resource("metal", 558);
    Sim::log_event("log.fac.raid_lost", {{"system", 0}, {"pct", 5}, {"faction", "Skarn"}});
    Sim::log_event("log.research_done", {{"tech", "eng_frames"}});
    ReturnSheet::greet(root);
}

MainScreen& home(Node& root, const Text& more) {
    late_game::build();
    SystemLogic::debug_mark_scanned(0);
    return shell(root, List::of("--no-start", "--screen=system", more));
}

// A world with its card, as it is opened in the game.
void world(Node& root) {
    auto& screen = home(root, "--system-select=0");
    screen.after_frames(40, [&screen] { screen.find<PlanetRadial>()->activate("details"); });
}

Page pages[] = {{"start", start},
                {"return_sheet", return_sheet, 2},
                {"newcomer_tour", [](Node& root) { newcomer(root, -1); }, 2},
                {"newcomer_scan", [](Node& root) { newcomer(root, 0); }, 2},
                {"newcomer_orbit", [](Node& root) { newcomer(root, 1); }, 3},
                {"newcomer_moored", [](Node& root) { newcomer(root, 2); }, 3},
                {"newcomer_found", [](Node& root) { newcomer(root, 2, "colony"); }, 3},
                {"newcomer_build", [](Node& root) { newcomer(root, 3, "colony"); }, 3},
                {"newcomer_research", [](Node& root) { newcomer(root, 3, "research"); }, 3},
                {"first_hour", [](Node& root) { first_hour(root, "colony"); }, 4},
                {"first_hour_hub", [](Node& root) { first_hour(root, "hub"); }, 4},
                {"first_hour_fleet", [](Node& root) { first_hour(root, "fleet"); }, 4},
                {"first_hour_galaxy", [](Node& root) { first_hour(root, "galaxy"); }, 4},
                {"first_hour_system", [](Node& root) { first_hour(root, "system"); }, 4},
                {"first_hour_ship", [](Node& root) { first_hour(root, "ship"); }, 4},
                {"first_hour_research", [](Node& root) { first_hour(root, "research"); }, 4},
                {"shell_galaxy", [](Node& root) { late(root, "galaxy"); }, 2},
                {"shell_colony", [](Node& root) { late(root, "colony"); }, 2},
                {"shell_research", [](Node& root) { late(root, "research"); }, 2},
                {"shell_fleet", [](Node& root) { late(root, "fleet"); }, 2},
                {"shell_hub", [](Node& root) { late(root, "hub"); }, 2},
                {"shell_ship", [](Node& root) { late(root, "ship"); }, 2},
                {"shell_world", world, 3},
                {"shell_near", [](Node& root) { home(root, "--sys-zoom=4"); }, 2},
                {"shell_system", [](Node& root) { home(root, {}); }, 2}};

}
