// Achievements, league, leaderboards and gift codes as players use them.
#include "base/catalogue.h"
#include "base/files.h"
#include "base/translate.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Button.h"
#include "rules/achievements/AchievementLogic.h"
#include "rules/core/Loc.h"
#include "rules/profile/ProfileLogic.h"
#include "rules/rating/BoardsLogic.h"
#include "rules/rating/RatingLogic.h"
#include "screens/achievements/AchievementPanel.h"
#include "screens/achievements/AchievementToasts.h"
#include "screens/profile/Lobby.h"
#include "screens/rating/RatingPanel.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

namespace {

struct StandingScreens : Watching {
    StandingScreens() : Watching({1920, 1080}) {
        reset_catalogues();
        ProfileLogic::memory_only = true;
    }

    bool sees(const Text& text) { return robot.find(text.view()) != nullptr; }
};

}


TEST_F(StandingScreens, TwoNewNamesAtATimeAndAPressSendsOneAway) {
    AchievementToasts::present(stage.root(), List::of("never_home", "many_roofs", "still_here"));
    robot.seconds(0.6);
    EXPECT_TRUE(sees(AchievementLogic::name_of("never_home")));
    EXPECT_TRUE(sees(AchievementLogic::name_of("many_roofs")));
    EXPECT_FALSE(sees(AchievementLogic::name_of("still_here")));

    ASSERT_TRUE(robot.press(AchievementLogic::name_of("never_home")));
    robot.seconds(0.6);
    EXPECT_FALSE(sees(AchievementLogic::name_of("never_home")));
    EXPECT_TRUE(sees(AchievementLogic::name_of("still_here")));
    robot.seconds(6);
    EXPECT_FALSE(sees(AchievementLogic::name_of("still_here")));
}

TEST_F(StandingScreens, ATitleIsHungUpFromItsCard) {
    ProfileLogic::section("achievements").ensure_record("got").set("never_home", 3);
    stage.root().add<AchievementPanel>().cover();
    robot.seconds(0.3);
    ASSERT_TRUE(robot.press("never_home"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("Wear"));
    EXPECT_EQ(AchievementLogic::title_id(), "never_home");
    robot.seconds(0.3);
    ASSERT_TRUE(robot.press("Wear"));
    EXPECT_EQ(AchievementLogic::title_id(), "");
}

TEST_F(StandingScreens, TheWeeklyRewardIsClaimedWhereTheScalesStand) {
    RatingLogic::advance();
    Clock::skip(8 * 86400);
    RatingLogic::advance();
    stage.root().add<RatingPanel>().cover();
    robot.seconds(0.3);
    ASSERT_TRUE(robot.press("Claim"));
    EXPECT_EQ(RatingLogic::check_claim(), "claimed");

    robot.seconds(0.3);
    ASSERT_TRUE(robot.press("Boards"));
    robot.seconds(0.3);
    EXPECT_TRUE(robot.find("BoardsPanel")) << "the leaderboards can be reached from a game";
}

TEST_F(StandingScreens, AClaimedRewardLeavesTheScalesAsWideAsAPhone) {
    RatingLogic::advance();
    Clock::skip(8 * 86400);
    RatingLogic::advance();
    RatingLogic::claim();
    stage.resize({360, 640});
    auto& panel = stage.root().add<RatingPanel>();
    for (Text language : Loc::locales()) {
        Loc::set_locale(language);
        stage.tell_all(Notice::Translated);
        robot.seconds(0.3);
        EXPECT_LE(panel.least_width(), stage.size().x) << language.c_str();
    }
    Loc::set_locale("en");
}

TEST_F(StandingScreens, TheScalesShowTheNewRewardWhenAWeekEndsBeforeTheLastWasClaimed) {
    RatingLogic::advance();
    Clock::skip(7 * 86400);
    RatingLogic::advance();
    Record result = Sim::state().record("rating").record("pending");
    const Text now = result.text("league");
    result.set("league", "keel");                      // so high the player stood a week ago
    stage.root().add<RatingPanel>().cover();
    robot.seconds(0.3);
    const std::vector<Text> before = texts_in_sight(stage);
    result.set("league", now);
    Sim::state_changed("rating");
    robot.seconds(0.3);
    EXPECT_NE(texts_in_sight(stage), before);
}

TEST_F(StandingScreens, TheLobbyTellsThePlaceThatTheBoardShows) {
    Sim::save();
    stage.root().add<Lobby>();
    robot.frames(3);
    const Text place = fmt("#%d", BoardsLogic::player_rank("power_total"));
    ASSERT_TRUE(robot.find("rating"));
    EXPECT_EQ(robot.find("rating")->accessible_description(), place);
    user::remove(Sim::save_path);
}
