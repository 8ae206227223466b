// The body screen: what it shows follows the choice, and its scan pays once.
#include "base/clock.h"
#include "kit/widgets/NeonButton.h"
#include "platform/input/Robot.h"
#include "platform/layout/Containers.h"
#include "platform/widgets/Choice.h"
#include "platform/window/Device.h"
#include "platform/window/Window.h"
#include "rules/body/BodyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"
#include "screens/body/BodyGlobe.h"
#include "screens/body/BodyScreen.h"
#include "screens/body/BodyView.h"

#include <gtest/gtest.h>

TEST(BodyScreen, ScansAKindOnceAndPaysForIt) {
    wall::pretend(1.9e9);
    Sim::new_game(7);
    SystemLogic::debug_mark_scanned(0);
    SystemLogic::select_body({0, 0});
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 800});
    auto& screen = stage.root().add<BodyScreen>();
    screen.cover();
    robot.frames(3);
    const double before = Sim::get_resource("science");
    ASSERT_TRUE(robot.press("ScanKind"));
    wall::advance(60);
    Clock::advance_to_now();
    robot.frames(3);
    EXPECT_GT(Sim::get_resource("science"), before);
    EXPECT_FALSE(robot.find<NeonButton>("ScanKind")) << "this kind has told all it knows";

    SystemLogic::select_body({0, 3});
    robot.frames(3);
    EXPECT_EQ(robot.find<Choice>()->value(), Value(3));
    EXPECT_TRUE(robot.find<NeonButton>("ScanKind"));
}

TEST(BodyScreen, ShowsAStarToWhoeverHasNotLookedAtAWorldYet) {
    Sim::new_game(7);
    SystemLogic::debug_mark_scanned(0);
    const Text star = SystemGen::ensure(0).text("star_id");
    BodyLogic::set_current(star);
    Stage stage;
    Robot robot(stage);
    stage.root().add<BodyScreen>().cover();
    robot.frames(3);
    EXPECT_EQ(BodyLogic::current_id(), star);
}

// Where one chooses a home, and in the journal: all worlds of a system at once. A player's window reads surfaces in small
// steps, any other at once.
TEST(BodyGlobe, AppearsThoughItStandsStill) {
    constexpr Vec2 ROOM = {640, 80};
    Sim::new_game(7);
    SystemLogic::debug_mark_scanned(0);
    Stage stage;
    stage.resize(ROOM);
    Window window(stage, {"", ROOM, Display::Offscreen});
    if (window.display() == Display::None) GTEST_SKIP() << "no software renderer";
    device::set_headless(false);
    const StarSystem system = SystemGen::ensure(0);
    auto& row = stage.root().add<Row>(0).cover();
    for (int64_t body = 0; body < int64_t(system.bodies().size()); ++body) {
        if (system.bodies().at(body).is_belt()) continue;
        auto& globe = row.add<BodyGlobe>().expand();
        globe.show_world(system.bodies(), body, system.star());
        globe.steps(false);
    }
    auto missing = [&] {
        window.frame(1.0 / 60);
        const Image picture = window.picture();
        int dark = 0;
        for (const BodyGlobe* globe : stage.all<BodyGlobe>()) {
            const Vec2 at = globe->rect_on_screen().center() * stage.scale();
            const Colour middle = picture.get(int(at.x), int(at.y));
            dark += middle.r + middle.g + middle.b < 0.01f;
        }
        return dark;
    };
    EXPECT_EQ(missing(), row.child_count()) << "their surfaces are still being read";
    for (int frame = 0; frame < 300 && missing() > 0; ++frame) {}
    EXPECT_EQ(missing(), 0);
    device::set_headless(true);
}

TEST(BodyScreen, TheCameraFollowsTheHand) {
    Stage stage;
    Robot robot(stage);
    stage.resize({1280, 800});
    auto& view = stage.root().add<BodyView>();
    view.cover();
    robot.frames(2);
    const BodyView::Pose start = view.target();
    robot.drag({900, 400}, {1000, 450});
    EXPECT_NEAR(view.target().yaw, start.yaw - 0.6f, 0.01f);
    EXPECT_NEAR(view.target().pitch, start.pitch - 0.3f, 0.01f);
    for (int i = 0; i < 8; ++i) robot.drag({900, 700}, {900, 100});
    EXPECT_FLOAT_EQ(view.target().pitch, 1.35f) << "never over the pole";
    for (int i = 0; i < 20; ++i) robot.wheel({900, 400}, -1);
    EXPECT_FLOAT_EQ(view.target().zoom, 0.4f);

    view.look_from(0, 0, 1);
    for (float x : {1000.0f, 1000.0f, 1100.0f, 1200.0f}) {
        robot.touch(0, {800, 400});
        robot.touch(1, {x, 400});
        robot.frames(1);
    }
    EXPECT_NEAR(view.target().zoom, 0.5f, 0.01f) << "fingers twice as far apart";
}
