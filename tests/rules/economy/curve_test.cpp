#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/research/ResearchLogic.h"
#include "tests/late_game/captain.h"

#include <gtest/gtest.h>
#include <cstdlib>

namespace {

constexpr double HOUR = 3600, DAY = 24 * HOUR;

// One line of the curve, by the minute. `./check --long` plays two months and shows them.
void print_line(int64_t day, const Captain& captain) {
    Record income = StorageLogic::income_all();
    std::printf("day %2d ", int(day));
    for (const char* id : {"metal", "water", "science", "plasma", "titanium", "composite"})
        std::printf(" %s %.1f", id, income.real(id) / 60);
    std::printf("  energy %.0f of %.0f  stores %.0f  techs %d  centres", EnergyLogic::output_per_min(),
                EnergyLogic::use_per_min(), StorageLogic::capacity(), int(ResearchLogic::done_count()));
    for (Text key : ColonyLogic::keys()) std::printf(" %d", int(ColonyLogic::cc_level(key)));
    std::printf("  empty stores seen %d\n", int(captain.thirsty + captain.dark));
}

int64_t highest_centre() {
    int64_t best = 0;
    for (Text key : ColonyLogic::keys()) best = std::max(best, ColonyLogic::cc_level(key));
    return best;
}

int64_t highest_tier() {
    int64_t best = 0;
    for (Text id : ResearchLogic::data().list("done")) best = std::max(best, ResearchLogic::node(id).whole("tier"));
    return best;
}

}


// A captain who only follows the advice of the game gets through its first month, and every day brings something.
TEST(EconomyCurve, WhoFollowsTheAdviceIsNeverStuck) {
    bool long_run = std::getenv("LONG_TESTS");
    wall::pretend(1.9e9);
    Sim::new_game(11);
    int64_t begun_today = 0;
    Owner watcher;
    Clock::task_started.connect(&watcher, [&] { ++begun_today; });

    Captain captain;
    captain.play_through(HOUR);
    EXPECT_GE(ResearchLogic::done_count(), 3);
    for (int64_t day = 1; day <= (long_run ? 60 : 30); ++day) {
        begun_today = 0;
        captain.live_until(double(day) * DAY);
        EXPECT_GT(begun_today, 0) << "nothing could be begun on day " << day;
        if (long_run) print_line(day, captain);
        EXPECT_TRUE(day < 3 || ColonyLogic::keys().size() >= 2) << "one colony on day " << day;
    }
    EXPECT_EQ(highest_centre(), ColonyLogic::MAX_CC);
    EXPECT_EQ(highest_tier(), 5);
    EXPECT_EQ(captain.thirsty + captain.dark, 0);
    wall::back_to_real();
}
