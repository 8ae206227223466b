// A game in which somebody may think.
#pragma once
#include "base/clock.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

class Minds : public testing::Test {
protected:
    Minds() { begin(); }
    ~Minds() override { wall::back_to_real(); }

    static void begin() {
        wall::pretend(1.9e9);
        Sim::new_game(7);
    }
    static void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
    }
};
