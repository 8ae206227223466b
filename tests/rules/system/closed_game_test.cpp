#include "rules/natives/NativesLogic.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SurveyLogic.h"
#include "rules/system/SystemLogic.h"
#include "tests/rules/system/planets.h"

using ClosedGame = PlanetGame;

// Everything that takes time in a system is under way when the player leaves, and done on the return.
TEST_F(ClosedGame, WhatWasUnderWayIsDone) {
    int64_t ruins = planet("b_ocean"), people = planet("b_iron", {{"special", "cyborg_world"}});
    while (NativesLogic::kind({0, ruins}) != NativesLogic::Life::Ruins) ruins = planet("b_ocean");
    int64_t pit = planet("b_mars");
    ASSERT_FALSE(SystemLogic::start_scan(3).empty());
    ASSERT_FALSE(SurveyLogic::start_deep({0, pit}).empty());
    ASSERT_FALSE(NativesLogic::start_study({0, ruins}).empty());
    ASSERT_FALSE(NativesLogic::start_policy({0, people}, NativesLogic::Policy::Collaboration).empty());
    ASSERT_TRUE(PlanetRenewLogic::start_impact({0, pit}));
    ASSERT_TRUE(Sim::save());

    wall::advance(2 * 86400);
    ASSERT_TRUE(Sim::load());
    Economy::tick();
    EXPECT_TRUE(SystemLogic::is_scanned(3));
    EXPECT_TRUE(SurveyLogic::is_deep_done({0, pit}));
    EXPECT_EQ(NativesLogic::status(key(ruins)), NativesLogic::Relation::Studied);
    EXPECT_EQ(NativesLogic::status(key(people)), NativesLogic::Relation::Collaboration);
    EXPECT_NE(body(pit).text("id"), "b_mars");
    EXPECT_EQ(body(pit).whole("renew_era"), 1);
}
