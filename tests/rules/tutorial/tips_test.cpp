#include "base/preferences.h"
#include "base/translate.h"
#include "rules/core/Sim.h"
#include "rules/core/ToastHub.h"
#include "rules/tutorial/TipLogic.h"

#include <gtest/gtest.h>

namespace {

struct Tips : testing::Test {
    void SetUp() override {
        Sim::new_game(7);
        ToastHub::clock_override = 1000;
        ToastHub::reset_tip_clock();
        TipLogic::set_tour_done(true);
        TipLogic::reveal_hold = false;
        TipLogic::reset();
    }
    void TearDown() override {
        ToastHub::clock_override = -1;
    }

    static int shown(const Text& screen) {
        int tips = 0;
        for (auto& page : TipLogic::screen_pages(screen)) tips += page.kind == TipLogic::Page::Tip;
        return tips;
    }
};

}

TEST_F(Tips, ComeOneAtATime) {
    Record first = {{"id", "a"}, {"trigger", Record{{"type", "screen_first"}, {"screen", "colony"}}}, {"priority", 1}};
    Record second = {{"id", "b"}, {"trigger", Record{{"type", "state"}, {"check", "playtime"}, {"min", 0}}}, {"priority", 9}};
    TipLogic::catalogue().replace({{"tips", List::of(first, second)}});
    EXPECT_EQ(TipLogic::pending("system").size(), 1u);
    EXPECT_EQ(TipLogic::pending("colony").at(0).id, "b") << "the more important one first";

    EXPECT_EQ(shown("colony"), 1);
    ToastHub::clock_override += 100;
    EXPECT_EQ(shown("colony"), 1) << "the next one takes its time";
    TipLogic::reveal_hold = true;
    EXPECT_EQ(shown("colony"), 1) << "what was shown stays";
    TipLogic::mark_seen("b");
    EXPECT_EQ(shown("colony"), 0);
}

TEST_F(Tips, TheTourIsForNewcomers) {
    TipLogic::set_tour_done(false);
    EXPECT_TRUE(TipLogic::tour_due());
    Sim::state().ensure_record("colonies").set("0:1", Record());
    EXPECT_FALSE(TipLogic::tour_due());
    EXPECT_TRUE(TipLogic::tour_done());
    TipLogic::tour_restart();
    EXPECT_TRUE(TipLogic::tour_due()) << "asked for";
    TipLogic::set_tour_done(true);
}

TEST_F(Tips, KnowWhereAMissionGoesOn) {
    auto place = [](const Record& condition) { return TipLogic::mission_screen({.condition = condition}); };
    const Record build = {{"type", "building"}};
    EXPECT_EQ(place({{"type", "all"}, {"conditions", List::of(Record{{"type", "ack"}}, build)}}), "colony");
    EXPECT_EQ(place({{"type", "flag"}, {"name", "vessa_orbit"}}), "system");
    EXPECT_EQ(place({{"type", "flag"}, {"name", "weekly_claimed_once"}}), "");
}

TEST_F(Tips, OfTheGameAreWhole) {
    translations::load();
    for (const TipLogic::Tip& tip : TipLogic::all_tips()) {
        EXPECT_TRUE(TipLogic::is_known_trigger(tip.trigger)) << tip.id.c_str();
        EXPECT_TRUE(has_tr(tip.title_key) && has_tr(tip.text_key) && (tip.real_key.empty() || has_tr(tip.real_key))) << tip.id.c_str();
    }
}
