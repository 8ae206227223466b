#include "base/clock.h"
#include "base/translate.h"
#include "platform/input/Robot.h"
#include "rules/core/Sim.h"
#include "rules/stats/StatsLogic.h"
#include "screens/stats/StatRow.h"
#include "screens/stats/StatsPanel.h"

#include <gtest/gtest.h>


TEST(StatsPanel, KeepsUpWithTheGameAndTheLanguage) {
    wall::pretend(1.9e9);
    Sim::new_game(7);
    Stage stage;
    Robot robot{stage};
    stage.resize({1280, 800});
    auto& panel = stage.root().add<StatsPanel>().cover();
    robot.seconds(1);
    auto stock = [&] { return panel.find<StatRow>("science.science_stock"); };
    ASSERT_TRUE(stock());
    EXPECT_EQ(stock()->accessible_name(), "Science in store");

    Sim::add_resource("science", 1500 - Sim::get_resource("science"));
    StatRow* before = stock();
    robot.seconds(6);
    EXPECT_EQ(stock()->accessible_description(), "1.5K");
    EXPECT_EQ(stock(), before) << "the row stays";

    StatsLogic::note(StatsLogic::Counter::BattlesWon);
    panel.hide();
    robot.seconds(1);
    panel.show();
    robot.seconds(1);
    EXPECT_TRUE(panel.find<StatRow>("fleet.battles_won")) << "the first victory has a row from the next look on";

    translations::set_locale("de");
    robot.seconds(1);
    EXPECT_EQ(stock()->accessible_description(), "1,5 Tsd.");
    translations::set_locale("en");
}
