// A day of a player who comes four times and looks after everything: by the buttons that he would press, without a display.
#include "base/clock.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/NeonButton.h"
#include "platform/input/Robot.h"
#include "platform/layout/Scroll.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/DebugArgs.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/missions/MissionAim.h"
#include "rules/research/ResearchLogic.h"
#include "rules/tutorial/TipLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "screens/events/ChoiceButton.h"
#include "screens/main/MainScreen.h"
#include "screens/research/SlotCard.h"
#include "tests/late_game/late_game.h"
#include "tests/late_game/playing.h"

#include <gtest/gtest.h>

namespace {

constexpr double HOUR = 3600, VISITS[] = {0, 5, 11, 15, 24};
constexpr int MOST_PRESSES = 60;
constexpr double ENOUGH = 250;                         // of an alloy, for the dearest building

class DailyRound : public testing::TestWithParam<size_t> {
protected:
    DailyRound() {
        wall::pretend(1.9e9);
        Loc::set_locale("en");
        late_game::build();
        const List keys = ColonyLogic::keys();
        for (size_t i = GetParam(); i < keys.size(); ++i) ColonyLogic::colonies().erase(keys.at(int64_t(i)).text());
        TipLogic::set_tour_done(true);
        let_time_pass(7 * 24 * HOUR, HOUR);            // all that was under way is done
        DebugArgs::set(List::of("--no-start"));
        stage.resize({1920, 1080});
        main = &stage.root().add<MainScreen>(nullptr);
        robot.seconds(1);
    }
    ~DailyRound() override {
        DebugArgs::set({});
        wall::back_to_real();
    }

    // What is out of sight is scrolled to first, and a notice that lies above it is waited for.
    bool press(Node* node) {
        const Handle<Node> wanted(node);
        for (int tries = 0; wanted && tries < 90; ++tries) {
            if (auto* page = wanted->above<Scroll>()) page->reveal(*wanted);
            robot.seconds(0.3);
            const bool reached = wanted && robot.press(*wanted);
            presses += reached;
            robot.seconds(0.6);
            if (reached) return true;
        }
        return false;
    }
    // Whoever wants to talk is answered. That is company, not work.
    void meet() {
        const int before = presses;
        while (main->modal_open()) {
            Node* answer = nullptr;
            for (ChoiceButton* choice : stage.all<ChoiceButton>())
                if (!answer && choice->visible_in_tree() && choice->enabled()) answer = choice;
            if (!answer) answer = robot.find<NeonButton>("Onward");
            if (!answer) answer = robot.find<NeonButton>("Understood");
            if (!press(answer)) break;
            robot.seconds(1);
        }
        presses = before;
    }

    // Somebody may begin to talk just then.
    void press_until_gone(std::string_view name) {
        for (int tries = 0; tries < 9 && robot.find<NeonButton>(name); ++tries) {
            press(robot.find<NeonButton>(name));
            meet();
        }
    }

    void go(const char* screen) {
        meet();
        if (main->current_screen() != screen) press(robot.find("Nav")->find<NeonButton>(screen));
        robot.seconds(1);
        meet();
        ASSERT_EQ(main->current_screen(), screen);
    }
    NeonButton* open_button(std::string_view name, bool whole = false) {
        for (NeonButton* button : stage.all<NeonButton>())
            if (button->visible_in_tree() && button->enabled() && (whole ? button->name() == name : text::starts(button->name(), name))) return button;
        return nullptr;
    }

    void look_after_colonies() {
        go("colony");
        press_until_gone("all crews");
        for (Text key : ColonyLogic::keys()) EXPECT_FALSE(ColonyLogic::can_begin(key, ColonyLogic::advised_step(key))) << key.c_str();
    }
    void research() {
        while (!MissionAim::idle_research().empty()) {
            go("research");
            if (!robot.find<SlotCard>()) press(open_button("Back", true));
            for (SlotCard* place : stage.all<SlotCard>())
                if (place->visible_in_tree() && place->tech().empty()) {
                    press(place);
                    break;
                }
            ASSERT_TRUE(press(open_button("Start", true)));
        }
    }
    void craft() {
        go("ship");
        if (!open_button("Craft ")) press(robot.find<NeonButton>("Workshop"));
        for (Record material : MaterialsLogic::all()) {
            const Text id = material.text("id");
            const int64_t most = MaterialsLogic::affordable(id);
            if (MaterialsLogic::amount(id) < ENOUGH && most > 0) press(open_button(fmt("Craft %s %d", id, most)));
        }
    }
    void raise_the_deck() {
        go("ship");
        press_until_gone("deck crews");
        EXPECT_EQ(VessaLogic::next_upgrade(), "");
    }
    void send_ships() {
        const Record group = ExpeditionLogic::auto_group();
        go("fleet");
        press(open_button("Build "));
        if (group.empty()) return;
        press(robot.find("Tab expedition"));
        while (press(open_button("Send", true))) {}
        const Record left = ExpeditionLogic::auto_group();
        for (int64_t i = 0; !left.empty() && i < ExpeditionLogic::target_count(); ++i) EXPECT_NE(ExpeditionLogic::check_send(i, left), "");
    }

    Stage stage;
    Robot robot{stage};
    Handle<MainScreen> main;
    int presses = 0;
};

}


TEST_P(DailyRound, TakesFewPressesWhateverTheSizeOfTheEmpire) {
    for (size_t visit = 0; visit + 1 < std::size(VISITS); ++visit) {
        look_after_colonies();
        research();
        craft();
        raise_the_deck();
        send_ships();
        let_time_pass((VISITS[visit + 1] - VISITS[visit]) * HOUR, HOUR / 4);
        robot.seconds(1);
    }
    EXPECT_LE(presses, MOST_PRESSES);
}

INSTANTIATE_TEST_SUITE_P(, DailyRound, testing::Values(2, 5, 9, 18));
