// The panel of pirates, without a display.
#include "base/clock.h"
#include "platform/input/Robot.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/pirates/PiratePanel.h"

#include <gtest/gtest.h>

namespace {

struct PirateCard : testing::Test {
    Stage stage;
    Robot robot{stage};
    PiratePanel* panel = nullptr;
    int64_t system = -1;

    void SetUp() override {
        wall::pretend(1.9e9);
        Sim::new_game(7);
        stage.resize({1000, 900});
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
