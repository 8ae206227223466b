// Speeding up tasks: what helps, how much of it is spent, and that a promise older than the task is not kept.
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "rules/shop/TaskSpeedUps.h"

#include <gtest/gtest.h>

using TaskSpeedUps::Plan;

namespace {

struct SpeedUps : testing::Test {
    SpeedUps() { Sim::new_game(7); }

    // A building site of which half has passed, so that all of the rest may be cut.
    static int64_t half_done(double left) {
        const Clock::Task task = Clock::start_task("colony_build", 2 * left, {{"building", "power_solar"}});
        Clock::skip(left);
        return task.whole("id");
    }

    static Plan plan(int64_t task, const char* key) {
        for (const Plan& one : TaskSpeedUps::options(task))
            if (one.key == key) return one;
        return {};
    }
};

}


TEST_F(SpeedUps, TheFewestThingsFinishATask) {
    struct Case {
        const char* what;
        double left;
        Record bag, spent;
        const char* reason;
    };
    const Case cases[] = {
        {"one finisher beats two others", 3700, {{"skip_build_15m", 3}, {"skip_build_1h", 1}, {"finish_build", 1}},
         {{"finish_build", 1}}, ""},
        {"a large and a small one", 3700, {{"skip_build_15m", 3}, {"skip_build_1h", 1}}, {{"skip_build_15m", 1}, {"skip_build_1h", 1}}, ""},
        {"a finisher covers the last hours", 18000, {{"skip_build_1h", 1}, {"finish_build", 1}},
         {{"skip_build_1h", 1}, {"finish_build", 1}}, ""},
        {"too little in the bag", 3700, {{"skip_build_15m", 2}}, {}, "insufficient_stock"},
        {"too long for a finisher alone", 18000, {{"finish_build", 1}}, {}, "too_long"},
        {"more than a day allows", 40000, {{"skip_build_8h", 9}}, {}, "day_long"},
    };
    for (const Case& one : cases) {
        Sim::new_game(7);
        for (auto [item, count] : one.bag) ShopLogic::add_item(item, count.whole());
        const Plan all = plan(half_done(one.left), "finish_all");
        EXPECT_EQ(all.spend, one.spent) << one.what;
        EXPECT_EQ(all.reason, one.reason) << one.what;
    }
}

TEST_F(SpeedUps, OnlyHalfOfATaskMayBeCut) {
    ShopLogic::add_item("skip_build_1h", 9);
    const int64_t task = Clock::start_task("colony_build", 20000).whole("id");
    EXPECT_EQ(plan(task, "finish_all").reason, "task_cap");

    const Plan batch = plan(task, "batch:skip_build_1h");
    EXPECT_EQ(batch.count, 3);                         // 10,000 seconds of room
    EXPECT_EQ(TaskSpeedUps::apply(batch), "");
    EXPECT_NEAR(Clock::task_remaining(Clock::task(task)), 10000, 1);
    EXPECT_EQ(ShopLogic::owned("skip_build_1h"), 6);
    EXPECT_EQ(plan(task, "single:skip_build_1h").reason, "task_cap");
    EXPECT_NEAR(TaskSpeedUps::speed_left("build"), 26000, 1);
    EXPECT_EQ(TaskSpeedUps::speed_left("research"), 36000);
}

TEST_F(SpeedUps, AnOldPlanChangesNothing) {
    ShopLogic::add_item("skip_build_15m", 5);
    const int64_t task = half_done(3000);
    const Plan one = plan(task, "single:skip_build_15m");
    EXPECT_EQ(TaskSpeedUps::apply(one), "");
    EXPECT_EQ(TaskSpeedUps::apply(one), "stale_plan");
    EXPECT_EQ(ShopLogic::owned("skip_build_15m"), 4);

    int finished = 0;
    Owner listener;
    Clock::task_finished.connect(&listener, [&](const Record& done) { finished += done.whole("id") == task; });
    EXPECT_EQ(TaskSpeedUps::apply(plan(task, "finish_all")), "");
    EXPECT_EQ(finished, 1) << "before the call returns";
    EXPECT_EQ(TaskSpeedUps::apply(one), "no_task");
    EXPECT_TRUE(TaskSpeedUps::options(task).empty());
}
