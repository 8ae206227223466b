// What eyes and thumbs need on a phone, upright, on its side and after turning it: letters of eleven pixels, forty to
// press, and most of the height for the screen itself.
#include "base/random.h"
#include "base/text.h"
#include "rules/tutorial/TipLogic.h"
#include "tests/pages/pages.h"
#include "tests/pages/text_walk.h"
#include "tests/samples.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

constexpr Vec2 UPRIGHT = {390, 844}, FLAT = {844, 390};

// Widgets shown for their own sake, pictures that are looked at, not read, coats that stand smaller behind the chosen one,
// and landings, whose orders have sizes of their own.
constexpr std::string_view STUDIES[] = {"kit",    "hub_kit", "platform", "view3d",   "sectors",     "map_",
                                        "throne", "battle",  "sortie",   "wardrobe", "vessa_coats", "landing"};
// What gets smaller before a long word would break or be cut.
constexpr std::string_view LONG_WORDS[] = {"Counterweights", "4/5", "Megastructures", "to the next one", "THE LATE SHIP"};

Text findings_on(Stage& stage, const Text& where) {
    Text found;
    for (const Text& finding : too_small_for_phones(stage)) {
        const auto ends = [&](std::string_view word) { return text::ends(finding, word); };
        if (std::none_of(std::begin(LONG_WORDS), std::end(LONG_WORDS), ends)) found = found + where + ": " + finding + "\n";
    }
    return found;
}

class Thumb : walk::Walker {
public:
    explicit Thumb(Vec2 window) : Walker({"en", window}) {}

    // All screens and rooms, after the phone was turned to that size.
    Text findings(Vec2 window) {
        each_room([this](const Text&, auto go_there) {
            go_there();
            robot_.frames(4);
        });
        stage_.resize(window);
        robot_.seconds(1);
        each_room([this](const Text& where, auto go_there) {
            go_there();
            robot_.seconds(0.5);
            send_visitors_away();
            found_ = found_ + findings_on(stage_, where);
            const float share = main_->find("ScreenHost")->height() / stage_.size().y;
            if (share < 0.6f) found_ = found_ + where + fmt(": only %d%% of the height\n", int(100 * share));
        });
        return found_;
    }
};

}


TEST(PhoneSizes, HoldInTheWholeGameAfterTurning) {
    walk::LateGame game;
    TipLogic::set_collapsed(true);
    const std::pair<Vec2, Vec2> turns[] = {{UPRIGHT, FLAT}, {FLAT, UPRIGHT}, {{1280, 720}, UPRIGHT}, {{673, 841}, {841, 673}}};
    for (auto [from, to] : turns) {
        const Text found = Thumb(from).findings(to);
        EXPECT_TRUE(found.empty()) << "turned to " << to.x << "×" << to.y << "\n" << found.c_str();
    }
    TipLogic::set_collapsed(false);
}

class PhonePages : public testing::TestWithParam<Vec2> {};

// One half of the pages upright, the other on its side. `./check --long` takes all both ways.
TEST_P(PhonePages, CanBeReadAndPressed) {
    const size_t step = size_t(samples(2, 1)), first = GetParam() == FLAT ? step - 1 : 0;
    Text found;
    for (size_t i = first; i < Page::all().size(); i += step) {
        const Page* page = Page::all()[i];
        const auto begins = [page](std::string_view head) { return text::starts(page->name, head); };
        if (std::any_of(std::begin(STUDIES), std::end(STUDIES), begins)) continue;
        wall::pretend(1.9e9);
        decoration() = Random(7);
        Stage stage;
        stage.resize(GetParam());
        page->fill(stage.root());
        for (double time = 0; time < page->seconds; time += 1.0 / 60) {
            wall::advance(1.0 / 60);
            stage.frame(1.0 / 60);
        }
        found = found + findings_on(stage, page->name);
    }
    EXPECT_TRUE(found.empty()) << found.c_str();
    wall::back_to_real();
}

INSTANTIATE_TEST_SUITE_P(HeldEitherWay, PhonePages, testing::Values(UPRIGHT, FLAT));
