// The command wheel: what stands on the ring, and how mouse and finger use it.
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "platform/input/Robot.h"
#include "platform/widgets/Label.h"
#include "screens/system/wheel/PlanetRadial.h"

#include <gtest/gtest.h>

namespace {

class Wheel : public testing::Test {
protected:
    Wheel() {
        stage.resize({1280, 800});
        wheel = &stage.root().add<PlanetRadial>(PlanetRadial::Host{
            .specs = [this] { return specs; },
            .anchor = [this] { return spot; },
            .info = [] { return PlanetRadial::Info{.name = "Hearth", .status = "at rest", .terms = "allies"}; },
            .follow = [this](Vec2 to) { spot.at = to; },
        });
        robot.frames(1);
    }

    void offer(std::initializer_list<const char*> ids) {
        specs.clear();
        for (const char* id : ids) {
            RadialSpec spec;
            spec.id = spec.title = id;
            spec.action = [this, id] { done = id; };
            specs.push_back(spec);
        }
        wheel->open("thing");
        robot.seconds(0.5);
    }
    Text ring() const {
        Text all;
        for (const Text& id : wheel->item_ids()) all = all.empty() ? id : all + " " + id;
        return all;
    }

    Stage stage;
    Robot robot{stage};
    PlanetRadial* wheel = nullptr;
    std::vector<RadialSpec> specs;
    MapSpot spot{{640, 300}, 12};
    Text done;
};

}


TEST_F(Wheel, KeepsEightOnTheRingAndGathersTheRest) {
    offer({"a", "b", "p_gift", "c", "suppress"});
    EXPECT_EQ(ring(), "a b c policy");
    EXPECT_EQ(wheel->item("policy")->sub, "allies");
    offer({"1", "2", "3", "4", "5", "6", "7", "8"});
    EXPECT_EQ(ring(), "1 2 3 4 5 6 7 8");
    offer({"1", "2", "3", "4", "5", "6", "7", "8", "surface_operation"});
    EXPECT_EQ(ring(), "surface_operation 1 2 3 4 5 6 g_more");

    EXPECT_TRUE(wheel->activate("g_more"));
    EXPECT_EQ(ring(), "7 8 back");
    EXPECT_TRUE(wheel->activate("back"));
    EXPECT_EQ(wheel->group(), "");
}

TEST_F(Wheel, AGroupInsideMoreOpensAndLeadsBackThere) {
    offer({"1", "2", "3", "4", "5", "6", "7", "8", "station"});
    specs.back().children = {specs.front()};
    wheel->refresh();
    ASSERT_TRUE(wheel->activate("station"));
    EXPECT_EQ(ring(), "1 back");
    wheel->activate("back");
    EXPECT_EQ(ring(), "8 station back");
    wheel->activate("back");
    EXPECT_EQ(wheel->group(), "");
}

TEST_F(Wheel, ShowsWhatALinkAsksForInWhicheverRingItLies) {
    offer({"1", "2", "3", "4", "5", "6", "7", "8", "9", "p_gift"});
    for (const char* id : {"9", "1", "p_gift", "7"}) {
        wheel->focus_on(id);
        wheel->refresh();
        EXPECT_EQ(wheel->focus_id(), id);
    }
}

TEST_F(Wheel, AClickRunsAndTheFirstTapExplains) {
    offer({"fly", "scan"});
    robot.press(*robot.find<WheelButton>("scan"));
    EXPECT_EQ(done, "scan");

    Vec2 fly = robot.find<WheelButton>("fly")->window_rect().center();
    for (const char* expected : {"scan", "fly"}) {
        robot.touch(1, fly);
        robot.lift(1);
        robot.frames(2);
        EXPECT_EQ(done, expected);
    }
}

TEST_F(Wheel, OnATabletItTellsWhatFingersDo) {
    auto says = [this](const char* hint) {
        offer({"fly"});
        const auto labels = stage.all<Label>();
        return std::any_of(labels.begin(), labels.end(), [&](Label* label) { return label->text() == tr(hint); });
    };
    robot.touch(1, {20, 20});
    robot.lift(1);
    EXPECT_TRUE(says("ui.radial.hint_touch"));
    robot.press(Vec2{20, 20});
    EXPECT_TRUE(says("ui.radial.hint_mouse"));
}

TEST_F(Wheel, ItsButtonsStayUnderTheMouseWhateverTheyExplain) {
    spot.at.y = 640;                                   // the plate has little room below
    offer({"fly", "scan", "attack"});
    for (int i = 0; i < 12; ++i) specs[1].sub = joined({specs[1].sub, "what it takes and what it brings"});
    wheel->open("thing");
    robot.seconds(0.5);
    for (const char* id : {"fly", "scan", "attack"}) {
        const Vec2 at = robot.find<WheelButton>(id)->window_rect().center();
        robot.move(at);
        robot.seconds(0.3);
        EXPECT_EQ(wheel->focus_id(), id);
        EXPECT_EQ(robot.find<WheelButton>(id)->window_rect().center(), at) << id;
    }
}

// A scan ends while the wheel is open: there is more to do, and more to say.
TEST_F(Wheel, ItsWorldStaysInTheMiddleWhenTheRingMakesRoom) {
    spot.at.y = 640;
    offer({"look"});
    specs.push_back({"land", {}, "land", "a line\na line\na line\na line\na line\na line"});
    wheel->refresh();
    robot.seconds(0.5);
    EXPECT_LT(wheel->covered().at.distance(spot.at), 4);
}

TEST_F(Wheel, ADisabledEntrySaysWhyAndDoesNothing) {
    offer({"fly"});
    specs[0].disabled = true;
    wheel->refresh();
    EXPECT_FALSE(wheel->activate("fly"));
    EXPECT_EQ(wheel->focus_id(), "fly");
    EXPECT_EQ(done, "");
}

TEST_F(Wheel, AReasonLeadsToWhatIsMissing) {
    struct Way : Navigator {
        void show_screen(const Text& name, bool) override { shown = name; }
        Text shown;
    } way;
    offer({"ally"});
    specs[0].disabled = true;
    specs[0].sub = "Needs Shared Skin";
    specs[0].way = {"research", "tech", "bio_hosts"};
    wheel->refresh();
    wheel->focus_on("ally");
    robot.seconds(0.5);
    for (Label* label : stage.all<Label>())
        if (text::starts(label->text(), specs[0].sub)) robot.press(*label);
    EXPECT_EQ(way.shown, "research");
    EXPECT_EQ(done, "");
}

TEST_F(Wheel, ClosesWhenItsThingLeavesTheScreen) {
    int closed = 0;
    wheel->closed.connect([&] { ++closed; });
    offer({"fly"});
    spot.radius = -1;
    robot.frames(2);
    EXPECT_FALSE(wheel->is_open());
    EXPECT_EQ(closed, 1);
}

TEST_F(Wheel, DoesNotOpenAboutAThingWithoutActions) {
    offer({"fly"});
    offer({});
    EXPECT_FALSE(wheel->is_open());
}

TEST(WheelLayout, StaysInsideWhatIsSafe) {
    Rect safe = {0, 0, 800, 700};
    for (Vec2 anchor : {Vec2{400, 300}, {10, 10}, {790, 690}}) {
        WheelLayout layout = WheelLayout::of({8, anchor, 20, 56, 8, safe, {340, 120}});
        for (Vec2 place : layout.places) EXPECT_TRUE(safe.has(Rect(place - Vec2{28, 28}, {56, 56})));
        EXPECT_TRUE(safe.has(layout.plate));
        for (size_t i = 1; i < layout.places.size(); ++i) EXPECT_GT(layout.places[i].distance(layout.places[i - 1]), 60);
    }
}

// Also where the ring has to become a little smaller for it.
TEST(WheelLayout, StandsBesideItsPlateWhereThereIsNoRoomBelow) {
    struct Room {
        Rect safe;
        float side, gap;
        Vec2 plate;
    };
    for (const auto& [safe, side, gap, plate] : {Room{{0, 0, 640, 250}, 56, 8, {300, 130}}, Room{{0, 0, 678, 439}, 79, 11, {328, 343}}})
        for (float x : {60.0f, 320.0f, 600.0f}) {
            const WheelLayout layout = WheelLayout::of({7, {x, 120}, 5, side, gap, safe, plate, 50});
            EXPECT_TRUE(safe.has(layout.plate));
            for (Vec2 place : layout.places) EXPECT_FALSE(layout.plate.overlaps(Rect(place - Vec2{side, side} / 2, {side, side}))) << x;
        }
}

// Upright the ring gives way until it just fits; on its side it keeps the room for its caption.
TEST(WheelLayout, NeverStandsUnderItsPlate) {
    for (float wide : {360.0f, 848.0f})
        for (float height = 100; height < 200; height += 7) {
            const WheelLayout layout = WheelLayout::of({3, {180, 300}, 10, 78.8f, 11, {8, 8, wide, 439}, {328, height}, 50});
            const float half = layout.radius + 39;
            EXPECT_FALSE(layout.plate.overlaps(Rect(layout.center - Vec2{half, half}, {2 * half, 2 * half}))) << wide << " " << height;
            EXPECT_TRUE(wide < 800 || layout.radius > 39.4f + 11 + 49) << height;
        }
}
