// What drifts in a system, and what threatens it.
#include "base/text.h"
#include "kit/pictures/UiBackground.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/asteroids/CometLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/factions/FactionCards.h"
#include "screens/factions/StrikeCards.h"
#include "screens/factions/ThreatsPanel.h"
#include "screens/fleet/AsteroidPanel.h"
#include "screens/fleet/BattleForecast.h"
#include "screens/fleet/ReconBar.h"
#include "screens/mega/MegaPanel.h"
#include "screens/pirates/PiratePanel.h"
#include "tests/late_game/late_game.h"
#include "tests/pages/pages.h"

namespace {

Column& page(Node& root, const char* screen) {
    auto& sky = root.add<UiBackground>();
    sky.apply_sky(SkyLogic::make("star_g", 214, 0, 3));
    sky.set_screen(screen);
    root.add<Node>().cover().backdrop(true);
    return root.add<Margin>(10, 72, 10, 78).cover().add<Scroll>().add<Column>(12);
}

void show_asteroids(Node& root, int64_t here) {
    page(root, "fleet").add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(16).add<AsteroidPanel>().set_system(here);
}

// Rocks of all kinds: one is gone, one is being harvested; a battle has left wrecks, and a comet passes.
void show_full(Node& root) {
    late_game::build();
    Record colony = ColonyLogic::get_colony(ColonyLogic::keys().at(0));
    colony.record("cells").set("5,5", Record{{"module", AsteroidLogic::SCOPE_BUILDING}, {"level", 1}});
    const int64_t here = colony.whole("system");
    FleetLogic::add_ships("harvester_1", 2);
    FleetLogic::add_ships("harvester_2", 2);
    AsteroidLogic::advance();
    AsteroidLogic::field_entry(here).set("since", Clock::base_seconds() - 7000);
    AsteroidLogic::advance();
    AsteroidLogic::field_entry(here).list("harvested").append(0);
    AsteroidLogic::field_entry(here).record("loot").set("0", AsteroidLogic::roll_loot(here, 0));
    AsteroidLogic::start_harvest(here, 1);
    DebrisLogic::add(here, {{"metal", 1240}, {"energy", 300}}, {{"titanium", 35}, {"iridium", 8}});
    CometLogic::debug_force(here);
    show_asteroids(root, here);
}

// What scouts would bring home now.
void scout(const Text& target) {
    ReconLogic::Target seen = ReconLogic::truth(target);
    seen.counter = 0.1;
    const ReconLogic::Look look{.alive = 4, .tier = 3, .tech = 0.1, .at = Clock::base_seconds(), .ttl = 9000};
    const Record report = ReconLogic::build_report(target, seen, look);
    ReconLogic::state().ensure_record("reports").set(target, report);
}

Text raid_at_home() {
    const Place colony = ColonyLogic::keys().at(0);
    const double now = Clock::base_seconds();
    PirateLogic::announce_raid({ThreatLogic::day(), 99, "demo", now + 3000, now, true},
                               {"pirate_skarn", colony, ColonyLogic::get_colony(colony).whole("system"), 900});
    return "raid:demo";
}

// A guess, a good report, odds of strengths alone, an escort, and nobody to send.
void show_forecasts(Node& root) {
    late_game::build();
    const Text raid = raid_at_home(), lair = "lair:" + PirateLogic::lairs().at(0).id;
    const Text mega = MegaLogic::objects().at(7).id;
    auto& cards = page(root, "hub").add<Grid>(1, 12.0f).cell_width(UiKit::touchable(360));
    auto show = [&](const Battle::Forecast& forecast, const Text& target, BattleForecast::Form form = BattleForecast::Full) {
        auto& column = cards.add<HubKit::GlassBox>(14.0f).expand_x().add<Column>(8);
        column.add<BattleForecast>(forecast, form);
        if (!target.empty()) column.add<ReconBar>(target);
    };
    const Text id = lair.view().substr(5);
    show(PirateLogic::raid_forecast("demo", true), raid);
    show(MegaPanel::odds_against(mega), "mega:" + mega);
    scout(raid);
    scout(lair);
    scout("mega:" + mega);
    show(PirateLogic::raid_forecast("demo", true), raid);
    show(PirateLogic::attack_forecast(id, true), lair);
    show(MegaPanel::odds_against(mega), "mega:" + mega);
    show(PirateLogic::attack_forecast(id, true), {}, BattleForecast::Short);
    show({.win = 1, .escort = true}, {});
    show({.win = 0, .no_fleet = true}, {});
}

void show_pirates(Node& root) {
    late_game::build();
    raid_at_home();
    page(root, "hub").add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(16).add<PiratePanel>();
}

// Where most factions are present.
int64_t busiest_system() {
    int64_t found = 1;
    for (int64_t system = 1; system < 60; ++system)
        if (FactionLogic::presence(system).size() > FactionLogic::presence(found).size()) found = system;
    return found;
}

void show_room(Node& root, bool whole) {
    late_game::build();
    raid_at_home();
    const int64_t here = busiest_system();
    Sim::state().record("galaxy").set("current_system", here);
    Record wave = CyberLogic::section().record("wave");
    wave.set("system", here);
    wave.set("level", 12);
    wave.set("contacts", CyberLogic::compose(12, 5, here));
    ThreatLogic::force_strength = 1;
    for (const char* raider : {"pirate_skarn", "pirate_vael"}) ThreatLogic::fire(ColonyLogic::keys().at(0), raider);
    ThreatLogic::reset_hooks();
    auto& column = page(root, "hub");
    if (whole) return column.add<ThreatsPanel>().set_system(here);
    column.add<FactionCards>().set_system(here);
    column.add<StrikeCards>().set_system(here);
    column.add<RaidLog>();
}

Page pages[] = {{"threats", [](Node& root) { show_room(root, true); }},
                {"factions", [](Node& root) { show_room(root, false); }}, {"threats_new", [](Node& root) {
                    Sim::new_game(7);
                    page(root, "hub").add<ThreatsPanel>();
                }},
                {"forecasts", show_forecasts}, {"pirates_all", show_pirates},
                {"asteroids", show_full}, {"asteroids_new", [](Node& root) {
                    Sim::new_game(7);
                    show_asteroids(root, GalaxyLogic::current_index());
                }}};

}
