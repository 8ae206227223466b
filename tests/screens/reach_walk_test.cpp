// Whatever the size of the window, and however it was turned, players get to everything on every screen, also while the
// strip of guidance is unfolded. `./check --long` takes all sizes.
#include "base/text.h"
#include "platform/widgets/Button.h"
#include "rules/tutorial/TipLogic.h"
#include "screens/tutorial/TipBlock.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

#include <typeinfo>

namespace {

constexpr walk::View VIEWS[] = {{"de", {568, 250}}, {"ru", {360, 640}},  {"de", {1024, 600}}, {"de", {844, 340}},  {"ru", {768, 1024}},
                                {"de", {390, 844}}, {"de", {1280, 720}}, {"ru", {844, 390}},  {"de", {960, 1080}}, {"de", {1920, 1080}},
                                {"de", {960, 540}}};

class Guided : walk::Walker {
public:
    explicit Guided(const walk::View& view) : Walker(view) { greet_all(); }

    Text findings() {
        each_room([this](const Text& room, auto go_there) {
            go_there();
            look(room);
        });
        return found_;
    }

private:
    void look(const Text& where) {
        if (auto* strip = robot_.find<TipBlock>()) strip->set_collapsed(false);        // low windows fold it
        robot_.seconds(0.4);
        send_visitors_away();
        for (const Text& finding : out_of_reach(stage_)) note(where, finding);
        for (const Button* button : stage_.all<Button>()) {
            const bool whole = button->visible_in_tree() && button->rect_on_screen() == button->window_rect(false);
            const Node* top = whole ? stage_.node_at(button->window_rect().center()) : nullptr;
            if (top && !top->contains(*button) && !button->contains(*top))
                note(where, fmt("%s %s is covered by %s", button->name(), button->accessible_name(), typeid(*top).name()));
        }
    }

    void note(const Text& where, const Text& finding) {
        found_ = found_ + name_ + ", " + where + ": " + finding + "\n";
    }
};

class ReachWalk : public testing::TestWithParam<int> {};

}


TEST_P(ReachWalk, NothingIsOutOfReachWhileGuidanceIsOpen) {
    if (GetParam() >= samples(3, std::size(VIEWS))) GTEST_SKIP();
    walk::LateGame game;
    TipLogic::set_collapsed(false);
    const Text found = Guided(VIEWS[GetParam()]).findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}

INSTANTIATE_TEST_SUITE_P(Views, ReachWalk, testing::Range(0, int(std::size(VIEWS))));
