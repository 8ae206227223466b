#include "base/text.h"
#include "platform/canvas/Recording.h"
#include "platform/input/Robot.h"
#include "rules/core/Sim.h"
#include "screens/system/map/MapCamera.h"
#include "screens/system/map/MapLabels.h"
#include "screens/system/map/MapNames.h"
#include "screens/system/map/MapScene.h"
#include "screens/system/map/OrbitLayout.h"
#include "screens/system/marks/CometView.h"
#include "screens/system/marks/HalfRingView.h"

#include <gtest/gtest.h>

namespace {

Record planet(double au, const Record& more = {}) {
    Record body = {{"name", "P"}, {"id", "b_desert"}, {"kind", "planet"}, {"orbit_au", au}, {"radius_rel", 1.0}, {"scanned", true}};
    for (auto [name, value] : more) body.set(name, value);
    return body;
}

Record moon(int64_t host, double size) {
    return planet(1, {{"id", "m_exomoon"}, {"kind", "moon"}, {"parent", host}, {"radius_rel", size}});
}

OrbitLayout layout(const List& bodies) { return OrbitLayout::of(map_bodies(bodies), {{"kind", "star"}}); }

// A map of 800 × 600 alone on its stage.
struct Shown {
    Stage stage;
    Robot robot{stage};
    SystemMap* map;
    Text told;                                         // the bodies announced by taps

    explicit Shown(const List& bodies) {
        stage.resize({800, 600}, {800, 600});
        map = &stage.root().add<SystemMap>().cover();
        robot.frames();
        map->set_system(0, {{"id", "star_g"}, {"kind", "star"}}, bodies);
        map->body_selected.connect([this](int64_t body) { told = fmt("%s %d", told, body); });
        robot.frames();
    }
};

}


TEST(OrbitLayout, KeepsWorldsApart) {
    EXPECT_EQ(layout({}).world_radius, 560);
    EXPECT_NEAR(layout({}).at(0.3), 64 + 60 * std::log(10), 0.01);

    const OrbitLayout alone = layout(List::of(planet(1)));
    EXPECT_NEAR(alone.world_radius, alone.radius[0] + 1.2f * alone.extent[0] + 40, 0.01);

    const Record shared = {{"co_orbit", true}};
    const OrbitLayout four = layout(List::of(planet(5), planet(1), planet(2, shared), planet(2, shared), moon(0, 0.2)));
    EXPECT_EQ(four.order, (std::vector<int64_t>{1, 2, 3, 0}));
    EXPECT_EQ(four.radius[2], four.radius[3]);
    EXPECT_EQ(four.radius[4], four.radius[0]);
    EXPECT_GE(four.radius[0] - four.radius[3], 644);
    EXPECT_NEAR(four.at(2), four.radius[2], 0.5);
    EXPECT_GT(four.at(9), four.radius[0]);
}

TEST(OrbitLayout, SpreadsThemWithinTheSystem) {
    const Record shared = {{"co_orbit", true}};
    const List records = List::of(planet(0.1), planet(2, shared), planet(2, shared), planet(30, {{"radius_rel", 11.0}}), moon(3, 0.2));
    const std::vector<MapBody> bodies = map_bodies(records);
    OrbitLayout spread = OrbitLayout::of(bodies, {{"kind", "star"}});
    const float whole = spread.world_radius;
    spread.spread(bodies, 0.25f);
    EXPECT_EQ(spread.world_radius, whole);
    EXPECT_FLOAT_EQ(spread.radius[0], 0.25f * whole);
    EXPECT_EQ(spread.radius[1], spread.radius[2]);
    EXPECT_EQ(spread.radius[3], spread.radius[4]);
    EXPECT_GT(spread.radius[1] - spread.radius[0], 0.1f * whole);
    EXPECT_LT(spread.radius[3], whole);
    EXPECT_NEAR(spread.at(2), spread.radius[1], 0.5);
}

TEST(MapCamera, SeesOrbitsFromTheSideWhereTheViewIsLonger) {
    for (Vec2 view : {Vec2{1600, 800}, Vec2{400, 800}, Vec2{600, 600}}) {
        MapCamera camera;
        camera.look_at(240);
        camera.resize(view);
        const Vec2 far = camera.world_to_screen({0, 200}) - camera.star(), right = camera.world_to_screen({200, 0}) - camera.star();
        EXPECT_EQ(far.length() > right.length() + 1, view.y > view.x) << view.x;
        EXPECT_NEAR(camera.to_world(camera.world_to_screen({70, -30})).distance({70, -30}), 0, 0.01);
        camera.lean(false);
        EXPECT_FLOAT_EQ(camera.stretch(), 1);
    }
}

TEST(MapCamera, ZoomsAboutThePointAndStopsAtItsLimits) {
    MapCamera camera;
    camera.look_at(240);
    camera.resize({100, 60});
    EXPECT_FLOAT_EQ(camera.fit_zoom(), 0.1f);
    EXPECT_FLOAT_EQ(camera.least_zoom(), 0.032f);

    const Vec2 finger = {20, 10}, world = camera.to_world(finger);
    for (float factor : {1.7f, 1000.0f}) {
        camera.zoom_at(finger, factor);
        EXPECT_NEAR(camera.to_world(finger).distance(world), 0, 0.01);
    }
    EXPECT_FLOAT_EQ(camera.zoom(), camera.most_zoom());

    camera.pan({1e6f, 0});
    EXPECT_NEAR(camera.to_world(camera.center()).x, -(2.6f * 240 + 120), 0.5);

    camera.glide_to({50, 0}, 0.2f);
    for (int i = 0; i < 300; ++i) camera.step(1.0 / 60, {});
    EXPECT_FALSE(camera.gliding());
    EXPECT_NEAR(camera.to_world(camera.center()).x, 50, 6);
}

TEST(MapCamera, GoesOnShowingEverythingInLessRoom) {
    MapCamera camera;
    camera.look_at(240);
    camera.resize({1280, 560});
    camera.set_view_area({0, 80, 1280, 480});
    camera.show_all();
    const float before = camera.zoom();
    camera.resize({1280, 400});
    camera.set_view_area({0, 80, 1280, 320});
    EXPECT_LT(camera.zoom(), before);
    EXPECT_FLOAT_EQ(camera.zoom(), camera.fit_zoom());

    for (float share : {1.0f, 0.98f}) {                // also a little more than everything, and while it glides there
        camera.zoom_at({640, 240}, 4);
        camera.set_view_area({0, 80, 1280, 320});
        camera.glide_to({}, share * camera.fit_zoom());
        camera.step(0.1, {});
        camera.set_view_area({0, 180, 1280, 220});
        for (int i = 0; i < 300; ++i) camera.step(1.0 / 60, {});
        EXPECT_NEAR(camera.zoom(), share * camera.fit_zoom(), 0.01f * camera.fit_zoom()) << share;
    }
}

TEST(MapLabels, TheSelectedOneStaysWhereOthersGiveWay) {
    auto label = [](const char* text, MapLabel::Rank rank) { return MapLabel{{100, 100}, text, {}, 40, rank}; };
    std::vector<MapLabel> crowd(7, label("world", MapLabel::World));
    crowd.push_back(label("selected", MapLabel::Selected));
    const std::vector<MapLabel> placed = spread_labels(crowd, {400, 300}, 12);
    ASSERT_EQ(placed.size(), 4u);
    EXPECT_EQ(placed[0].text, "selected");
    EXPECT_EQ(placed[0].at, (Vec2{100, 100}));
}

TEST(MapHits, TheFirstOfTheNearestWins) {
    MapHits<int64_t> hits;
    hits.record(7, {10, 0});
    hits.record(8, {0, 10});
    EXPECT_EQ(hits.nearest({0, 0}, 11), 7);
    EXPECT_FALSE(hits.nearest({0, 0}, 10));
}

TEST(SystemMap, TellsTapsFromDrags) {
    Shown shown(List::of(planet(1), planet(4)));
    const Vec2 world = shown.map->body_screen(0).at;
    shown.robot.press(world + Vec2{15, 0});
    EXPECT_EQ(shown.told, " 0");

    shown.robot.drag({100, 100}, {160, 100});
    EXPECT_EQ(shown.told, " 0");
    EXPECT_NEAR(shown.map->body_screen(0).at.x, world.x + 60, 9);   // less the first units

    shown.map->tap_hook = [](Vec2) { return true; };
    shown.robot.press({20, 20});
    EXPECT_EQ(shown.told, " 0");
}

TEST(SystemMap, ADoubleTapGoesCloserAndABeltIsHitOnItsRing) {
    Shown shown(List::of(planet(1), planet(3, {{"id", "s_belt_c"}, {"kind", "belt"}})));
    const Vec2 star = shown.map->star_screen().at, belt = shown.map->body_screen(1).at;
    shown.robot.press(star - (belt - star));           // the far side of the ring
    EXPECT_EQ(shown.told, " 1");

    const float before = shown.map->scene().camera.zoom();
    const Vec2 world = shown.map->body_screen(0).at;
    shown.robot.press(world);
    shown.robot.press(world);
    shown.robot.seconds(2);
    EXPECT_EQ(shown.told, " 1 0 0");
    EXPECT_GT(shown.map->scene().camera.zoom(), 1.5f * before);
    EXPECT_LT(shown.map->body_screen(0).at.distance({400, 300}), 5);
}

TEST(SystemMap, ABeltIsNamedAwayFromWorlds) {
    const Record belt = {{"id", "s_belt_c"}, {"kind", "belt"}, {"phase", PI}, {"name", "A belt with quite a long name"}};
    Shown shown(List::of(planet(1), planet(2, {{"phase", PI}}), planet(3, belt)));
    MapNames names;
    Canvas canvas;
    names.draw_bodies(canvas, shown.map->scene());
    EXPECT_NE(names.name_at(shown.map->body_screen(1).at), 2);
}

TEST(SystemMap, TheCountdownToACometStandsBesideTheVessa) {
    Shown shown(List::of(planet(1, {{"renew", Record{{"phase", "incoming"}, {"hit_at", 600.0}}}})));
    MapScene scene = shown.map->scene();
    const Vec2 world = scene.bodies[0].at;
    scene.vessa = {world.x - 60, world.y - 20, 70, 60};
    Canvas canvas;
    MapNames().draw_bodies(canvas, scene);
    const auto drawn = canvas.take();
    int texts = 0;
    for (const Recording::Step& step : drawn->steps) {
        if (!std::holds_alternative<Recording::Writing>(step.shape)) continue;
        EXPECT_GE(step.frame.at.x, scene.vessa.right());
        ++texts;
    }
    EXPECT_EQ(texts, 4) << "it and the name, with their outlines";

    scene.wheel = {world, 90};
    Canvas below;
    MapNames().draw_bodies(below, scene);
    const auto covered = below.take();
    for (const Recording::Step& step : covered->steps)
        EXPECT_FALSE(std::holds_alternative<Recording::Writing>(step.shape)) << "the wheel's orders would cut it";
}

TEST(SystemMap, TwoFingersPinchAndNeverTap) {
    Shown shown(List::of(planet(1)));
    const float before = shown.map->scene().camera.zoom();
    shown.robot.touch(0, {350, 300});
    shown.robot.touch(1, {450, 300});
    for (int i = 0; i < 20; ++i) {
        shown.robot.touch(0, {350 - 5 * float(i), 300});
        shown.robot.touch(1, {450 + 5 * float(i), 300});
    }
    shown.robot.lift(1);
    shown.robot.lift(0);
    EXPECT_GT(shown.map->scene().camera.zoom(), 1.5f * before);
    EXPECT_EQ(shown.told, "");

    shown.robot.touch(0, {20, 20});
    shown.robot.lift(0);
    EXPECT_EQ(shown.told, " -1");
}

TEST(SystemMap, ShowsThreeMoonsUntilTheirWorldIsInFocus) {
    Shown shown(List::of(planet(1), moon(0, 0.1), moon(0, 0.2), moon(0, 0.3), moon(0, 0.4)));
    EXPECT_EQ(shown.map->body_screen(1).radius, 0);    // the smallest of four
    EXPECT_GT(shown.map->body_screen(2).radius, 0);

    shown.map->select(4);                              // a moon takes its host into focus
    shown.robot.frames();
    EXPECT_GT(shown.map->body_screen(1).radius, 0);

    shown.map->auto_focus();
    const float before = shown.map->scene().camera.zoom();
    shown.robot.seconds(1.5);
    EXPECT_GT(shown.map->scene().camera.zoom(), before);
    EXPECT_LT(shown.map->body_screen(0).at.distance({400, 300}), 5);
}

TEST(SystemMap, ObjectsAroundTheStar) {
    EXPECT_NEAR(CometView::world_pos(1234, 0.5f, 80).length(), 80, 0.01);
    EXPECT_GT(CometView::world_pos(1234, 0, 80).length(), 300);
    EXPECT_LE(HalfRingView::orbit_radius(8, 40, 14), 35.3f);    // inside the innermost orbit
    EXPECT_GE(HalfRingView::orbit_radius(30, 40, 20), 49.4f);   // unless the star needs the room

    EXPECT_NEAR(star_colour(3000).g, 0.435f, 0.001);
    EXPECT_EQ(star_colour(50000), star_colour(40000));
    EXPECT_EQ(star_size({{"kind", "wd"}}), 5);
}
