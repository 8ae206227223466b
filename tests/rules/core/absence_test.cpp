#include "rules/core/Absence.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/factions/FactionLogic.h"
#include "rules/shop/ShopLogic.h"
#include "tests/playing.h"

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
    EXPECT_EQ(lines[8].to.screen, "chat");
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
