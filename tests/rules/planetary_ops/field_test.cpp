#include "tests/rules/planetary_ops/players.h"

#include <gtest/gtest.h>

TEST(Field, ACarefulPlayerWinsEveryMissionOnEveryWorldAndAnIdleOneNone) {
    for (const char* mission : players::MISSIONS) {
        for (int biome = 0; biome < 7; ++biome)
            EXPECT_EQ(players::play(mission, biome, players::careful).outcome, "victory") << mission << " " << biome;
        EXPECT_NE(players::play(mission, 0, players::idle, {}, 0.1f).outcome, "victory") << mission;
    }
}
