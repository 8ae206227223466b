// Whoever only watches sees a game that lives, also when another window has the keyboard: only ornaments rest.
#include "kit/audio/AudioHub.h"
#include "kit/widgets/LegendWindow.h"
#include "platform/input/Robot.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Loc.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/planetary_ops/Worlds.h"
#include "rules/system/SystemLogic.h"
#include "screens/cyber/CyberLegend.h"
#include "screens/planetary_ops/Expedition.h"
#include "screens/planetary_ops/OperationOverlay.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/map/SystemMap.h"
#include "tests/pages/text_walk.h"
#include "tests/screens/walk.h"

#include <gtest/gtest.h>
#include <regex>
#include <set>

namespace {

constexpr double FRAME = 1.0 / 30, BEHIND_FRAME = 0.2;

struct Untouched : testing::Test {
    Stage stage;
    Robot robot{stage};
    Compositor compositor{false}, *picture = &compositor;      // null: texts are read instead

    void SetUp() override {
        Loc::set_locale("en");
        wall::pretend(1.9e9);
        Sim::new_game(7);
        stage.resize({1280, 720});
        stage.service_step.connect(&stage, Clock::step);
        UiKit::debug_reduce_motion(0);
    }
    ~Untouched() override {
        DebugArgs::set({});
        UiKit::debug_reduce_motion(-1);
        wall::back_to_real();
    }

    int watch(double seconds, double frame = FRAME) {  // pictures seen
        int pictures = 0;
        for (double left = seconds; left > 0; left -= frame) {
            wall::advance(frame);
            pictures += stage.frame(frame, picture);
        }
        return pictures;
    }
    void another_window_comes_to_the_front() { stage.tell_all(Notice::WindowFocusOut); }
};

}


// A time that is another one a minute later has moved at once, too.
TEST_F(Untouched, CountdownsGoOnBySecond) {
    const walk::LateGame game;
    for (Text id : Sim::ALL_RESOURCES) Sim::add_resource(id, 1e9);     // else there is told when they are full or empty, by minutes
    stage.resize({1900, 1300});
    auto& main = stage.root().add<MainScreen>(nullptr);
    auto times = [&] {
        std::set<std::string> all;
        for (const Text& text : texts_in_sight(stage))
            if (std::regex_match(text.c_str(), std::regex("([0-9]+:)?[0-9]+:[0-9][0-9]"))) all.insert(text.c_str());
        return all;
    };
    Economy::encounters_due.disconnect(&main);         // nobody comes by
    picture = nullptr;
    watch(120, 1);
    for (const char* screen : {"hub", "colony", "research", "fleet", "system"}) {
        main.show_screen(screen);
        watch(2, 0.1);
        const auto now = times();
        EXPECT_GE(watch(2.5), 2) << screen;
        const auto soon = times();
        watch(60, 1);
        const auto later = times();
        for (const std::string& time : now) EXPECT_FALSE(soon.count(time) && !later.count(time)) << screen << " stands at " << time;
    }
    picture = &compositor;
    another_window_comes_to_the_front();
    EXPECT_GE(watch(10, BEHIND_FRAME), 9);
}

TEST_F(Untouched, ALandingGoesOnInRealTime) {
    SystemLogic::debug_mark_scanned(0);
    ASSERT_TRUE(OperationOverlay::open(stage.root(), {0, Worlds::available_planet(0)}));
    robot.seconds(1);
    ASSERT_TRUE(robot.press("Deploy expedition"));
    watch(120);
    ASSERT_TRUE(robot.find<Expedition>());
    const Field& field = robot.find<Expedition>()->field();
    const float before = field.elapsed;
    const int raids = field.raids_launched;
    EXPECT_GE(watch(120), 3500) << "each frame has a new picture";
    EXPECT_NEAR(field.elapsed - before, 120, 0.5);
    EXPECT_GT(field.raids_launched, raids);
}

TEST_F(Untouched, TheStoryOfTheMachinesTurnsWholePages) {
    AudioHub::start(stage.root());
    auto& story = CyberLegend::open(stage.root());
    watch(70);
    for (const double frame : {FRAME, BEHIND_FRAME}) {
        const int page = story.index();
        for (int frames = 0; frames < 1000 && story.index() == page; ++frames) watch(frame, frame);
        EXPECT_GT(story.index(), page);
        EXPECT_GE(watch(1, frame), frame == FRAME ? 28 : 4) << "while one picture becomes the next";
        another_window_comes_to_the_front();
    }
}

TEST_F(Untouched, WhatAScanFindsIsKnownAtOnce) {
    SystemLogic::debug_mark_scanned(0);
    const Record system = SystemGen::ensure(0);
    for (Record body : system.list("bodies")) body.set("scanned", false);
    auto& map = stage.root().add<SystemMap>().cover();
    map.set_system(0, SystemGen::display_star(system, 0), system.list("bodies"));
    watch(120);
    SystemLogic::debug_mark_scanned(0);
    watch(1);
    for (const MapBody& body : map.scene().bodies) EXPECT_TRUE(body.known);
}
