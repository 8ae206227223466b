// The galaxy screen as a player uses it, without a display.
#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonProgress.h"
#include "rules/core/Loc.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/research/WormholeLogic.h"
#include "rules/system/SystemLogic.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/galaxy/GalaxyScreen.h"
#include "screens/galaxy/Names.h"
#include "tests/pages/text_walk.h"
#include "tests/watching.h"

namespace {

class GalaxyView : public Watching {
protected:
    GalaxyView() {
        FuelLogic::set_override(0);
        GalaxyLogic::debug_nav = 2;
        Sim::add_resource("plasma", 10000);
        screen = &stage.root().add<GalaxyScreen>();
        screen->cover();
        map = screen->find<GalaxyMap>();
        robot.frames(2);
        for (goal = 1; !GalaxyLogic::can_travel(goal).empty();) ++goal;
    }
    ~GalaxyView() override {
        FuelLogic::set_override(-1);
        GalaxyLogic::debug_nav = 0;
    }

    void tap_sun(int64_t index) {
        wall::advance(1);                              // no double tap
        robot.press(map->place_of(index) + map->window_rect().position());
    }
    void pass(double seconds) {
        wall::advance(seconds);
        Clock::advance_to_now();
        robot.frames(2);
    }
    MapView view() const { return map->chart().view; }

    GalaxyScreen* screen = nullptr;
    GalaxyMap* map = nullptr;
    int64_t goal = 1;
};

}


TEST_F(GalaxyView, ChooseFlyArrive) {
    tap_sun(goal);
    ASSERT_EQ(screen->selected(), goal);
    tap_sun(goal);                                     // the wheel gives way to the card
    ASSERT_TRUE(robot.press("Travel"));
    robot.seconds(0.5);
    EXPECT_TRUE(GalaxyLogic::is_traveling());
    EXPECT_FALSE(robot.find<NeonButton>("Travel")) << "nobody can leave twice";

    double seconds = Clock::task_remaining(GalaxyLogic::active_travel().task);
    pass(seconds / 2);
    ASSERT_TRUE(map->ship().there);
    EXPECT_NEAR(map->ship().progress, 0.5, 0.01);
    EXPECT_NEAR(robot.find<NeonProgress>()->value(), 0.5, 0.01);

    pass(seconds / 2 + 1);
    EXPECT_EQ(GalaxyLogic::current_index(), goal);
    EXPECT_FALSE(map->ship().there);
    EXPECT_EQ(map->chart().current, goal);
    EXPECT_FALSE(robot.find<NeonProgress>());
}

TEST_F(GalaxyView, ATripThatEndsAMooringIsAskedAbout) {
    SystemLogic::debug_mark_scanned(0);
    ASSERT_FALSE(VessaOrbit::start_move({0, 0}).empty());
    while (!VessaOrbit::is_deploying()) pass(1);
    tap_sun(goal);
    tap_sun(goal);
    ASSERT_TRUE(robot.press("Travel"));
    robot.seconds(0.5);
    EXPECT_FALSE(GalaxyLogic::is_traveling());
    ASSERT_TRUE(robot.find<NeonDialog>());
    robot.find<NeonDialog>()->close("ok");
    robot.seconds(0.5);
    EXPECT_TRUE(GalaxyLogic::is_traveling());
}

TEST_F(GalaxyView, AWormholeThatEndsAMooringIsAskedAboutToo) {
    Sim::state().record("research").list("done").append("cos_hinges");
    Sim::add_resource("exotic", 100);
    SystemLogic::debug_mark_scanned(0);
    WormholeLogic::discover(0, "event");
    ASSERT_FALSE(VessaOrbit::start_move({0, 0}).empty());
    while (!VessaOrbit::is_deploying()) pass(1);
    screen->focus_system(WormholeLogic::holes().at(0).record().whole("b"));
    robot.seconds(0.5);
    ASSERT_TRUE(robot.press(fmt(tr("ui.cos.wh_go"), int64_t(WormholeLogic::jump_cost(0)))));
    robot.seconds(0.5);
    EXPECT_FALSE(GalaxyLogic::is_traveling());
    ASSERT_TRUE(robot.find<NeonDialog>());
    robot.find<NeonDialog>()->close("ok");
    EXPECT_TRUE(GalaxyLogic::is_traveling());
}

TEST_F(GalaxyView, ARefusedTripSaysWhy) {
    Sim::spend({{"plasma", Sim::get_resource("plasma")}});
    tap_sun(goal);
    tap_sun(goal);
    auto* travel = robot.find<NeonButton>("Travel");
    ASSERT_TRUE(travel);
    EXPECT_FALSE(travel->enabled());
    EXPECT_EQ(SystemFacts::of(goal).refusal, "plasma");
    EXPECT_EQ(SystemFacts::of(goal).reason().way.screen, "colony") << "there it can be made";

    Sim::add_resource("plasma", 10000);
    robot.frames(2);
    EXPECT_TRUE(travel->enabled()) << "the card follows the wallet";
}

TEST_F(GalaxyView, TheWheelAsksBeforeItFlies) {
    tap_sun(goal);
    robot.seconds(0.5);
    EXPECT_FALSE(screen->find<SystemCard>()->visible());
    auto* travel = robot.find<WheelButton>("travel");
    ASSERT_TRUE(travel);
    robot.press(*travel);
    robot.seconds(0.5);
    ASSERT_TRUE(robot.find<NeonDialog>());
    EXPECT_FALSE(GalaxyLogic::is_traveling());

    robot.find<NeonDialog>()->close("ok");
    robot.seconds(0.5);
    EXPECT_TRUE(GalaxyLogic::is_traveling());
    EXPECT_TRUE(screen->find<SystemCard>()->visible());
}

TEST_F(GalaxyView, TheWheelHasRoomOnASmallPhone) {
    stage.resize({640, 320});
    screen->anchors({0, 0, 1, 1}, 120, 200, 0, 0);     // what the bars leave
    Sim::state().record("research").list("done").append("cos_lens");
    robot.seconds(0.5);
    tap_sun(goal);
    robot.seconds(0.5);
    EXPECT_TRUE(robot.find<WheelButton>("lens"));
    EXPECT_FALSE(overlaps<WheelButton>());
}

TEST_F(GalaxyView, TheCardLeavesTheToolbarFreeOnASmallPhone) {
    Loc::set_locale("de");
    stage.resize({640, 280});
    screen->anchors({0, 0, 1, 1}, 120, 200, 0, 0);     // what the bars leave
    FuelLogic::set_override(-1);                       // the fare is told at length
    screen->focus_system(goal);
    robot.seconds(0.5);
    EXPECT_LE(screen->find("Center")->window_rect().right(), screen->find("Card")->window_rect().x);
    Loc::set_locale("en");
}

TEST_F(GalaxyView, EveryRefusalHasItsReason) {
    for (const char* code : {"galaxy", "jump", "plasma", "cost", "busy", "same", "range"}) {
        EXPECT_TRUE(has_tr("ui.galaxy.err." + Text(code))) << code;
    }
    int64_t far = 1;
    while (GalaxyLogic::can_travel(far) != "nav") ++far;
    EXPECT_EQ(SystemFacts::of(far).reason().text, navigation_needed(GalaxyLogic::zone_open(Zone::Arm) ? 4 : 3).text);

    GalaxyGen::ensure_extras();
    GalaxyLogic::debug_nav = 5;
    const int64_t home_gate = GalaxyGen::gate_index(GalaxyGen::HOME_ID);
    Text gate = GalaxyGen::ensure().at(home_gate).name();
    SystemFacts other = SystemFacts::of(GalaxyGen::COUNT + 3);
    EXPECT_EQ(other.refusal, "galaxy");
    EXPECT_TRUE(text::has(other.reason().text, gate)) << "it says which gate to make for";
    screen->focus_system(GalaxyGen::COUNT + 3);
    robot.frames(2);
    ASSERT_TRUE(robot.press("ToStop"));
    EXPECT_EQ(screen->selected(), home_gate) << "and leads there";
}

TEST_F(GalaxyView, TheMouseWheelZoomsAboutThePointer) {
    Vec2 point = {500, 300}, before = view().to_map(point);
    float zoom = view().zoom;
    robot.wheel(point + map->window_rect().position(), -2);
    robot.seconds(1);
    EXPECT_NEAR(view().zoom, zoom * 1.44f, 0.01f * zoom);
    EXPECT_LT(view().to_map(point).distance(before), 1);
}

TEST_F(GalaxyView, AWindowOfAnotherSizeShowsTheSamePlace) {
    map->zoom_at(map->place_of(goal), 3);
    map->center_on(goal);
    robot.seconds(1);
    const auto off_centre = [this] { return map->place_of(goal).distance(view().focus()); };
    ASSERT_LT(off_centre(), 1);

    stage.resize({700, 1300});
    robot.frames(3);
    EXPECT_LT(off_centre(), 1) << "turned";
    screen->hide();
    stage.resize({1920, 1080});
    robot.frames(3);
    screen->show();
    robot.frames(3);
    EXPECT_LT(off_centre(), 1) << "and maximised behind another screen";
}

TEST_F(GalaxyView, ANameOpensItsOwnSun) {
    const int64_t here = GalaxyLogic::current_index();
    screen->focus_system(goal);
    robot.seconds(1);
    const Vec2 sun = map->place_of(here);
    Vec2 end = sun;
    for (Vec2 away = {-150, -40}; away.y < 40; away = away.x < 150 ? away + Vec2{3, 0} : Vec2{-150, away.y + 3})
        if (name_at(map->chart(), sun + away) == here && away.length() > end.distance(sun)) end = sun + away;
    ASSERT_GT(end.distance(sun), 40);

    wall::advance(1);
    robot.press(end + map->window_rect().position());
    EXPECT_EQ(screen->selected(), here) << "pressed at the far end of its name";
}

TEST_F(GalaxyView, NoNameIsCutByAnEdgeOfTheMap) {
    map->zoom_at(map->place_of(goal), 3);
    const Vec2 size = view().size;
    std::set<int64_t> cut;
    for (int step = 0; step < 6; ++step) {
        robot.drag(map->window_rect().position() + Vec2{300, 300}, map->window_rect().position() + Vec2{300, 290});
        robot.seconds(1);
        for (float x = 0; x < size.x; x += 6)
            for (float y : {-2.0f, size.y + 2}) cut.insert(name_at(map->chart(), {x, y}));
    }
    EXPECT_EQ(cut, std::set<int64_t>{-1});
}

TEST_F(GalaxyView, NoNameLiesOnTheReasonWhyASunIsClosed) {
    GalaxyLogic::debug_nav = 1;
    Loc::set_locale("de");
    for (Vec2 window : {Vec2{1280, 720}, {390, 844}}) {
        stage.resize(window);
        for (int64_t sun = 1; sun < GalaxyGen::COUNT; ++sun) {
            screen->focus_system(sun);
            robot.seconds(0.5);
            for (const Text& finding : unreadable_texts(stage)) ADD_FAILURE() << sun << " " << finding.c_str();
        }
    }
    Loc::set_locale("en");
}

TEST_F(GalaxyView, ADragPansAndATapOnNothingClearsTheChoice) {
    Vec2 offset = view().offset, corner = map->window_rect().position();
    robot.drag(corner + Vec2{300, 300}, corner + Vec2{340, 320});
    EXPECT_NE(view().offset, offset);
    EXPECT_EQ(screen->selected(), 0);

    robot.press(corner + Vec2{4, 4});
    EXPECT_EQ(screen->selected(), -1);
    EXPECT_FALSE(screen->find<SystemCard>()->visible());

    const Destination here = screen->here();
    auto& turned = stage.root().add<GalaxyScreen>();   // made anew
    EXPECT_TRUE(turned.open_card(here.card, here.id));
    EXPECT_EQ(turned.selected(), -1);
}

TEST_F(GalaxyView, AFingerPansAndTaps) {
    Vec2 offset = view().offset, corner = map->window_rect().position();
    robot.swipe(corner + Vec2{300, 300}, corner + Vec2{360, 300});
    EXPECT_GT(view().offset.x, offset.x + 30);

    robot.seconds(2);
    robot.touch(1, map->place_of(goal) + corner);
    robot.lift(1);
    robot.frames(2);
    EXPECT_EQ(screen->selected(), goal);
}

TEST_F(GalaxyView, TwoFingersPinchAndNeverTap) {
    Vec2 corner = map->window_rect().position();
    float zoom = view().zoom;
    robot.touch(1, corner + Vec2{300, 300});
    robot.touch(2, corner + Vec2{400, 300});
    robot.touch(2, corner + Vec2{500, 300});
    EXPECT_NEAR(view().zoom, 2 * zoom, 0.05f * zoom);
    robot.lift(2);
    robot.lift(1);
    robot.frames(1);
    EXPECT_EQ(screen->selected(), 0);
}

TEST_F(GalaxyView, AColonyFoundedMeanwhileIsMarked) {
    SystemLogic::debug_mark_scanned(0);
    VessaOrbit::place({0, 0});
    screen->hide();
    ASSERT_FALSE(ColonyLogic::found({0, 0}, true).empty());
    screen->show();
    robot.frames(2);
    EXPECT_EQ(map->chart().suns[0].colonies, 1);
}

TEST_F(GalaxyView, ANewGameBringsItsOwnGalaxy) {
    Vec2 before = map->chart().suns[5].at;
    Sim::new_game(8);
    robot.frames(2);
    EXPECT_NE(map->chart().suns[5].at, before);
    EXPECT_EQ(screen->selected(), GalaxyLogic::current_index());
}

TEST_F(GalaxyView, AnotherGalaxyMayBeLookedAt) {
    int64_t far = GalaxyGen::COUNT + 3;
    GalaxyGen::ensure_extras();
    screen->focus_system(far);
    robot.frames(1);
    EXPECT_EQ(screen->galaxy_on_view(), GalaxyGen::galaxy_of_index(far));
    EXPECT_EQ(screen->selected(), far);
    EXPECT_EQ(SystemFacts::of(far).distance, "");
    EXPECT_TRUE(map->chart().suns[size_t(far)].closed);

    ASSERT_TRUE(robot.press("Center"));
    robot.seconds(1);
    EXPECT_LT(map->place_of(GalaxyLogic::current_index()).distance(view().focus()), 1);
    EXPECT_EQ(screen->galaxy_on_view(), GalaxyGen::HOME_ID);
    EXPECT_EQ(screen->selected(), -1);
}

TEST_F(GalaxyView, ALeapHomeFromAnotherGalaxyIsFollowed) {
    auto leap_to = [this](int64_t system) {
        GalaxyLogic::finish_travel({{"kind", "travel"}, {"payload", Record{{"to", system}}}});
        robot.frames(2);
    };
    GalaxyGen::ensure_extras();
    leap_to(GalaxyGen::COUNT);
    EXPECT_NE(screen->galaxy_on_view(), GalaxyGen::HOME_ID);
    leap_to(0);
    EXPECT_EQ(screen->galaxy_on_view(), GalaxyGen::HOME_ID);
}

TEST_F(GalaxyView, TheListOfGalaxiesClosesByKey) {
    ASSERT_TRUE(robot.press("Universe"));
    ASSERT_TRUE(robot.find<UniverseList>());
    robot.key(Keys::Escape);
    EXPECT_FALSE(robot.find<UniverseList>());
}

TEST_F(GalaxyView, AnOpenListOfGalaxiesFollowsResearch) {
    GalaxyLogic::debug_nav = 5;
    ASSERT_TRUE(robot.press("Universe"));
    auto tells = [&](const char* price) {
        robot.frames(2);
        const auto labels = stage.all<Label>();
        return std::any_of(labels.begin(), labels.end(), [&](Label* label) { return text::has(label->text(), price); });
    };
    EXPECT_TRUE(tells("450"));
    ResearchLogic::complete("spc_plasma");
    EXPECT_TRUE(tells("383"));
}

TEST_F(GalaxyView, KeysAloneLeadToAnotherStar) {
    const int64_t home = screen->selected();
    for (int key : {Keys::Right, Keys::Down, Keys::Left, Keys::Up}) {
        robot.key(key);
        robot.seconds(0.5);
    }
    EXPECT_GE(screen->selected(), 0);
    robot.key(Keys::Right);
    robot.seconds(0.5);
    ASSERT_NE(screen->selected(), home);
    robot.key(Keys::Enter);
    robot.seconds(0.5);
    EXPECT_TRUE(screen->find<GalaxyWheel>()->is_open());
    const float zoom = view().zoom;
    robot.key('+');
    EXPECT_GT(view().zoom, zoom);
}
