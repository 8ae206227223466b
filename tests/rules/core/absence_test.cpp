#include "rules/core/Absence.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Loc.h"
#include "rules/core/ToastHub.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/shop/ShopLogic.h"
#include "tests/late_game/playing.h"
#include "tests/playing.h"

#include <cmath>
#include <map>

namespace {

struct Away : Playing {
    Away() { Absence::see(); }
};

}

TEST_F(Away, IsToldAfterALongTimeAndWhenARaidWasLost) {
    pass(60);
    EXPECT_FALSE(Absence::is_due());
    Sim::log_event("log.fac.raid_lost", {{"system", 0}, {"pct", 5}, {"faction", "x"}});
    EXPECT_TRUE(Absence::is_due()) << "a lost raid is never silent";

    pass(Absence::LEAST);
    Sim::log_event("log.research_done", {{"tech", "eng_frames"}});
    Sim::add_resource("metal", 40);
    const auto lines = Absence::lines();
    ASSERT_GE(lines.size(), 3u);
    EXPECT_TRUE(lines[0].lost);
    EXPECT_EQ(lines[1].to.screen, "research");
    Absence::see();
    EXPECT_FALSE(Absence::is_due());
    EXPECT_TRUE(Absence::lines().empty());
    pass(10 * 86400);
    EXPECT_EQ(Absence::away(), 10 * 86400) << "the game lives through seven days of them";
}

TEST_F(Away, LossesComeFirstAndTheRestStaysInTheLog) {
    pass(Absence::BREAK);
    for (const char* key : {"log.colony_built", "log.fleet_built", "log.capture_done", "log.survey_deep", "log.arrived",
                            "log.district_done", "log.material_crafted", "log.biocode_stage", "log.research_done"})
        Sim::log_event(key);
    Sim::log_event("log.expedition_done", {{"outcome", "triumph"}});
    EXPECT_FALSE(Absence::is_due());
    Sim::log_event("log.expedition_done", {{"outcome", "disaster"}});
    EXPECT_TRUE(Absence::is_due()) << "a loss is told also after a short break";

    const auto lines = Absence::lines();
    ASSERT_GE(lines.size(), 9u);
    EXPECT_TRUE(lines[0].lost);
    EXPECT_FALSE(lines[1].lost);
    EXPECT_EQ(lines[8].to, (Destination{"chat", "channel", "system"})) << "where the log stands";
}

TEST_F(Away, StoresThatRanDryAreALoss) {
    Sim::add_resource("water", 40);
    Absence::see();
    Sim::add_resource("water", -Sim::get_resource("water"));
    EXPECT_FALSE(Absence::is_due());
    pass(Absence::BREAK);
    EXPECT_TRUE(Absence::is_due());
    const auto lines = Absence::lines();
    ASSERT_FALSE(lines.empty());
    EXPECT_TRUE(lines[0].lost);
    EXPECT_EQ(lines[0].to.screen, "storage");

    Sim::add_resource("water", 5);
    Absence::see();
    Sim::add_resource("water", -5);
    pass(Absence::BREAK);
    EXPECT_FALSE(Absence::is_due()) << "it was as good as dry before";
}

TEST_F(Away, WaterHasRunOutAlsoWhereADropIsLeftThatIsTooLittleForAColony) {
    for (const int64_t people : {10, 18, 40, 80}) {
        begin();
        const Place home = settle(0, "b_earth", {"habitat_module:3", "habitat_module:3", "colony_settlement:2", "power_solar:3"}, 3);
        ColonyLogic::get_colony(home).set("pop", people);
        hold("water", 150);
        Absence::see();
        be_away(8 * 3600);
        ASSERT_TRUE(ColonyLogic::is_dry(home));
        EXPECT_EQ(Absence::lines().at(0).text, "Ran out: Water") << people << " people leave " << Sim::get_resource("water");
    }
}

TEST_F(Away, ShipsThatWereLostAreCounted) {
    FleetLogic::add_ships("heavy_1", 5);
    FleetLogic::add_ships("harvester_1", 2);
    pass(Absence::LEAST);
    FleetLogic::remove_ships({{"heavy_1", 3}});
    FleetLogic::remove_ships({{"harvester_1", 2}});
    Sim::log_event("log.harvest_intercepted", {{"n", 2}});
    const auto lines = Absence::lines();
    ASSERT_GE(lines.size(), 2u);
    EXPECT_EQ(lines[0].text, "Harvesters lost: 2. They had no escort");
    EXPECT_EQ(lines[1].text, "Ships lost: 3");
    EXPECT_EQ(lines[1].to.id, "report") << "there was no battle: an expedition tells";
    FleetLogic::section().set("last_battle", Record{{"at", Clock::base_seconds()}});
    EXPECT_EQ(Absence::lines().at(1).to.id, "report") << "the battle cost nothing";
    BattleLogic::annotate_last({{"side", "attacker"}, {"destroyed", Record{{"attacker", Record{{"heavy_1", 3}}}}}});
    EXPECT_EQ(Absence::lines().at(1).to.id, "battle");
    Absence::see();
    EXPECT_TRUE(Absence::lines().empty());
}

TEST_F(Away, BattlesThatBeganBeforeAreToldWhereNothingElseTellsOfThem) {
    pass(Absence::LEAST);
    const Record battle{{"winner", "attacker"}, {"player", "attacker"}, {"at", Clock::base_seconds()}, {"system", 3}};
    Record sortie = battle.copy(), assault = battle.copy();
    sortie.set("source", "cyber");
    assault.set("source", "lair");
    assault.set("winner", "defender");
    Sim::state().set("cyber", Record{{"pending_reports", List::of(sortie)}});
    PirateLogic::st().set("lair_replay", Record{{"battle", assault}});
    auto lines = Absence::lines();
    ASSERT_GE(lines.size(), 2u);
    EXPECT_TRUE(lines[0].lost && text::has(lines[0].text, "Battle lost")) << lines[0].text.view();
    EXPECT_TRUE(!lines[1].lost && text::has(lines[1].text, "Battle won")) << lines[1].text.view();
    EXPECT_EQ(lines[1].to, (Destination{"system", "body", Place{3, -1}.key()}));

    for (const char* news : {"log.cyber.cleared", "log.pirate.lair_lost"}) Sim::log_event(news);
    lines = Absence::lines();
    EXPECT_TRUE(std::none_of(lines.begin(), lines.end(), [](const Absence::Line& line) { return text::has(line.text, "Battle"); }));
}

TEST_F(Away, WhatHappenedSeveralTimesIsToldOnce) {
    for (int64_t n : {1, 2, 2}) {
        pass(Absence::BREAK);
        for (const char* lost : {"log.fleet_disabled", "log.harvest_intercepted"}) Sim::log_event(lost, {{"n", n}});
    }
    for (const char* ship : {"Spark", "Ox", "Spark"}) Sim::log_event("log.fleet_built", {{"ship", ship}});
    const auto lines = Absence::lines();
    ASSERT_GE(lines.size(), 3u);
    EXPECT_EQ(lines[0].text, "Energy ran out, ships switched off: 2") << "the same ones again";
    EXPECT_EQ(lines[1].text, "Harvesters lost: 5. They had no escort");
    EXPECT_EQ(lines[2].text, "Built: Spark ×2 · Built: Ox");
}

TEST_F(Away, UprisingsTellWhatTheyCostButForThoseInOlderLogs) {
    pass(Absence::BREAK);
    Sim::log_event("log.natives_uprising", {{"name", "Ash"}});
    for (int64_t n : {300, 200}) Sim::log_event("log.natives_uprising", {{"name", "Ash"}, {"n", n}});
    const auto lines = Absence::lines();
    ASSERT_FALSE(lines.empty());
    EXPECT_EQ(lines[0].text, "Ash: uprising. Metal carried off: 500 · Ash: uprising. Metal was carried off");
    EXPECT_EQ(Sim::log_text(Sim::log().last().record()), "Ash: uprising. Metal carried off: 200");
}

TEST_F(Away, NewsLeadToWhatTheyName) {
    const StarSystem star = SystemGen::ensure(3);
    const Text lost = star.bodies().at(1).name(), home = SystemGen::ensure(0).bodies().at(1).name();
    settle(1, "b_iron", {}, 1);
    const struct { const char* news; Record names; Destination to; } ALL[] = {
        {"natives_uprising", {{"name", lost}}, {"system", "body", "3:1"}},
        {"colony_built", {{"colony", home}}, {"colony", "colony", "0:1"}},
        {"colony_built", {{"colony", lost}}, {"system", "body", "3:1"}},             // nobody lives there any more
        {"ring_built", {{"level", 1}, {"system", star.name()}}, {"system", "body", Place{3, -1}.key()}},
        {"recon_done_at", {{"name", "Skarn Clan"}, {"system", star.name()}}, {"hub", "section", "factions"}},   // where it is read
        {"cos.wormhole_found", {{"a", star.name()}, {"b", "Elsewhere"}}, {"galaxy", "system", "3"}},
        {"research_done", {{"tech", "eng_frames"}}, {"research", "tech", "eng_frames"}},
        {"biocode_stage", {}, {"research", "section", "biocode"}},
        {"material_crafted", {{"material", "composite"}}, {"ship", "workshop", "composite"}},
        {"vessa_built", {}, {"ship", "part", "deck"}},
    };
    for (const auto& [news, names, to] : ALL) {
        pass(Absence::BREAK);
        Absence::see();
        pass(1);
        Sim::log_event(Text("log.") + news, names);
        const auto lines = Absence::lines();
        ASSERT_FALSE(lines.empty());
        EXPECT_EQ(lines[0].to, to) << news;
    }

    Sim::log_event("log.natives_uprising", {{"name", home}});
    Loc::set_locale("de");
    EXPECT_EQ(Absence::lines().at(0).to, (Destination{"system", "body", "0:1"})) << "also in another language";
    Loc::set_locale("en");
}

TEST_F(Away, NewsOfAStarLeadThereAlsoWhenAnotherGalaxyHasItsName) {
    GalaxyGen::ensure_extras();
    Place home, far;
    std::map<Text, int64_t> known;
    for (SystemEntry star : GalaxyGen::ensure()) {
        const int64_t index = star.whole("index");
        if (const auto [same, is_new] = known.emplace(star.name(), index); !is_new) home = Place{same->second, -1}, far = Place{index, -1};
    }
    ASSERT_FALSE(far.empty());
    const Text name = SystemGen::ensure(home.system).name();
    ASSERT_EQ(SystemGen::ensure(far.system).name(), name);
    for (const Place here : {home, far}) {
        Sim::state().record("galaxy").set("current_system", here.system);
        Absence::see();
        pass(Absence::BREAK);
        Sim::log_event("log.arrived", {{"system", name}});
        EXPECT_EQ(Absence::lines().at(0).to.id, here.key());
    }
}

TEST_F(Away, EnergyThatRanOverIsFullAlthoughSomeOfItIsUsedEachMinute) {
    EnergyLogic::register_provider("test", [] { return EnergyLogic::Figures{.output = 900, .use = 20, .charges = true}; });
    EnergyLogic::advance();
    pass(Absence::LEAST);
    EnergyLogic::advance();
    const auto lines = Absence::lines();
    EnergyLogic::unregister_provider("test");
    const double fill = StorageLogic::fill("energy");
    EXPECT_TRUE(fill > 0.9 && fill < 1) << fill;
    EXPECT_TRUE(std::any_of(lines.begin(), lines.end(), [](const Absence::Line& line) {
        return line.icon == "warning" && text::has(line.text, StorageLogic::name_of("energy"));
    }));
}

TEST_F(Away, ProtectionThatEndedIsToldLast) {
    const double now = Clock::base_seconds();
    FactionLogic::st().record("truce").set("pirate_skarn", now + 600);
    FactionLogic::st().set("mercs", Record{{"defense", 30}, {"until", now + 7200}});
    Sim::state().ensure_record("effects").set(ShopLogic::SHIELD_PLANET, now + 600);
    Absence::see();
    pass(3600);
    ShopLogic::advance();
    const auto lines = Absence::lines();
    ASSERT_FALSE(lines.empty());
    EXPECT_EQ(lines.back().text, fmt("Protection ended: truce (%s), shutters", FactionLogic::name_of("pirate_skarn")));
    Absence::see();
    EXPECT_TRUE(Absence::lines().empty());
}

TEST_F(Away, ARaidToComeIsToldUnlessNobodyFliesIt) {
    ThreatLogic::force_sod = 0;
    settle(0, "b_earthlike", {"mine"}, 1);
    const ThreatLogic::Slot slot = ThreatLogic::schedule(3).at(0);
    pass(slot.warn_at);
    auto told = [] {
        const auto lines = Absence::lines();
        return std::any_of(lines.begin(), lines.end(), [](const Absence::Line& line) { return line.comes_at > 0; });
    };
    EXPECT_TRUE(told());
    ThreatLogic::advance();                            // it has been announced
    FactionLogic::st().record("truce").set("pirate_skarn", slot.at + 60);
    EXPECT_FALSE(told());
    FactionLogic::st().set("truce", Record());
    Sim::state().ensure_record("effects").set(ShopLogic::SHIELD_PLANET, slot.at + 60);
    EXPECT_FALSE(told());
    ThreatLogic::reset_hooks();
}

TEST_F(Away, AnAlarmThatNobodySawIsToldAfterAShortBreak) {
    ThreatLogic::force_sod = 0;
    settle(0, "b_earthlike", {"mine"}, 1);
    const ThreatLogic::Slot slot = ThreatLogic::schedule(3).at(0);
    pass(slot.warn_at);
    ThreatLogic::advance();
    pass(slot.at - 1500 - Clock::base_seconds());
    Absence::see();
    pass(Absence::BREAK);
    EXPECT_FALSE(Absence::is_due());
    pass(600);
    EXPECT_TRUE(Absence::is_due());
    EXPECT_GT(Absence::lines().at(0).comes_at, 0);
    Absence::see();
    pass(Absence::BREAK);
    EXPECT_FALSE(Absence::is_due()) << "once";
    ThreatLogic::reset_hooks();
}

// The log still has what came while nobody was there. Warnings are only for raids to come, and count from the return.
TEST_F(Away, WhatIsLongOverRaisesNoAlarm) {
    ThreatLogic::force_sod = 0;
    settle(0, "b_earthlike", {"mine"}, 1);
    Owner ears;
    ToastHub notices;
    Sim::state_changed.connect(&ears, [&](const Text& section) {
        if (section == "log") notices.submit({.title = Sim::log().last().record().text("key")});
    });
    int64_t warnings = 0;
    for (int64_t visit = 0; visit < 60; ++visit) {
        Sim::state().set("log", List());
        notices.forget();
        Clock::skip(5.3 * 3600);
        int64_t recent = 0;
        for (const Sim::LogEntry entry : Sim::log()) {
            if (entry.time() > Clock::base_seconds() - Absence::LEAST) recent += entry.times();
            if (!entry.params().has("min")) continue;
            const double at = Clock::base_seconds() + 60 * entry.params().real("min");
            const auto coming = ThreatLogic::upcoming(9);
            EXPECT_TRUE(std::any_of(coming.begin(), coming.end(), [&](const auto& raid) { return std::fabs(raid.at - at) <= 61; }))
                << Sim::log_text(entry).view();
            ++warnings;
        }
        EXPECT_EQ(notices.pending_count(), recent);
    }
    EXPECT_GT(warnings, 9);
    ThreatLogic::reset_hooks();
}
