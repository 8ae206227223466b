// The bag and the shop in the headquarters, as the first missions lead there.
#include "base/clock.h"
#include "kit/hub/HubWidgets.h"
#include "platform/input/Robot.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "screens/hub/HubScreen.h"
#include "screens/shop/SpeedSheet.h"

#include <gtest/gtest.h>

namespace {

class ShopSections : public testing::Test {
protected:
    ShopSections() {
        wall::pretend(1.9e9);
        Sim::new_game(7);
        stage.resize({1280, 960});
        hub = &stage.root().add<HubScreen>();
        hub->cover();
    }

    void open(const char* section) {
        hub->show_section(section);
        robot.seconds(1);
    }

    Stage stage;
    Robot robot{stage};
    HubScreen* hub = nullptr;
};

}


TEST_F(ShopSections, TheSettlersTrunkIsOpenedFromTheBag) {
    ShopLogic::add_item("pack_settler");
    const double metal = Sim::get_resource("metal");
    open("dash");
    ASSERT_TRUE(robot.press("Bag"));
    robot.seconds(1);
    ASSERT_TRUE(robot.press("use:pack_settler"));
    robot.seconds(1);
    ASSERT_TRUE(robot.find<HubWidgets::Confirm>()) << "it shows what was inside";
    ASSERT_TRUE(robot.press("OK"));
    robot.seconds(1);
    EXPECT_EQ(Sim::get_resource("metal"), metal + 150);
    EXPECT_FALSE(robot.find("use:pack_settler"));
    EXPECT_TRUE(robot.find("use:shield_planet_8h"));
}

TEST_F(ShopSections, AHandInTheBagLeadsToTheTaskItHelps) {
    ShopLogic::add_item("skip_build_15m");
    open("inventory");
    EXPECT_FALSE(robot.find("use:skip_build_15m")) << "nothing is being built";
    Clock::start_task("colony_build", 7200);
    robot.seconds(1.5);
    ASSERT_TRUE(robot.press("use:skip_build_15m"));
    robot.seconds(0.5);
    EXPECT_TRUE(robot.find<SpeedSheet>());
}

TEST_F(ShopSections, BuyingAsksHowToPay) {
    Sim::add_resource("dark_matter", 20);
    open("shop");
    auto* buy = robot.find<HubWidgets::Btn>("buy:haste_1h");
    ASSERT_TRUE(buy);
    buy->press();                                      // it may lie below the edge of the window
    robot.seconds(1);
    ASSERT_TRUE(robot.press("Pay 18 dark matter"));
    robot.seconds(1);
    EXPECT_EQ(ShopLogic::owned("haste_1h"), 1);
    EXPECT_EQ(ShopLogic::dark_matter(), 2);
    EXPECT_FALSE(robot.find<HubWidgets::Btn>("buy:haste_1h")->enabled());
}
