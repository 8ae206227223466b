#include "base/text.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/planetary_ops/SettlementSites.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/system/SystemLogic.h"
#include "tests/rules/system/planets.h"

namespace {

using namespace Landing;

// Planets of the first system that are settled, so that there is something to fight for.
class Campaign : public PlanetGame {
protected:
    static int64_t settled(const char* id, bool contested) {
        for (;;) {
            const int64_t body = planet(id);
            SystemGen::ensure(0).record(SettlementSites::SITES).set(text::number(double(body)), true);
            if (Worlds::describe({0, body}).contested == contested) return body;
        }
    }
    static Report victory(Report report = {}) {
        report.outcome = Outcome::Victory;
        report.delivered = 4;
        return report;
    }
};

}


TEST_F(Campaign, TellsWhoHoldsAWorld) {
    const Dossier quarrel = Worlds::describe({0, settled("b_desert", true)});
    EXPECT_EQ(quarrel.opponent, "quorum");
    EXPECT_EQ(quarrel.council, "ore_house");

    const int64_t ice = settled("b_ice", false);
    EXPECT_EQ(Worlds::describe({0, ice}).controller, "quorum");
    EXPECT_EQ(Worlds::describe({0, ice}).council, "long_water");
    EXPECT_TRUE(Worlds::describe({0, planet("b_cold_jovian")}).empty()) << "nothing to stand on";

    NativesLogic::section().set(key(ice).key(), Record{{"v", 2}, {"status", "emptied"}});
    EXPECT_TRUE(Worlds::describe({0, ice}).empty()) << "nobody is left";
    Sim::state().ensure_record("colonies").set(key(ice).key(), Record{{"name", "Here"}});
    EXPECT_EQ(Worlds::describe({0, ice}).controller, "vessa") << "but we are";
}

TEST_F(Campaign, AFirstVictoryPaysOnce) {
    const int64_t world = settled("b_desert", true);
    const double metal = Sim::get_resource("metal");
    Report report = Worlds::finish({0, world}, victory({.reserved_d2 = 9, .beneficiary = "vessa"}));
    EXPECT_TRUE(report.first_win);
    EXPECT_TRUE(report.saved);
    EXPECT_EQ(report.reserved_d2, 4) << "no more than was delivered";
    EXPECT_EQ(report.controller, "vessa");
    EXPECT_EQ(report.blueprint_source, "salvage");
    EXPECT_EQ(report.aftermath, Aftermath::Stocked);
    EXPECT_EQ(Sim::get_resource("metal"), metal + 60);
    EXPECT_EQ(Worlds::section().whole("intel"), 2);

    report = Worlds::finish({0, world}, victory({.supply_path = SupplyPath::Signal}));
    EXPECT_FALSE(report.first_win);
    EXPECT_EQ(report.supply_paths, List::of("signal"));
    EXPECT_EQ(Sim::get_resource("metal"), metal + 60);

    report = Worlds::finish({0, settled("b_desert", true)}, victory());
    EXPECT_EQ(report.rewards.whole("science"), 10) << "the trophy is known";
    EXPECT_FALSE(report.new_trophy);
    EXPECT_EQ(Worlds::describe({0, world}).last_report->supply_path, SupplyPath::Signal) << "kept with its world";
    EXPECT_FALSE(Worlds::finish({0, planet("b_cold_jovian")}, victory()).settled);
}

TEST_F(Campaign, DeuteriumWaitsForRoom) {
    const int64_t world = settled("b_desert", false);
    while (Sim::add_resource("he3", 1000, true) > 0) continue;
    const Report report = Worlds::finish({0, world}, victory({.reserved_d2 = 4}));
    EXPECT_EQ(report.vessa_d2, 0);
    EXPECT_EQ(report.pending_d2, 4);

    Sim::add_resource("he3", -3);
    EXPECT_EQ(Worlds::collect_d2({0, world}).vessa_d2, 3);

    Sim::add_resource("he3", -3);
    NativesLogic::section().set(key(world).key(), Record{{"v", 2}, {"status", "destroyed"}});
    const double had = Sim::get_resource("he3");
    Worlds::finish({0, settled("b_desert", false)}, {.outcome = Outcome::Defeat});
    EXPECT_EQ(Sim::get_resource("he3"), had + 1) << "a world without a dossier still pays its debt";
}

TEST_F(Campaign, IntelBuysRanksAndTheSixthVictoryACharter) {
    for (int i = 0; i < 5; ++i) Worlds::finish({0, settled("b_desert", false)}, victory({.charter = "quorum"}));
    EXPECT_EQ(Worlds::section().text("charter"), "");
    Worlds::finish({0, settled("b_desert", false)}, victory({.charter = "rotation"}));
    Worlds::finish({0, settled("b_desert", false)}, victory({.charter = "quorum"}));
    EXPECT_EQ(Worlds::section().text("charter"), "rotation");

    Worlds::section().set("intel", 5);
    EXPECT_TRUE(Worlds::research(Branch::Recon));
    EXPECT_TRUE(Worlds::research(Branch::Recon));
    EXPECT_FALSE(Worlds::research(Branch::Recon)) << "two are left, three are asked";
}

TEST_F(Campaign, OffersTheContestedWorldFirst) {
    SystemLogic::debug_mark_scanned(0);
    const int64_t first = Worlds::available_planet(0);
    ASSERT_GE(first, 0) << "every system has a settled world";
    const int64_t contested = settled("b_desert", true);
    EXPECT_TRUE(Worlds::describe({0, Worlds::available_planet(0)}).contested);
    EXPECT_FALSE(Worlds::visible_planet({0, contested}).empty());
}
