// The neon widgets under the player's hand, and the rules that all movement keeps.
#include "base/text.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/CosmicAtlas.h"
#include "kit/pictures/DossierArt.h"
#include "kit/pictures/IllustrationAtlas.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "kit/resources/ReqLink.h"
#include "kit/resources/ResourceCard.h"
#include "kit/resources/ResourceCostLedger.h"
#include "kit/widgets/Chip.h"
#include "kit/widgets/NeonEmoji.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/NeonProgress.h"
#include "kit/widgets/NeonTab.h"
#include "kit/widgets/RadialMenu.h"
#include "kit/widgets/TabSlider.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Range.h"
#include "rules/core/Sim.h"

#include <gtest/gtest.h>

namespace {

struct Widgets : testing::Test {
    Widgets() {
        stage.resize({1280, 720});
        UiKit::debug_reduce_motion(0);
    }
    ~Widgets() override { UiKit::debug_reduce_motion(-1); }

    Stage stage;
    Robot robot{stage};
    Node& root = stage.root();
};

}


TEST_F(Widgets, AButtonIsPressedByHandFingerAndKey) {
    auto& button = root.add<NeonButton>("Launch", NeonButton::Primary).position({200, 100}).size({160, 48});
    int pressed = 0;
    button.pressed.connect([&] { ++pressed; });
    robot.frames(2);
    const Vec2 middle = button.window_rect().center();

    robot.press(middle);
    robot.touch(1, middle);
    robot.lift(1);
    robot.frames(1);
    button.grab_focus();
    robot.key(Keys::Enter);
    robot.key(Keys::Space);
    EXPECT_EQ(pressed, 4);

    robot.down(middle);
    robot.up({10, 10});                                // let go elsewhere: thought better of it
    button.enabled(false);
    robot.press(middle);
    EXPECT_EQ(pressed, 4);
    robot.frames(2);
    EXPECT_NE(button.motion().x, 0) << "it shakes its head";
    robot.seconds(0.5);
    EXPECT_EQ(button.motion().x, 0);
}

TEST_F(Widgets, TextsAndButtonsKeepTheirSizeOnPhones) {
    EXPECT_FALSE(UiKit::is_phone());
    EXPECT_EQ(UiKit::touchable(44), 44);
    stage.resize({400, 860});                          // 640 units across
    EXPECT_TRUE(UiKit::is_phone());
    EXPECT_FLOAT_EQ(UiKit::touchable(44) * stage.scale(), 44);
    EXPECT_GE(UiKit::readable(10) * stage.scale(), 11);
    for (Vec2 window : {Vec2{320, 568}, {568, 320}}) {     // the smallest show as much as those of 360 × 640
        stage.resize(window);
        EXPECT_NEAR(stage.size().x / UiKit::touchable(1), window.x < window.y ? 360 : 640, 1);
    }
    for (Vec2 window : {Vec2{717, 512}, {841, 673}, {673, 841}}) {         // half a tablet, an unfolded phone
        stage.resize(window);
        EXPECT_GE(UiKit::readable(10) * stage.scale(), 11) << window.x;
    }
    stage.resize({1080, 1920});                        // upright: enlarged, with no more room than a phone has
    EXPECT_TRUE(UiKit::is_phone());
    EXPECT_EQ(UiKit::touchable(44), 44);
    EXPECT_EQ(UiKit::readable(13), 13);
    for (Vec2 window : {Vec2{1080, 1920}, {1024, 1366}, {3840, 2160}}) {   // texts, and what is around them, are enlarged alike
        stage.resize(window);
        EXPECT_EQ(UiKit::px(44), 44) << window.x;
        EXPECT_GE(UiKit::font_size(UiKit::Role::Body), UiKit::readable(14)) << window.x;
    }
}


TEST_F(Widgets, AThumbMayMissAChipButNotHitItsNeighbour) {
    stage.resize({844, 390});
    auto& column = root.add<Column>(2);
    std::vector<Text> pressed;
    for (const char* name : {"Fare", "Time"})
        column.add<Chip>(Text(name), palette::CYAN).clickable(true).pressed.connect([&pressed, name] { pressed.push_back(name); });
    robot.frames(1);
    const Rect fare = column.child(0)->window_rect(), time = column.child(1)->window_rect();
    robot.press(Vec2{fare.center().x, fare.bottom() - 1});
    robot.press(Vec2{time.center().x, time.bottom() + 1});
    EXPECT_EQ(pressed, (std::vector<Text>{"Fare", "Time"}));
}

TEST_F(Widgets, IconsStandBesideTheirTextFromTheFirstFrame) {
    auto& button = root.add<NeonButton>("Launch").emoji("rocket").size({240, 48});
    robot.frames(1);
    EXPECT_GT(button.find<NeonIcon>()->rect().x, 40);
}

TEST_F(Widgets, OnlySixteenThingsMoveAtOnceAndAllArrive) {
    std::vector<Node*> items;
    for (int i = 0; i < 20; ++i) items.push_back(&root.add<Node>().size({10, 10}));
    robot.frames(1);
    int moving = 0;
    for (Node* item : items) moving += bool(UiKit::reveal(*item));
    EXPECT_EQ(moving, UiKit::MAX_TWEENS);
    EXPECT_EQ(items.back()->opacity(), 1) << "refused: at its end at once";

    EXPECT_TRUE(UiKit::pop_in(*items.back())) << "windows always come in";
    EXPECT_EQ(UiKit::tween_budget(), -1);
    robot.seconds(1);
    EXPECT_EQ(UiKit::tween_budget(), UiKit::MAX_TWEENS);
    for (Node* item : items) EXPECT_TRUE(item->opacity() == 1 && item->motion() == Vec2() && (item->scale() == Vec2{1, 1}));
}

TEST_F(Widgets, WithoutMotionEverythingIsWhereItEnds) {
    UiKit::debug_reduce_motion(1);
    auto& node = root.add<Node>().size({100, 40});
    auto& bar = root.add<NeonProgress>().size({200, 10});
    robot.frames(1);

    UiKit::slide_in(node);
    UiKit::press(node, true);
    UiKit::shake(node);
    UiKit::bump(node);
    bar.value(0.8);
    robot.frames(1);
    EXPECT_TRUE(node.motion() == Vec2() && (node.scale() == Vec2{1, 1}));

    bool gone = false;
    UiKit::slide_out(node, UiKit::Side::Left, [&] { gone = true; });
    robot.frames(1);
    EXPECT_EQ(node.motion().x, 0);
    robot.seconds(0.2);
    EXPECT_TRUE(gone) << "what waits for the end still hears it";
}

TEST_F(Widgets, TheLineOfLightFollowsTheChosenTab) {
    auto& row = root.add<Row>(10).position({0, 0});
    std::vector<NeonButton*> tabs;
    for (const char* name : {"Ships", "Wings", "Yard"}) tabs.push_back(&row.add<NeonButton>(name, NeonButton::Tab));
    auto& slider = TabSlider::attach(row);
    tabs[0]->active(true);
    robot.seconds(3);
    EXPECT_EQ(slider.rect(), tabs[0]->rect());

    tabs[0]->active(false);
    tabs[2]->active(true);
    robot.seconds(0.1);
    EXPECT_GT(slider.rect().x, tabs[0]->rect().x);
    EXPECT_LT(slider.rect().x, tabs[2]->rect().x);
    robot.seconds(0.3);
    EXPECT_EQ(slider.rect(), tabs[2]->rect());
}

TEST_F(Widgets, TheRingTakesOnePressAndCloses) {
    struct Press {
        const char* where;
        Vec2 from_tile;
        List picked;
    };
    const Press presses[] = {
        {"on a tile", {}, List::of("wings")}, {"just on it", {0, -33}, List::of("wings")}, {"just beside it", {0, -35}, {}}};
    for (const Press& press : presses) {
        List picked;
        auto& menu = RadialMenu::open(root, {{"ships"}, {"wings"}}, {600, 400}, [&](const Text& id) { picked.append(id); });
        robot.seconds(0.5);
        robot.press(menu.item_pos(1) + press.from_tile);
        robot.press(menu.item_pos(0));                 // too late
        robot.seconds(0.3);
        EXPECT_EQ(picked, press.picked) << press.where;
        EXPECT_FALSE(robot.find<RadialMenu>());
    }
}

TEST_F(Widgets, ARoundMenuIsUsedByKeys) {
    auto& before = root.add<Button>("menu").size({80, 40});
    before.grab_focus();
    List picked;
    RadialMenu::open(root, {{"ships"}, {"wings"}, {"crews"}}, {600, 400}, [&](const Text& id) { picked.append(id); });
    robot.seconds(0.5);
    for (int key : {Keys::Right, Keys::Tab, Keys::Right, Keys::Left, Keys::Enter}) robot.key(key);
    robot.seconds(0.3);
    EXPECT_EQ(picked, List::of("wings"));
    EXPECT_TRUE(before.has_focus());
}

TEST_F(Widgets, ALinkOpensByATapAndNotByADrag) {
    Sim::new_game(7);
    auto& chip = root.add<Panel>().position({300, 300}).size({120, 40});
    ASSERT_TRUE(ReqLink::bind_resource(chip, "metal", 900));
    EXPECT_FALSE(ReqLink::bind_resource(root.add<Panel>(), "no_such_thing"));
    robot.frames(2);

    robot.drag({310, 320}, {370, 320});
    robot.frames(2);
    EXPECT_EQ(stage.count<ResourceCard>(), 0);
    robot.press(Vec2{340, 320});
    robot.seconds(0.5);
    EXPECT_EQ(stage.count<ResourceCard>(), 1);
    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_EQ(stage.count<ResourceCard>(), 0);

    root.add<Panel>().rect({250, 250, 300, 200}).pointer(Pointer::Stop);
    robot.frames(2);
    robot.press(Vec2{340, 320});
    robot.seconds(0.5);
    EXPECT_EQ(stage.count<ResourceCard>(), 0) << "under a window";
}

TEST_F(Widgets, TheLedgerSaysWhatIsMissing) {
    for (auto [amount, text] : {std::pair{0.005, "<0.01"}, {2.50, "2.5"}, {12.0, "12"}, {0.1 + 0.2, "0.3"}, {44978612.0, "45.0M"}})
        EXPECT_EQ(ResourceCostLedger::quantity(amount), text);

    auto& ledger = root.add<ResourceCostLedger>();
    ledger.rect({0, 0, 400, 300});
    auto show = [&](double have) {
        ledger.show_cost({{"metal", "Metal", "metal", 10, have}});
        robot.frames(2);
        std::vector<Text> seen;
        for (Label* label : stage.all<Label>())
            if (label->visible_in_tree()) seen.push_back(label->text());
        return seen;
    };
    auto has = [](const std::vector<Text>& texts, const char* part) {
        return std::any_of(texts.begin(), texts.end(), [&](const Text& shown) { return text::has(shown, part); });
    };
    EXPECT_TRUE(has(show(3), "7")) << "seven are missing";
    Node* row = ledger.child(1);
    EXPECT_NEAR(ledger.find<ProgressBar>()->share(), 0.3, 0.001);
    EXPECT_FALSE(has(show(12.5), "− "));
    EXPECT_EQ(ledger.child(1), row) << "another stock keeps the row";
    EXPECT_TRUE(has(show(-1), "—")) << "no game, no stock";
    EXPECT_FALSE(ledger.find<ProgressBar>()->visible());

    ledger.show_resources({{"metal", 0}});
    EXPECT_FALSE(ledger.visible());
}

TEST(PaintedArt, IsFoundByWhatItShows) {
    EXPECT_EQ(DossierArt::resource("metal"), CosmicAtlas::material("metal"));
    EXPECT_FALSE(CosmicAtlas::material("water"));
    EXPECT_TRUE(DossierArt::resource("water")) << "from the top bar";
    EXPECT_FALSE(DossierArt::resource("no_such_thing"));
    EXPECT_FALSE(IllustrationAtlas::texture("no_such_group", "green"));

    struct { const char* body; const char* biome; } lands[] = {{"b_machine", "carbon"}, {"no_such_body", "regolith"}};
    for (auto& land : lands) EXPECT_EQ(SpaceBuilderArt::biome(land.body), land.biome) << land.body;
    EXPECT_EQ(SpaceBuilderArt::orbital_body_id({2, 900}), "");
    EXPECT_FALSE(SpaceBuilderArt::is_gas_orbit({2, 900}));
}
