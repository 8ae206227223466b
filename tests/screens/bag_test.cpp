// What a mission gave is found in the bag, looked at, and used.
#include "platform/input/Robot.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/InventoryPanel.h"

#include <gtest/gtest.h>

TEST(Bag, ATrunkIsOpenedWithTwoPresses) {
    Stage stage;
    stage.resize({1280, 720});
    Robot robot(stage);
    Sim::new_game(7);
    ShopLogic::add_item("pack_settler");
    ShopLogic::add_item("shield_planet_8h");
    stage.root().add<InventoryPanel>().cover();
    robot.seconds(0.1);

    ASSERT_TRUE(robot.press("pack_settler"));
    robot.seconds(0.1);
    ASSERT_TRUE(robot.press("Use"));
    robot.seconds(0.1);
    EXPECT_EQ(ShopLogic::owned("pack_settler"), 0);
    EXPECT_FALSE(robot.find<Node>("Use")) << "nothing is left to look at";

    ASSERT_TRUE(robot.press("tp"));
    robot.seconds(0.1);
    EXPECT_FALSE(robot.find<HubWidgets::Card>("shield_planet_8h"));
    ASSERT_TRUE(robot.press("shield"));
    robot.seconds(0.1);
    EXPECT_TRUE(robot.find<HubWidgets::Card>("shield_planet_8h"));
}
