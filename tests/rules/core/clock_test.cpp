#include "base/clock.h"
#include "base/text.h"
#include "rules/core/Clock.h"

#include <gtest/gtest.h>

namespace {

constexpr double NOON = 1.9e9;
constexpr double DAY = 86400;

class GameClock : public testing::Test, protected Owner {
protected:
    GameClock() {
        wall::pretend(NOON);
        Clock::reset();
        Clock::task_finished.connect(this, [this](const Clock::Task& task) { finished_ = finished_ + task.kind() + " "; });
    }
    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }
    Text finished_;
};

}


TEST_F(GameClock, GoesOnWhileTheGameIsClosedForAWeekAtMost) {
    struct Case {
        const char* name;
        double days_away;
        double days_gained;
        const char* finished;
    };
    const Case cases[] = {
        {"a moment", 0, 0, ""},
        {"two days", 2, 2, ""},
        {"four days", 4, 4, "three "},
        {"exactly a week", 7, 7, "three "},
        {"ten days", 10, 7, "three "},
        {"a year", 365, 7, "three "},
        {"clock set back", -1, 0, ""},
    };
    Clock::start_task("nine", 9 * DAY);
    Clock::start_task("three", 3 * DAY);
    Record saved = Clock::to_dict();

    for (const Case& c : cases) {
        finished_ = "";
        wall::pretend(NOON + c.days_away * DAY);
        Clock::from_dict(Value(saved).copy());
        EXPECT_DOUBLE_EQ(Clock::base_seconds(), c.days_gained * DAY) << c.name;
        EXPECT_EQ(finished_.view(), c.finished) << c.name;
        EXPECT_DOUBLE_EQ(Clock::task_remaining(Clock::task(1)), (9 - c.days_gained) * DAY) << c.name;

        pass(60);
        EXPECT_DOUBLE_EQ(Clock::base_seconds(), c.days_gained * DAY + 60) << c.name;
    }
}


TEST_F(GameClock, NeitherJumpsNorStopsWhenTheWallClockIsSet) {
    pass(100);
    wall::advance(-3600);
    Clock::advance_to_now();
    EXPECT_DOUBLE_EQ(Clock::base_seconds(), 100);

    pass(10);
    EXPECT_DOUBLE_EQ(Clock::base_seconds(), 110);

    pass(30 * DAY);
    EXPECT_DOUBLE_EQ(Clock::base_seconds(), 110 + 7 * DAY);
}


TEST_F(GameClock, ShipTimeIsSlowerFromTheMomentOfAChange) {
    pass(10);
    Clock::set_gamma(2);
    pass(10);
    EXPECT_DOUBLE_EQ(Clock::base_seconds(), 20);
    EXPECT_DOUBLE_EQ(Clock::ship_seconds(), 15);

    Clock::set_gamma(0.5);
    EXPECT_DOUBLE_EQ(Clock::gamma(), 1);
    EXPECT_NEAR(Clock::gamma_for(0.999), 22.366, 0.001);
    EXPECT_NEAR(Clock::gamma_for(5), 707.1, 0.1);
}


TEST_F(GameClock, AnnouncesTasksInTheOrderOfTheirEnds) {
    Clock::start_task("late", 50);
    Clock::start_task("first", 10);
    Clock::start_task("second", 10);
    pass(60);
    EXPECT_EQ(finished_, "first second late ");
}


// Whoever hears of a finished task may start and cancel others at once.
TEST_F(GameClock, ListenersStartAndCancelTasks) {
    int64_t doomed = Clock::start_task("doomed", 100).whole("id");
    Clock::task_finished.connect(this, [doomed](const Clock::Task& task) {
        if (task.kind() != "cause") return;
        Clock::start_task("at_once", -5);
        Clock::cancel_task(doomed);
    });
    Clock::start_task("cause", 10);
    Clock::start_task("other", 10);
    pass(10);
    EXPECT_EQ(finished_, "cause at_once other ");
    EXPECT_TRUE(Clock::tasks().empty());
    EXPECT_FALSE(Clock::cancel_task(doomed));
}


TEST_F(GameClock, DropsDamagedTasksAndKeepsCounting) {
    Clock::from_dict(read_json(R"({"anchor_unix": 1.9e9, "base_seconds": "much", "gamma": 1e300, "next_id": 2, "tasks": [
        {"id": 1, "kind": "a", "frame": "base", "started_at": 0, "ends_at": "soon"},
        {"id": 2, "kind": "b", "frame": "base", "started_at": -1, "ends_at": 9},
        {"id": 3, "kind": "c", "started_at": 0, "ends_at": 9},
        {"id": 1e300, "kind": "d", "frame": "base", "started_at": 0, "ends_at": 9},
        "task",
        {"id": 7.0, "kind": "sound", "frame": "ship", "started_at": 0, "ends_at": 9, "payload": 5}]})").record());
    ASSERT_EQ(Clock::tasks().size(), 1u);
    EXPECT_EQ(Clock::task(7).text("kind"), "sound");
    EXPECT_FALSE(Clock::task(7).payload().missing());
    EXPECT_EQ(Clock::start_task("next", 5).whole("id"), 8);
    EXPECT_DOUBLE_EQ(Clock::gamma(), 1e6);
}


TEST_F(GameClock, TicksFourTimesASecond) {
    int ticks = 0;
    Clock::tick.connect(this, [&] { ++ticks; });
    for (int frame = 0; frame < 64; ++frame) Clock::step(1.0 / 64);
    EXPECT_EQ(ticks, 4);
}


TEST_F(GameClock, WritesDurations) {
    EXPECT_EQ(Clock::format_duration(-3), "0:00");
    EXPECT_EQ(Clock::format_duration(59.2), "1:00");
    EXPECT_EQ(Clock::format_duration(3600), "1:00:00");
    EXPECT_EQ(Clock::format_duration(90061), "1d 01:01:01");
    EXPECT_EQ(Clock::days_text(3), "3\u00a0d");
    EXPECT_DOUBLE_EQ(Clock::tier_duration(0), 10);
    EXPECT_DOUBLE_EQ(Clock::tier_duration(9, 2), 144000);
}
