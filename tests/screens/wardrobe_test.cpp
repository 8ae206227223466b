// The wardrobe as a player uses it, without a display.
#include "kit/widgets/HoldButton.h"
#include "kit/widgets/NeonButton.h"
#include "rules/vessa/SkinLogic.h"
#include "screens/vessa/SkinCarousel.h"
#include "screens/vessa/SkinStore.h"
#include "tests/watching.h"

namespace {

class Wardrobe : public Watching {
protected:
    Wardrobe() : Watching({1600, 900}) {
        Sim::add_resource("dark_matter", 100 - Sim::get_resource("dark_matter"));
        store = Handle<SkinStore>(&stage.root().add<SkinStore>());
        robot.seconds(0.5);
        row = store->find<SkinCarousel>();
    }

    void hold_buy(double seconds) {
        const Vec2 middle = robot.find<HoldButton>("Buy")->window_rect().center();
        robot.down(middle);
        robot.seconds(seconds);
        robot.up(middle);
        robot.seconds(0.3);
    }

    Handle<SkinStore> store;
    SkinCarousel* row = nullptr;
};

}


TEST_F(Wardrobe, ACoatIsBoughtByHoldingAndThenPutOn) {
    robot.key(Keys::Right);                            // from the first coat to the second, for 90
    robot.seconds(0.5);
    hold_buy(0.5);
    EXPECT_FALSE(SkinLogic::owned("vessa", "linen")) << "let go too early";
    hold_buy(1);
    EXPECT_TRUE(SkinLogic::owned("vessa", "linen"));
    EXPECT_EQ(SkinLogic::current("vessa"), "forge") << "buying does not put it on";
    EXPECT_EQ(Sim::get_resource("dark_matter"), 10);
    ASSERT_TRUE(robot.press("PutOn"));
    robot.seconds(0.3);
    EXPECT_EQ(SkinLogic::current("vessa"), "linen");

    robot.key(Keys::Right);
    robot.seconds(0.5);
    EXPECT_FALSE(robot.find<HoldButton>("Buy")) << "too dear now";
    Sim::add_resource("dark_matter", 100);
    robot.frames(2);
    EXPECT_TRUE(robot.find<HoldButton>("Buy"));
}

TEST_F(Wardrobe, TheRowFollowsTheFingerAndStaysOnACard) {
    const Rect place = row->window_rect();
    const Vec2 middle = place.center();
    robot.press({place.right() - 0.1f * place.w, middle.y});
    robot.seconds(1);
    EXPECT_EQ(row->current(), 1) << "a tap on the neighbour";
    robot.drag(middle, middle + Vec2{0.6f * place.w, 0});
    robot.seconds(1);
    EXPECT_EQ(row->current(), 0) << "pulled past the end, it comes back";
    EXPECT_FALSE(robot.find<NeonButton>("Previous"));
    EXPECT_TRUE(robot.find<NeonButton>("Next"));
}

TEST_F(Wardrobe, LinesOfTheFleetHaveATabOfTheirOwn) {
    EXPECT_FALSE(robot.find<NeonButton>("agile"));
    ASSERT_TRUE(robot.press("fleet"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("agile"));
    robot.seconds(0.5);
    SkinLogic::st().list("fleet").append("manta");
    robot.key(Keys::Right);
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press("PutOn"));
    robot.seconds(0.3);
    EXPECT_EQ(SkinLogic::current("fleet", "agile"), "manta");

    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(store);
}
