// The floating catalogue: what can't be paid can be picked, what is locked can't.
#include "platform/input/Robot.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "screens/colony/build/BuildMenu.h"

#include <gtest/gtest.h>

namespace {

BuildItem item(const char* id, bool locked) {
    BuildItem item;
    item.id = item.name = id;
    item.category = "a";
    item.cost = {{"metal", 1e9}};
    item.blocked = locked;
    item.reason = Text(locked ? "not yet" : "");
    return item;
}

}


TEST(BuildMenuView, PicksWhatCannotBePaidButNothingLocked) {
    Loc::set_locale("en");
    Sim::new_game(7);
    Stage stage;
    stage.resize({1280, 800});
    Robot robot(stage);
    auto& menu = stage.root().add<BuildMenu>("Deck", std::vector<BuildCategory>{{"a", "build", "A"}, {"b", "energy", "B"}});
    std::vector<Text> picked;
    menu.picked.connect(&menu, [&](const Text& id) { picked.push_back(id); });
    menu.show_items({item("locked", true), item("dear", false)});
    menu.open();
    robot.seconds(0.5);

    EXPECT_TRUE(robot.press("build dear"));
    robot.press("build locked");
    EXPECT_EQ(picked, std::vector<Text>{"dear"});
    EXPECT_GT(menu.find<BuildList>()->window_rect().x, 640) << "the screen beside it stays free";

    robot.key(Keys::Escape);
    robot.seconds(0.5);
    EXPECT_FALSE(menu.visible());
}
