// The panel of pirates, without a display.
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/pirates/PiratePanel.h"
#include "tests/watching.h"

namespace {

struct PirateCard : Watching {
    PiratePanel* panel = nullptr;
    int64_t system = -1;

    PirateCard() : Watching({1000, 900}) {
        system = PirateLogic::lairs().at(0).system;
        panel = &stage.root().add<PiratePanel>(PiratePanel::System);
        panel->size({400, 800});
        panel->set_system(system);
        robot.frames(2);
    }
};

}

TEST_F(PirateCard, ALairShowsOnceItsSystemIsKnown) {
    EXPECT_FALSE(panel->visible());
    Sim::state().record("galaxy").ensure_list("known").append(system);
    Sim::state_changed("galaxy");
    robot.frames(2);
    EXPECT_TRUE(panel->visible());
    EXPECT_FALSE(robot.find("LairAttack")) << "the mothership is elsewhere";
}
