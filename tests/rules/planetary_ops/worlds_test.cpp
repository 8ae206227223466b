#include "base/text.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/natives/NativesLogic.h"
#include "rules/planetary_ops/SettlementSites.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/system/SystemLogic.h"
#include "tests/rules/system/planets.h"

namespace {

// Planets of the first system that are settled, so that there is something to fight for.
class Campaign : public PlanetGame {
protected:
    static int64_t settled(const char* id, bool contested) {
        for (;;) {
            const int64_t body = planet(id);
            SystemGen::ensure(0).record(SettlementSites::SITES).set(text::number(double(body)), true);
            if (Worlds::describe(0, body).flag("contested") == contested) return body;
        }
    }
    static Record victory(const Record& more = {}) {
        Record result = {{"outcome", "victory"}, {"delivered", 4}};
        for (auto [name, value] : more) result.set(name, value);
        return result;
    }
};

}


TEST_F(Campaign, TellsWhoHoldsAWorld) {
    const Record quarrel = Worlds::describe(0, settled("b_desert", true));
    EXPECT_EQ(quarrel.text("opponent"), "quorum");
    EXPECT_EQ(quarrel.text("council"), "ore_house");

    const int64_t ice = settled("b_ice", false);
    EXPECT_EQ(Worlds::describe(0, ice).text("controller"), "quorum");
    EXPECT_EQ(Worlds::describe(0, ice).text("council"), "long_water");
    EXPECT_TRUE(Worlds::describe(0, planet("b_cold_jovian")).empty()) << "nothing to stand on";

    NativesLogic::section().set(key(ice), Record{{"v", 2}, {"status", "emptied"}});
    EXPECT_TRUE(Worlds::describe(0, ice).empty()) << "nobody is left";
    Sim::state().ensure_record("colonies").set(key(ice), Record{{"name", "Here"}});
    EXPECT_EQ(Worlds::describe(0, ice).text("controller"), "vessa") << "but we are";
}

TEST_F(Campaign, AFirstVictoryPaysOnce) {
    const int64_t world = settled("b_desert", true);
    const double metal = Sim::get_resource("metal");
    Record report = Worlds::finish(0, world, victory({{"beneficiary", "vessa"}, {"reserved_d2", 9}}));
    EXPECT_TRUE(report.flag("first_win"));
    EXPECT_TRUE(report.flag("saved"));
    EXPECT_EQ(report.whole("reserved_d2"), 4) << "no more than was delivered";
    EXPECT_EQ(report.text("controller"), "vessa");
    EXPECT_EQ(report.text("blueprint_source"), "salvage");
    EXPECT_EQ(report.text("aftermath"), "stocked");
    EXPECT_EQ(Sim::get_resource("metal"), metal + 60);
    EXPECT_EQ(Worlds::section().whole("intel"), 2);

    report = Worlds::finish(0, world, victory({{"supply_path", "signal"}}));
    EXPECT_FALSE(report.flag("first_win"));
    EXPECT_EQ(report.list("supply_paths"), List::of("signal"));
    EXPECT_EQ(Sim::get_resource("metal"), metal + 60);

    report = Worlds::finish(0, settled("b_desert", true), victory());
    EXPECT_EQ(report.record("rewards").whole("science"), 10) << "the trophy is known";
    EXPECT_FALSE(report.flag("new_trophy"));
    EXPECT_TRUE(Worlds::finish(0, world, {{"outcome", "draw"}}).empty());
}

TEST_F(Campaign, DeuteriumWaitsForRoom) {
    const int64_t world = settled("b_desert", false);
    while (Sim::add_resource("he3", 1000, true) > 0) continue;
    const Record report = Worlds::finish(0, world, victory({{"reserved_d2", 4}}));
    EXPECT_EQ(report.real("vessa_d2"), 0);
    EXPECT_EQ(report.real("pending_d2"), 4);

    Sim::add_resource("he3", -3);
    EXPECT_EQ(Worlds::collect_d2(0, world).real("vessa_d2"), 3);

    Sim::add_resource("he3", -3);
    NativesLogic::section().set(key(world), Record{{"v", 2}, {"status", "destroyed"}});
    const double had = Sim::get_resource("he3");
    Worlds::finish(0, settled("b_desert", false), {{"outcome", "defeat"}});
    EXPECT_EQ(Sim::get_resource("he3"), had + 1) << "a world without a dossier still pays its debt";
}

TEST_F(Campaign, IntelBuysRanksAndTheSixthVictoryACharter) {
    for (int i = 0; i < 5; ++i) Worlds::finish(0, settled("b_desert", false), victory({{"charter", "quorum"}}));
    EXPECT_EQ(Worlds::section().text("charter"), "");
    Worlds::finish(0, settled("b_desert", false), victory({{"charter", "rotation"}}));
    Worlds::finish(0, settled("b_desert", false), victory({{"charter", "quorum"}}));
    EXPECT_EQ(Worlds::section().text("charter"), "rotation");

    Worlds::section().set("intel", 5);
    EXPECT_TRUE(Worlds::research("recon"));
    EXPECT_TRUE(Worlds::research("recon"));
    EXPECT_FALSE(Worlds::research("recon")) << "two are left, three are asked";
    EXPECT_FALSE(Worlds::research("gossip"));
}

TEST_F(Campaign, OffersTheContestedWorldFirst) {
    SystemLogic::debug_mark_scanned(0);
    const int64_t first = Worlds::available_planet(0);
    ASSERT_GE(first, 0) << "every system has a settled world";
    const int64_t contested = settled("b_desert", true);
    EXPECT_TRUE(Worlds::describe(0, Worlds::available_planet(0)).flag("contested"));
    EXPECT_FALSE(Worlds::visible_planet(0, contested).empty());
}
