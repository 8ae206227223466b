#include "base/clock.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

TEST(Economy, anHourPasses) {
    wall::pretend(1.9e9);
    Sim::new_game(5);
    for (int second = 0; second < 3600; second += 5) {
        wall::advance(5);
        Clock::advance_to_now();
        Economy::tick();
    }
    EXPECT_DOUBLE_EQ(Clock::base_seconds(), 3600);
    wall::back_to_real();
}
