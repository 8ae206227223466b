#include "base/random.h"
#include "base/steady.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(Steady, AgreesWithTheCLibraryToTheLastDigits) {
    for (double v = 1e-6; v < 1e9; v *= 1.013) {
        EXPECT_NEAR(steady::ln(v), std::log(v), 1e-15 * std::max(1.0, std::fabs(std::log(v)))) << v;
        EXPECT_NEAR(steady::pow(v, 0.8) / std::pow(v, 0.8), 1, 1e-14) << v;
    }
    for (double v = -40; v < 40; v += 0.037) {
        EXPECT_NEAR(steady::exp(v) / std::exp(v), 1, 1e-15) << v;
        EXPECT_NEAR(steady::sin(v), std::sin(v), 1e-15) << v;
        EXPECT_NEAR(steady::cos(v), std::cos(v), 1e-15) << v;
    }
}

TEST(Steady, OddArguments) {
    EXPECT_TRUE(std::isinf(steady::ln(0)));
    EXPECT_TRUE(std::isnan(steady::ln(-1)));
    EXPECT_EQ(steady::exp(-1000), 0);
    EXPECT_TRUE(std::isinf(steady::exp(1000)));
    EXPECT_EQ(steady::pow(0, 2), 0);
    EXPECT_EQ(steady::pow(2, 10), 1024);
}

// Worlds are made from these.
TEST(Steady, NormalDeviatesAreTheSameEverywhere) {
    Random random(12345);
    EXPECT_EQ(random.normal(0, 1), 0.1496926539762794);
}
