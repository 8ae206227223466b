#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "tests/playing.h"

namespace {

// What was finished: where it lay, what was noted, and whether the clock still had it.
std::vector<std::string> finished;
bool ask_for_lost = false;

void finish(const Orders::Done& done) {
    if (ask_for_lost) Orders::reconcile();
    const Text what = done.order.is_text() ? done.order.text() : done.order.record().text("what");
    finished.push_back((done.at[0] + " " + what.view() + (done.task.empty() ? " lost" : "")).c_str());
}

const Orders ovens({"test_bake"}, "test_bakery.*.ovens.#", finish);
const Orders shelves({"test_cool"}, "test_bakery.*.task_cool", finish);

class TimedWork : public Playing {
protected:
    TimedWork() { finished.clear(); }
    ~TimedWork() override { ask_for_lost = false; }

    static Clock::Task bake(const char* what, double seconds) {
        return ovens.begin({"test_bake", seconds, {{"what", what}}}, what, {"north"});
    }
    static Clock::Task cool(const char* what, double seconds) {
        return shelves.begin({"test_cool", seconds}, Record{{"what", what}}, {"south"});
    }
    static void lose_the_clock() {
        Record clock = Clock::to_dict();
        clock.set("tasks", List());
        Clock::from_dict(clock);
    }
};

using Finished = std::vector<std::string>;

}


TEST_F(TimedWork, IsFinishedOnceWhenItsTaskEnds) {
    const Clock::Task bread = bake("bread", 60), cake = cool("cake", 90);
    EXPECT_TRUE(shelves.running({"south"}).same(cake));
    Orders::reconcile();
    EXPECT_EQ(finished, Finished{});

    pass(60);
    EXPECT_EQ(finished, Finished{"north bread"});
    pass(30);
    for (const Clock::Task& again : {bread, cake}) Orders::settle(again);
    Orders::reconcile();
    EXPECT_EQ(finished, (Finished{"north bread", "south cake"}));
    EXPECT_TRUE(shelves.running({"south"}).empty());
}


TEST_F(TimedWork, ThatTakesNoTimeIsFinishedAtOnce) {
    bake("crumb", 0);
    cool("ice", 0);
    Orders::reconcile();
    EXPECT_EQ(finished, (Finished{"north crumb", "south ice"}));
}


TEST_F(TimedWork, LostByTheClockIsFinishedWithTheNextTick) {
    bake("bread", 60);
    cool("cake", 90);
    lose_the_clock();
    EXPECT_EQ(finished, Finished{});
    Orders::reconcile();
    Orders::reconcile();
    EXPECT_EQ(finished, (Finished{"north bread lost", "south cake lost"}));
}


// All that is due has left the clock before the first is told of.
TEST_F(TimedWork, IsNotLostWhileTheClockStillTellsOfOthers) {
    ask_for_lost = true;
    bake("bread", 60);
    bake("rolls", 50);
    pass(100);
    EXPECT_EQ(finished, (Finished{"north rolls", "north bread"}));
}
