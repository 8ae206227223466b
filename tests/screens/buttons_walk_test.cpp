// Presses every button that can be seen on every screen of a far developed game, once, as a curious player would, and
// reads what that opens: no text is cut, and nothing is out of reach. `./check --long` takes all sizes and languages.
#include "base/text.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/widgets/Button.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

namespace {

constexpr walk::View VIEWS[] = {{"de", {844, 390}}, {"tr", {390, 844}}, {"ja", {1280, 720}},
                                {"de", {390, 844}}, {"tr", {844, 390}}, {"ja", {390, 844}},
                                {"de", {667, 375}}, {"ru", {844, 340}}, {"ru", {360, 640}},
                                {"de", {960, 540}}, {"ru", {768, 1024}}};
constexpr int READ = 6;                                // of these; in the others it is only reached
const List PREVIEWS = List::of("chat", "united", "npc", "hub npc");   // letters and memories begin there, and go on when opened

class CuriousPlayer : walk::Walker {
public:
    CuriousPlayer(const walk::View& view, bool reads) : Walker(view), reads_(reads) {}

    Text findings() {
        each_room([this](const Text& room, auto come_back) {
            press_all(room, come_back, [&](const Text& where, const Text& button) {
                robot_.seconds(0.4);
                const bool preview = PREVIEWS.has(room) || PREVIEWS.has(button);
                if (reads_ && !preview && !PREVIEWS.has(main_->current_screen())) read(where);
                reach(where);
                if (std::min(stage_.pixels().x, stage_.pixels().y) < 400) turn(where + ", turned");
            });
        });
        return found_;
    }

private:
    void read(const Text& where) {
        for (const Text& finding : unreadable_texts(stage_))
            if (!text::starts(finding, "over")) found_ = found_ + where + ": " + finding + "\n";
    }

    void reach(const Text& where) {
        for (const Text& finding : out_of_reach(stage_)) found_ = found_ + name_ + ", " + where + ": " + finding + "\n";
    }

    void turn(const Text& where) {
        const Vec2 window = stage_.pixels();
        stage_.resize(window.x < window.y ? Vec2{844, 340} : Vec2{390, 844});
        robot_.seconds(0.3);
        reach(where);
        stage_.resize(window);
        robot_.frames(2);
    }

    bool reads_;
};

class ButtonsWalk : public testing::TestWithParam<int> {};

}


TEST_P(ButtonsWalk, WhatTheyOpenCanBeRead) {
    if (GetParam() >= samples(2, std::size(VIEWS))) GTEST_SKIP();
    walk::LateGame game;
    const Text found = CuriousPlayer(VIEWS[GetParam()], GetParam() < READ).findings();
    EXPECT_TRUE(found.empty()) << found.c_str();
}

INSTANTIATE_TEST_SUITE_P(Views, ButtonsWalk, testing::Range(0, int(std::size(VIEWS))));
