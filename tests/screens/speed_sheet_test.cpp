// "Speed up" from the button beside a task to the end of the task.
#include "base/text.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Label.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "screens/shop/SpeedSheet.h"
#include "screens/shop/TaskBoost.h"

#include <gtest/gtest.h>

TEST(SpeedSheetView, NamesItsTaskForAsLongAsItRuns) {
    Stage stage;
    stage.resize({1280, 720});
    Robot robot(stage);
    Sim::new_game(7);
    const Clock::Task task = Clock::start_task("colony_build", 7200);
    SpeedSheet::open(stage.root(), task.id());
    auto is_named = [&] {
        robot.seconds(1.1);
        const auto labels = stage.all<Label>();
        const Text name = ShopLogic::task_name(task);
        return std::any_of(labels.begin(), labels.end(), [&](Label* label) { return text::has(label->text(), name); });
    };
    EXPECT_TRUE(is_named());
    Clock::cancel_task(task.id());
    EXPECT_FALSE(is_named());
}

TEST(SpeedSheetView, ShortensTheTaskThatItWasOpenedFor) {
    Stage stage;
    stage.resize({1280, 720});
    Robot robot(stage);
    Sim::new_game(7);
    ShopLogic::add_item("skip_build_15m", 4);
    const Clock::Task task = Clock::start_task("colony_build", 7200);
    auto& button = stage.root().add<TaskBoost>();

    for (const Clock::Task& useless : {Clock::Task(), Clock::start_task("no_such_kind", 60)}) {
        button.bind_task(useless);
        EXPECT_FALSE(button.visible());
    }
    button.bind_task(task);
    button.size({140, 40});
    robot.seconds(0.1);
    ASSERT_TRUE(robot.press(button));
    robot.seconds(0.5);
    EXPECT_FALSE(SpeedSheet::open(stage.root(), task.whole("id"))) << "one is enough";

    ASSERT_TRUE(robot.press("batch:skip_build_15m"));
    robot.seconds(0.1);
    ASSERT_TRUE(robot.press("Speed up"));
    robot.seconds(0.1);
    EXPECT_EQ(ShopLogic::owned("skip_build_15m"), 0);
    EXPECT_NEAR(Clock::task_remaining(task), 3600, 2);

    robot.key(Keys::Escape);
    robot.seconds(0.3);
    EXPECT_FALSE(robot.find<SpeedSheet>());
}
