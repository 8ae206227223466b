// What drifts in a system is gathered, and enemies are scouted, asked about and fought, without a display.
#include "kit/widgets/NeonButton.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/input/Robot.h"
#include "rules/asteroids/AsteroidLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "screens/fleet/AsteroidPanel.h"
#include "screens/fleet/BattleQuestion.h"
#include "screens/fleet/ReconBar.h"
#include "screens/pirates/PiratePanel.h"
#include "tests/rules/space/home_game.h"

namespace {

struct Threats : HomeGame {
    Stage stage;
    Robot robot{stage};

    Threats() { stage.resize({1200, 2400}); }

    bool press(const char* name, Node* in = nullptr) {
        auto* button = (in ? in : &stage.root())->find<NeonButton>(name);
        if (!button || !button->visible_in_tree() || !button->enabled()) return false;
        button->press();
        robot.seconds(0.5);
        return true;
    }

    bool shows(std::string_view name) { return stage.root().find<Label>(name) != nullptr; }
};

}


TEST_F(Threats, RocksAndWrecksAreGatheredUnderTheFleet) {
    DebrisLogic::add(0, {{"metal", 300}});
    auto& panel = stage.root().add<AsteroidPanel>().cover();
    panel.set_system(0);
    robot.frames(2);
    EXPECT_FALSE(press("Harvest")) << "nobody is there to do it";

    FleetLogic::add_ships("harvester_1", 2);
    robot.seconds(0.5);
    ASSERT_TRUE(press("Harvest")) << "wrecks are seen without a scope";
    EXPECT_FALSE(AsteroidLogic::running_harvest("debris", 0).empty());

    colony({"kepler_scope"});
    AsteroidLogic::advance();
    pass(1300);
    AsteroidLogic::advance();
    robot.seconds(0.5);
    Node* rock = panel.find<Node>("Rock 0");
    ASSERT_TRUE(rock);
    ASSERT_TRUE(press("Harvest", rock));
    pass(20000);
    EXPECT_TRUE(AsteroidLogic::is_harvested(0, 0));
}

TEST_F(Threats, AChanceIsToldOnceScoutsHaveLooked) {
    const Record lair = PirateLogic::lairs().at(0).record();
    Sim::state().record("galaxy").ensure_list("known").append(lair.whole("system"));
    Sim::state().record("galaxy").set("current_system", lair.whole("system"));
    FleetLogic::add_ships("heavy_2", 12);
    FleetLogic::add_ships("scout", 6);
    auto& panel = stage.root().add<PiratePanel>(PiratePanel::System).cover();
    panel.set_system(lair.whole("system"));
    robot.seconds(0.5);
    EXPECT_FALSE(shows("Chance")) << "nobody has been there";
    ASSERT_TRUE(press("SendScouts"));
    EXPECT_FALSE(ReconLogic::missions().empty());

    pass(3000);
    robot.seconds(1.5);
    EXPECT_TRUE(shows("Chance"));

    ASSERT_TRUE(press("LairAttack"));
    auto* question = stage.root().find<NeonDialog>();
    ASSERT_TRUE(question) << "ships leave only after a question";
    EXPECT_TRUE(PirateLogic::replay().empty());
    question->close("ok");
    robot.seconds(0.5);
    EXPECT_FALSE(PirateLogic::replay().empty());
}

TEST_F(Threats, TheQuestionNamesWhoFliesAndNoStrengthThatNobodyKnows) {
    const Record ships{{"heavy_2", 12}};
    const Text guess = BattleQuestion::text({ships, {{"rough", "stronger"}}}), known = BattleQuestion::text({ships, {{"power_me", 120.4}, {"power_foe", 80}}});
    EXPECT_NE(guess.view().find("×12"), std::string_view::npos);
    EXPECT_EQ(guess.view().find("120"), std::string_view::npos);
    EXPECT_NE(known.view().find("120"), std::string_view::npos);
}
