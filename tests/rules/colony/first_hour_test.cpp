// The first hour of a new game, played by whoever does just what is suggested: there must always be something to do soon.
#include "base/clock.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <gtest/gtest.h>

namespace {

constexpr double LOOK = 5, MINUTE = 60;                // seconds between two looks at the screen

class FirstHour : public testing::Test {
protected:
    FirstHour() {
        wall::pretend(1.9e9);
        Sim::new_game(7);
    }

    void look_away() {
        wall::advance(LOOK);
        passed += LOOK;
        Clock::advance_to_now();
        Economy::tick();
    }

    bool follow(const Text& colony) {
        const Record step = ColonyLogic::next_step(colony);
        const Text kind = step.text("kind"), id = step.text("id");
        if (kind != "build") return !ColonyLogic::start_upgrade(colony, step.whole("x"), step.whole("y")).empty();

        const Record place = ColonyLogic::auto_place(colony, id);
        return !ColonyLogic::start_build(colony, place.whole("x"), place.whole("y"), id, place.flag("rot")).empty();
    }

    double passed = 0;
};

}


TEST_F(FirstHour, NeverLeavesThePlayerWithoutSomethingToDo) {
    SystemLogic::start_scan(0);
    while (!SystemLogic::is_scanned(0) && passed < MINUTE) look_away();
    VessaOrbit::start_move(0, 0);
    while (!ColonyLogic::check_surface_found(0, 0).empty() && passed < 10 * MINUTE) look_away();
    EXPECT_LT(passed, 3 * MINUTE) << "until the first landing";

    const Text colony = ColonyLogic::found(0, 0);
    double last = passed, longest_at_first = 0, longest = 0;
    while (passed < 60 * MINUTE) {
        if (!follow(colony)) {
            look_away();
            continue;
        }
        longest = std::max(longest, passed - last);
        if (passed < 10 * MINUTE) longest_at_first = longest;
        last = passed;
    }
    EXPECT_LE(longest_at_first, 4 * MINUTE);
    EXPECT_LE(longest, 20 * MINUTE);
    EXPECT_EQ(ColonyLogic::cc_level(colony), 2);
}
