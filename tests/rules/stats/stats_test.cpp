#include "base/translate.h"
#include "rules/stats/StatsLogic.h"

#include "tests/late_game/late_game.h"
#include "tests/playing.h"

namespace {

using StatsLogic::Counter;
constexpr double WEEK = 7 * 86400;

struct Stats : Playing {
    Stats() { StatsLogic::invalidate(); }

    static double power() { return StatsLogic::fresh_metric("power_total"); }
    static void grow() { Sim::add_resource("metal", 100000); }
};

}


TEST_F(Stats, CountersBeginWithTheFirstNote) {
    StatsLogic::note(Counter::ShipsLost, 0);
    EXPECT_EQ(StatsLogic::counter(Counter::ShipsLost), -1);
    StatsLogic::note(Counter::ShipsLost, 3);
    StatsLogic::note(Counter::ShipsLost);
    EXPECT_EQ(StatsLogic::counter(Counter::ShipsLost), 4);

    Sim::state().set("stats", "damaged");
    EXPECT_EQ(StatsLogic::counter(Counter::ShipsLost), -1);
    StatsLogic::note(Counter::ShipsLost);
    EXPECT_EQ(StatsLogic::counter(Counter::ShipsLost), 1) << "the section is made anew";
}

TEST_F(Stats, AMetricIsKeptForFiveSecondsButNotForAnotherGame) {
    double before = StatsLogic::metric("stock_total");
    grow();
    wall::advance(4.9);
    EXPECT_EQ(StatsLogic::metric("stock_total"), before);
    wall::advance(0.2);
    double after = StatsLogic::metric("stock_total");
    EXPECT_GT(after, before);

    Sim::new_game(8);
    EXPECT_LT(StatsLogic::metric("stock_total"), after);
    EXPECT_EQ(StatsLogic::metric("nonsense"), 0);
}

TEST_F(Stats, AWeekCountsWhatHasGrownSinceItBegan) {
    grow();
    EXPECT_GT(power(), 0);
    EXPECT_DOUBLE_EQ(StatsLogic::fresh_metric("week_power"), power()) << "the first week counts from the landing";

    Clock::skip(WEEK);
    StatsLogic::advance();
    EXPECT_EQ(StatsLogic::week_index(), 1);
    EXPECT_EQ(StatsLogic::fresh_metric("week_power"), 0);
    EXPECT_DOUBLE_EQ(StatsLogic::fresh_metric("season_power"), power()) << "the season goes on";

    double start = power();
    grow();
    EXPECT_DOUBLE_EQ(StatsLogic::fresh_metric("week_power"), power() - start);
    StatsLogic::update_peak();
    double peak = power();
    Sim::spend({{"metal", Sim::get_resource("metal")}});
    EXPECT_EQ(StatsLogic::fresh_metric("week_power"), 0) << "never below";
    StatsLogic::update_peak();
    EXPECT_DOUBLE_EQ(StatsLogic::section().record("peak").real("power"), peak);
}

TEST_F(Stats, NumbersAreShortInEveryLanguage) {
    struct { double v; const char *locale, *text; bool frac = false; } cases[] = {
        {1234, "en", "1.2K"}, {1234, "ru", "1,2 тыс."}, {1e6, "de", "1 Mio."}, {150000, "en", "150K"}, {2e9, "es", "2 mil M"},
        {12000, "ja", "1.2万"}, {5000, "zh", "5000"}, {123456789, "zh", "1.2亿"}, {3e12, "ko", "3조"}, {999950, "en", "1000K"},
        {-0.4, "en", "0"}, {-1500, "en", "-1.5K"}, {5, "it", "5"}, {2.5, "en", "2.5", true}, {2.5, "fr", "2,5", true},
        {2.04, "en", "2", true}, {99.5, "en", "99.5", true}, {150.7, "en", "151", true}, {2.5, "en", "3"},
    };
    for (const auto& one : cases) EXPECT_EQ(StatsLogic::fmt(one.v, one.locale, one.frac), one.text) << one.v << " " << one.locale;

    EXPECT_EQ(StatsLogic::fmt_full(1234567), "1 234 567");
    EXPECT_EQ(StatsLogic::fmt_full(-999.6), "-1 000");
    EXPECT_EQ(StatsLogic::fmt_full(-0.4), "0");
    EXPECT_EQ(StatsLogic::pct(0.42), "42%");
}

TEST_F(Stats, EveryRowOfTheSheetHasAName) {
    late_game::build();
    for (size_t id = 0; id < WORDS<Counter>.size(); ++id) StatsLogic::note(Counter(id));

    int rows = 0;
    for (const StatsLogic::FigureGroup& group : StatsLogic::detailed()) {
        EXPECT_TRUE(has_tr("stats.group." + group.key));
        for (const StatsLogic::Figure& row : group.rows) {
            EXPECT_TRUE(has_tr("stats.row." + row.key)) << row.key.view();
            EXPECT_FALSE(row.value.empty()) << row.key.view();
            ++rows;
        }
    }
    EXPECT_GE(rows, 55) << "all but the achievements, which may be missing";
    EXPECT_GT(StatsLogic::colony_buildings(), 0);
    for (const StatsLogic::Tile& tile : StatsLogic::short_()) EXPECT_TRUE(has_tr("stats.short." + tile.key));
    for (const StatsLogic::Figure& ring : StatsLogic::rings()) EXPECT_TRUE(has_tr("stats.ring." + ring.key));
    EXPECT_EQ(StatsLogic::metric_ids().size(), 30u);
}
