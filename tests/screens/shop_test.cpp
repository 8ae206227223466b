// The bag and the shop in the headquarters, as the first missions lead there.
#include "base/catalogue.h"
#include "base/sha256.h"
#include "base/text.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/widgets/RichText.h"
#include "platform/widgets/TextField.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/GiftCodeLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/hub/HubScreen.h"
#include "screens/shop/SpeedSheet.h"
#include "screens/tutorial/GiftCode.h"
#include "tests/watching.h"

namespace {

class ShopSections : public Watching {
protected:
    ShopSections() : Watching({1280, 960}) {
        hub = &stage.root().add<HubScreen>();
        hub->cover();
    }

    void open(const char* section) {
        hub->show_section(section);
        robot.seconds(1);
    }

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
    ASSERT_TRUE(robot.find<NeonDialog>()) << "it shows what was inside";
    ASSERT_TRUE(robot.press("OK"));
    robot.seconds(1);
    EXPECT_EQ(Sim::get_resource("metal"), metal + 150);
    EXPECT_FALSE(robot.find("use:pack_settler"));
    EXPECT_TRUE(robot.find("use:shield_planet_8h"));
}

TEST_F(ShopSections, ADoubleClickOnTheLastOfAThingLeavesTheNextInTheBag) {
    for (const char* goods : {"haste_1h", "shield_planet_8h", "shield_planet_3d"}) ShopLogic::add_item(goods);
    ShopLogic::use("haste_1h");
    open("inventory");
    const Vec2 use = robot.find("use:shield_planet_8h")->window_rect().center();
    for (int presses = 0; presses < 2; ++presses) {
        robot.press(use);
        robot.seconds(0.2);
    }
    EXPECT_EQ(ShopLogic::inventory(), (Record{{"shield_planet_3d", 1}}));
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

TEST_F(ShopSections, ALeapAsksOnceMoreWhereItLeads) {
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::start_move({0, 1});
    while (!VessaOrbit::is_deploying()) pass(10);
    ShopLogic::add_item("tp_orbit");
    open("inventory");
    ASSERT_TRUE(robot.press("use:tp_orbit"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press(SystemGen::ensure(0).list("bodies").at(0).record().text("name")));
    robot.seconds(0.5);
    EXPECT_EQ(ShopLogic::owned("tp_orbit"), 1) << "a slip of the finger costs nothing";
    ASSERT_TRUE(robot.find<NeonDialog>());
    const Text asked = robot.find<NeonDialog>()->find<RichText>()->text();
    EXPECT_TRUE(text::has(asked, "still settling in")) << "it tells what is lost";
    EXPECT_TRUE(text::has(asked, "to moor")) << "and how long she then stays";
    robot.find<NeonDialog>()->close("ok");
    EXPECT_EQ(ShopLogic::owned("tp_orbit"), 0);
}

TEST_F(ShopSections, TheWayHomeAsksWhereItEndsAMooring) {
    GalaxyLogic::finish_travel({{"kind", "travel"}, {"payload", Record{{"to", 5}, {"from", 0}}}});
    SystemLogic::debug_mark_scanned(5);
    ASSERT_FALSE(VessaOrbit::start_move({5, 0}).empty());
    while (!VessaOrbit::is_deploying()) pass(10);
    ShopLogic::add_item("tp_recall");
    open("inventory");
    ASSERT_TRUE(robot.press("use:tp_recall"));
    robot.seconds(0.5);
    EXPECT_EQ(GalaxyLogic::current_index(), 5);
    ASSERT_TRUE(robot.find<NeonDialog>());
    robot.find<NeonDialog>()->close("ok");
    EXPECT_EQ(GalaxyLogic::current_index(), 0);
}

TEST_F(ShopSections, BuyingAsksHowToPay) {
    Sim::add_resource("dark_matter", 20);
    open("shop");
    auto* buy = robot.find<NeonButton>("buy:haste_1h");
    ASSERT_TRUE(buy);
    buy->press();                                      // it may lie below the edge of the window
    robot.seconds(1);
    ASSERT_TRUE(robot.press("Pay 18 dark matter"));
    robot.seconds(1);
    EXPECT_EQ(ShopLogic::owned("haste_1h"), 1);
    EXPECT_EQ(ShopLogic::dark_matter(), 2);
    EXPECT_FALSE(robot.find<NeonButton>("buy:haste_1h")->enabled());
}

TEST_F(ShopSections, WhatIsGoneForTodaySaysSo) {
    Sim::add_resource("dark_matter", 20);
    for (int i = 0; i < 2; ++i) ShopLogic::buy("skip_build_15m", ShopLogic::Pay::DarkMatter);
    open("shop");
    auto* buy = robot.find<NeonButton>("buy:skip_build_15m");
    EXPECT_FALSE(buy->enabled());
    const std::vector<Label*> lines = buy->parent()->child(0)->children<Label>();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0]->text(), "Gone for today. More at 00:00 UTC");
}

TEST(GiftCodeField, GroupsLettersAndTellsWhatCameOfThem) {
    wall::pretend(1.9e9);
    Sim::new_game(7);
    GiftCodeLogic::catalogue().replace({{"max_fails", 5}, {"pause_seconds", 60},
                                        {"codes", List::of(Record{{"id", "one"}, {"hash", sha256("ABCDEFGH")},
                                                                  {"reward", Record{{"items", Record{{"skip_build_1h", 2}}}}}})}});
    Stage stage;
    Robot robot(stage);
    stage.resize({600, 500});
    stage.root().add<GiftCode>().cover();
    robot.frames(3);
    auto& field = *robot.find<TextField>();
    auto& message = *stage.root().find<Label>("GiftMessage");
    field.grab_focus();
    robot.type("abcd efgh");
    EXPECT_EQ(field.text(), "ABCD-EFGH");
    ASSERT_TRUE(robot.press("GiftActivate"));
    EXPECT_EQ(message.text(), fmt("The gift is in your bag:\n%s × 2\n2 h of speed-up in all", ShopLogic::item_name("skip_build_1h")));
    EXPECT_EQ(field.text(), "");

    for (int i = 0; i < 5; ++i) {
        field.text("guess");
        robot.press("GiftActivate");
    }
    auto& button = *robot.find<NeonButton>("GiftActivate");
    EXPECT_EQ(message.text(), "The post office is sorting. 60 s more");
    EXPECT_FALSE(button.enabled());
    wall::advance(61);
    robot.seconds(1);
    EXPECT_TRUE(button.enabled());
    EXPECT_FALSE(message.visible());
    reset_catalogues();
}
