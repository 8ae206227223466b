// The hub kit where it can go wrong: dialogs that must answer once, choices that may be void, lists that must fit.
#include "kit/hub/HubWidgets.h"
#include "platform/input/Robot.h"
#include "platform/window/Window.h"

#include <gtest/gtest.h>

namespace {

struct HubKitView : testing::Test {
    HubKitView() { stage.resize({1280, 800}); }
    Stage stage;
    Robot robot{stage};
};

}


TEST_F(HubKitView, OnlyAnOpenSegmentIsPicked) {
    auto& seg = stage.root().add<HubKit::Seg>().items({{"a", "All", "", "", false}, {"b", "Later", "", "", true}});
    seg.rect({0, 0, 300, 40});
    List picked;
    seg.picked.connect([&](const Text& id) { picked.append(id); });
    robot.frames(2);
    robot.press(Vec2{225, 20});
    robot.press(Vec2{75, 20});
    robot.press(Vec2{1, 1});                           // the rim belongs to nobody
    EXPECT_EQ(picked, List::of("a"));
}

TEST_F(HubKitView, AGridHasAsManyEqualColumnsAsFit) {
    auto& grid = stage.root().add<HubWidgets::AutoGrid>(280.0f, 3);
    for (int i = 0; i < 6; ++i) grid.add<Node>().min_size(10, 10).expand_x();
    struct { float width; int columns; } cases[] = {{200, 1}, {567, 1}, {568, 2}, {900, 3}, {1280, 3}};
    for (auto& c : cases) {
        grid.rect({0, 0, c.width, 200});
        robot.frames(3);
        int first_line = 0;
        for (Node* cell : grid.children()) first_line += cell->position().y == 0;
        EXPECT_EQ(first_line, c.columns) << c.width;
    }
}

TEST_F(HubKitView, TagsOfACardWrapAndMakeItHigher) {
    auto& card = stage.root().add<HubKit::ActionCard>("star", "Course");
    card.tags({{"building time ×0.9", "lit", {}}, {"defence ×0.75", "gold", {}}, {"attack ×0.75", "gold", {}}});
    EXPECT_GT(card.least_height(200), card.least_height(600));
    EXPECT_EQ(card.tags({}).least_height(200), 58);
}

TEST_F(HubKitView, TheFrameOfTheKeysLeavesTheLastLineReadable) {
    Window window(stage, {"", {1280, 800}, Display::Offscreen});
    if (window.display() == Display::None) GTEST_SKIP() << "no software renderer";

    stage.root().add<HubKit::Pressable>().rect({0, 0, 200, 60});
    robot.key(Keys::Tab);
    window.frame();
    const Image picture = window.picture();
    EXPECT_GT(picture.get(100, 59).luminance(), 0.5f);
    EXPECT_LT(picture.get(100, 56).luminance(), 0.5f);
}
