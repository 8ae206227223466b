// Achievements belong to the player: they outlive games and restarts, and open where their text says.
#include "base/clock.h"
#include "base/files.h"
#include "base/translate.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Sim.h"
#include "rules/profile/ProfileLogic.h"
#include "tests/late_game/late_game.h"

#include <gtest/gtest.h>

namespace {

constexpr double DAY = 86400;

struct Achievements : testing::Test {
    void SetUp() override {
        reset_catalogues();
        user::remove("profile.json");
        wall::pretend(1.9e9);
        Sim::new_game(7);
    }
    void TearDown() override {
        user::remove("profile.json");
        user::remove("profile.json.bak");
    }

    static void restart() {
        reset_catalogues();                            // the profile is read anew from its file
    }
    static int64_t metric(const char* name) { return int64_t(AchievementLogic::metric(name)); }
};

}


TEST_F(Achievements, EveryTierOpensAtTheFigureThatItsTextNames) {
    late_game::build();
    AchievementLogic::advance();
    const List known = AchievementLogic::metric_ids();
    int open = 0;
    for (const AchievementLogic::Achievement& one : AchievementLogic::all()) {
        const Text id = one.id;
        ASSERT_TRUE(known.has(one.metric)) << id.view();
        const double value = AchievementLogic::metric(one.metric);
        for (int64_t tier = 1; tier <= one.tier_count(); ++tier) {
            const double need = one.tier(tier).need;
            EXPECT_TRUE(text::has(AchievementLogic::goal_text(id, tier), AchievementLogic::fmt_num(need))) << id.view() << " " << tier;
            EXPECT_EQ(AchievementLogic::tier_of(id) >= tier, value >= need) << id.view() << " " << tier << ": " << value;
            EXPECT_GT(one.tier(tier).points, 0) << id.view() << " " << tier;
        }
        open += AchievementLogic::tier_of(id) > 0;
    }
    EXPECT_GT(open, 30);
    EXPECT_EQ(AchievementLogic::summary().done, open);
}

TEST_F(Achievements, NewGamesBeginWithWhatTheTextsPromise) {
    const std::pair<const char*, int64_t> figures[] = {{"systems_visited", 1}, {"systems_known", 1}, {"districts_sum", 7}, {"nav_level", 1},
                                                       {"days_played", 0}, {"colonies", 0}, {"galaxies_visited", 1}, {"no such", 0}};
    for (auto [name, value] : figures) EXPECT_EQ(metric(name), value) << name;
}

TEST_F(Achievements, ARunOfDaysSurvivesARestartOnEachOfThem) {
    struct { int day, days, streak; } visits[] = {{0, 1, 1}, {1, 2, 2}, {2, 3, 3}, {5, 4, 3}, {6, 5, 3},
                                                       {400, 6, 3}, {7, 7, 3}, {8, 8, 3}};    // the clock was wrong for a moment
    for (auto [day, days, streak] : visits) {
        wall::pretend(1.9e9 + day * DAY);
        for (int look = 0; look < 2; ++look) AchievementLogic::advance();
        restart();
        Sim::new_game(day + 1);
        EXPECT_EQ(metric("visit_days"), days) << day;
        EXPECT_EQ(metric("visit_streak"), streak) << day;
    }
    EXPECT_EQ(AchievementLogic::tier_of("like_clockwork"), 1);
}

TEST_F(Achievements, TiersNeverFallAndOutliveTheGame) {
    Sim::add_resource("plasma", 2600);
    EXPECT_EQ(AchievementLogic::progress("always_fuelled").tier, 2) << "seen before it is settled";
    EXPECT_TRUE(AchievementLogic::advance().has("always_fuelled"));
    EXPECT_FALSE(AchievementLogic::advance().has("always_fuelled"));

    Sim::new_game(8);
    restart();
    const AchievementLogic::Progress now = AchievementLogic::progress("always_fuelled");
    EXPECT_EQ(now.tier, 2);
    EXPECT_EQ(now.need, 25000);
    EXPECT_EQ(now.frac, 0);
}

TEST_F(Achievements, OnesThatCountOthersRiseInTheSameCall) {
    auto one = [](const char* id, const char* metric, const List& tiers, const List& points) {
        return Record{{"id", id}, {"metric", metric}, {"tiers", tiers}, {"points", points}};
    };
    const List all = List::of(one("collector", "ach_done", List::of(2), List::of(7)),
                              one("scored", "ach_points", List::of(10, 20), List::of(5, 5)),
                              one("fuel", "res_plasma", List::of(1, 2), List::of(5, 5)));
    AchievementLogic::catalogue().replace({{"achievements", all}});
    EXPECT_EQ(AchievementLogic::advance(), List::of("fuel", "scored", "collector"));
    EXPECT_EQ(AchievementLogic::summary().points, 27);
    EXPECT_EQ(AchievementLogic::summary().best, List::of("scored", "fuel", "collector"));
}

TEST_F(Achievements, OlderGamesBringTheirsAlong) {
    ProfileLogic::section("achievements").ensure_record("got").set("never_home", 2);
    Sim::state().set("achievements", Record{{"got", Record{{"never_home", 4}, {"many_roofs", 1}}}, {"at", Record{{"never_home", 1000}}},
                                            {"vis", Record{{"n", 9}, {"best", 4}, {"last", 100}, {"streak", 2}}}, {"title", "never_home"}});
    EXPECT_EQ(AchievementLogic::tier_of("never_home"), 4);
    EXPECT_EQ(AchievementLogic::title_id(), "never_home");
    EXPECT_EQ(metric("visit_days"), 9);
    EXPECT_FALSE(Sim::state().has("achievements"));
}

TEST_F(Achievements, OnlyEarnedTitlesAreWorn) {
    EXPECT_FALSE(AchievementLogic::set_title("never_home"));
    ProfileLogic::section("achievements").ensure_record("got").set("never_home", 3);
    EXPECT_TRUE(AchievementLogic::set_title("never_home"));
    restart();
    EXPECT_EQ(AchievementLogic::title(), "ach.t.never_home");
    for (Text id : AchievementLogic::titles_all()) EXPECT_TRUE(has_tr("ach.t." + id)) << id.view();
    EXPECT_TRUE(AchievementLogic::set_title(""));
    EXPECT_EQ(AchievementLogic::title(), "");
}
