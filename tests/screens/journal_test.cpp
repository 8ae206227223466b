// The journal as a player leafs through it, without a display.
#include "kit/Navigator.h"
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Scroll.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalLogic.h"
#include "screens/journal/FindSheet.h"
#include "screens/journal/JournalPanel.h"
#include "tests/watching.h"

namespace {

class JournalPages : public Watching {
protected:
    JournalPages() {
        JournalLogic::reconcile();
        JournalLogic::state().record("unread").set("stars:star_m", true);
    }

    void resize(Vec2 window) {
        stage.resize(window);
        robot.frames(5);
    }

    void open(Vec2 window) {
        resize(window);
        panel = &stage.root().add<Scroll>().cover().add<JournalPanel>();
        robot.frames(5);
    }

    static int64_t unread() { return JournalLogic::summary().unread; }

    JournalPanel* panel = nullptr;
};

}


TEST_F(JournalPages, ANewEntryIsReadOnceItIsOpened) {
    open({1280, 800});
    Node* card = panel->find<FindCard>("stars:star_m");
    ASSERT_TRUE(card);
    ASSERT_TRUE(robot.press("stars:star_m"));
    robot.frames(5);
    EXPECT_EQ(unread(), 0);
    EXPECT_TRUE(panel->find<FindDetail>());
    EXPECT_EQ(panel->find<FindCard>("stars:star_m"), card) << "the cards stay where they are";

    struct Ways : Navigator {
        void show_screen(const Text& name, bool) override { shown = name; }
        Text shown;
    } ways;
    ASSERT_TRUE(robot.press("Locate"));
    EXPECT_EQ(ways.shown, "system");
    ASSERT_TRUE(robot.press("Close"));
    robot.frames(5);
    EXPECT_FALSE(panel->find<FindDetail>());
}

TEST_F(JournalPages, NothingLeadsToAWorldThatWasEaten) {
    const Place world = {GalaxyLogic::current_index(), 0};
    for (const bool eaten : {false, true}) {
        SystemGen::body(world).set("devoured", eaten);
        auto& detail = stage.root().add<FindDetail>(JournalLogic::Find{.known = true, .at = world});
        EXPECT_EQ(detail.find<NeonButton>("Locate")->enabled(), !eaten);
    }
}


TEST_F(JournalPages, DetailsFollowTheWindow) {
    open({390, 844});
    panel->open_entry("stars:star_m");
    robot.frames(5);
    EXPECT_EQ(stage.count<FindSheet>(), 1);

    resize({1280, 800});
    EXPECT_EQ(stage.count<FindSheet>(), 0);
    EXPECT_TRUE(panel->find<FindDetail>());

    panel->select_category("moons");
    robot.frames(5);
    EXPECT_FALSE(panel->find<FindDetail>());
}
