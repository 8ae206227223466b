// A newcomer who presses the mission's button, and then what is bright where it led him: he gets on, in every window.
#include "base/clock.h"
#include "kit/Cascades.h"
#include "kit/widgets/NeonButton.h"
#include "platform/input/Robot.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Sim.h"
#include "rules/missions/MissionLogic.h"
#include "rules/npc/NpcEventLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/colony/founding/LandingSplash.h"
#include "screens/events/ChoiceButton.h"
#include "screens/main/MainScreen.h"
#include "screens/tutorial/TipBlock.h"
#include "tests/late_game/playing.h"

#include <gtest/gtest.h>

namespace {

constexpr double MINUTE = 60;
constexpr int PATIENCE = 150;                          // looks; a hundred are enough

class FirstSteps : public testing::TestWithParam<Vec2> {
protected:
    FirstSteps() {
        wall::pretend(1.9e9);
        Sim::new_game(7);
        TipLogic::set_tour_done(true);
        TipLogic::mark_types_seen();
        DebugArgs::set(List::of("--no-start", "--screen=system"));
        stage.resize(GetParam());
        stage.root().add<MainScreen>(nullptr);
        robot.seconds(1);
    }
    ~FirstSteps() override { DebugArgs::set({}); }

    static Text asked() { return MissionLogic::active_step().condition.text("type"); }

    // Whole, and with nothing over it.
    bool in_sight(const Node& node) {
        const Rect all = node.window_rect(false);
        return node.visible_in_tree() && all.clipped({Vec2(), stage.size()}).size() == all.size() && stage.node_at(all.center()) == &node;
    }

    Node* bright_button() {
        static const List NAMES = List::of("Go", "Send", "Onward", "Build", "Upgrade", "Open Science", "Harvest");
        Node* next = robot.find<LandingSplash>();
        for (NeonButton* button : stage.all<NeonButton>()) {
            if (!button->enabled() || !in_sight(*button) || button->above<TipBlock>()) continue;
            if (UiKit::is_cta(*button)) return button;
            const bool named = NAMES.has(button->text()) || NAMES.has(button->name());
            if (!next && (named || dynamic_cast<ChoiceButton*>(button))) next = button;
        }
        return next || asked() != "doctrine_chosen" ? next : robot.find("Economy");
    }

    // Presses the mission's button from time to time, and what is bright then.
    void follow(const Text& mission, double pause) {
        for (int look = 0; look < PATIENCE && !MissionLogic::is_done(mission); ++look) {
            NpcEventLogic::set_next_at(1e12);
            robot.find<TipBlock>()->act();
            robot.seconds(1);
            for (int presses = 0; presses < 4; ++presses) {
                Node* next = bright_button();
                if (!next) break;
                robot.press(*next);
                robot.seconds(1);
            }
            robot.key(Keys::Escape);                   // out of a window that is still open
            let_time_pass(pause, 10);
            robot.seconds(1);
        }
        EXPECT_TRUE(MissionLogic::is_done(mission)) << MissionLogic::active_step().title_key.c_str();
    }

    Stage stage;
    Robot robot{stage};
};

}


TEST_P(FirstSteps, AreDoneByWhoeverPressesWhatHeIsShown) {
    follow("first_night", MINUTE);
    follow("two_roofs", 6 * MINUTE);
}

INSTANTIATE_TEST_SUITE_P(, FirstSteps, testing::Values(Vec2{1280, 720}, Vec2{390, 844}, Vec2{844, 390}));
