#include "base/text.h"
#include "kit/hub/HubWidgets.h"
#include "rules/core/Loc.h"
#include "rules/mind/MindCore.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/npc/NpcLogic.h"
#include "screens/hub/HubScreen.h"
#include "screens/npc/NpcPortrait.h"
#include "screens/npc/NpcRoster.h"
#include "tests/watching.h"

namespace {

class People : public Watching {
protected:
    People() {
        Sim::add_resource("metal", 1000);
        hub = &stage.root().add<HubScreen>();
        hub->cover();
        hub->show_section("npc");
        robot.seconds(1);
    }

    bool reads(const Text& words) {
        for (Label* label : stage.all<Label>())
            if (label->visible_in_tree() && text::has(label->text(), words)) return true;
        return false;
    }

    HubScreen* hub = nullptr;
};

}


TEST_F(People, AreShownWithWhatPassedBetweenYou) {
    EXPECT_TRUE(reads("Nobody has come by yet"));

    NpcEventLogic::force_pending("kept_berth");
    robot.seconds(1);
    EXPECT_TRUE(reads("Met: 1 of 280"));
    EXPECT_TRUE(robot.find<NpcPortrait>());
    ASSERT_TRUE(NpcEventLogic::choose(0).ok);
    robot.seconds(1);
    EXPECT_TRUE(reads("He counted it twice")) << "an answer is heard at once";

    EXPECT_FALSE(reads("A Kept Berth"));
    ASSERT_TRUE(robot.press("chidi_raft_eleven"));
    robot.seconds(1);
    EXPECT_TRUE(reads("A Kept Berth"));
    ASSERT_TRUE(robot.press("chidi_raft_eleven"));
    robot.seconds(1);
    EXPECT_FALSE(reads("A Kept Berth")) << "a second press closes it";
}

TEST_F(People, StandByRace) {
    for (const char* id : {"tamm", "salm", "citizen_kettle"}) NpcLogic::mark_met(id);
    Sim::state_changed("npc");
    robot.seconds(1);
    ASSERT_TRUE(robot.press("race:synth"));
    robot.seconds(1);
    EXPECT_TRUE(reads("Met: 1 of 40"));
    EXPECT_TRUE(robot.find("citizen_kettle"));
    EXPECT_FALSE(robot.find("tamm"));
}

TEST_F(People, WhoeverWasMetMeanwhileIsAmongThem) {
    hub->hide();
    NpcEventLogic::force_pending("kept_berth");
    Sim::state_changed("log");
    hub->show();
    robot.seconds(1);
    EXPECT_TRUE(reads("Met: 1 of 280"));
}

TEST_F(People, LeaveThePageAsWideAsASmallPhone) {
    Loc::set_locale("fr");
    stage.resize({360, 640});
    NpcLogic::mark_met("pekka_long_bath");
    MindCore::get_a("pekka_long_bath").record("affect").set("val", 1.0);       // who is glad says so at length
    Sim::state_changed("npc");
    robot.seconds(1);
    hub->find<NpcRoster>()->select("pekka_long_bath");
    robot.seconds(1);
    EXPECT_LE(robot.find("pekka_long_bath")->window_rect().right(), stage.size().x);
    Loc::set_locale("en");
}
