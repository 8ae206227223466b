// Worlds in 3D: what is drawn where, and when anything is drawn at all.
#include "platform/view3d/View3d.h"
#include "platform/widgets/Picture.h"
#include "base/files.h"
#include "base/numbers.h"
#include "base/text.h"
#include "platform/graphics/Graphics.h"
#include "platform/graphics/Offscreen.h"
#include "platform/textures/TextureSource.h"
#include "platform/tree/Stage.h"
#include "platform/view3d/SolidShaders.h"

#include <gtest/gtest.h>

namespace {

const Colour RED = {1, 0, 0}, GREEN = {0, 1, 0}, BLUE = {0, 0, 1};
constexpr int SIDE = 100;

std::shared_ptr<Material> plain(const Colour& colour) {
    auto made = Material::of("surface");
    made->set("albedo", colour);
    made->set("unlit", true);
    return made;
}

// A view of 2 x 2 units from straight ahead, without a stage.
struct Scene {
    Part world;
    Camera camera;
    WorldPainter painter;
    WorldPainter::Manner manner;
    double seconds = 0;

    Scene() {
        graphics::start_offscreen();
        camera.lens = Camera::Flat;
        camera.field = 2;
        manner.pixels = {SIDE, SIDE};
    }

    bool paint() { return painter.paint(world, camera, manner, seconds); }

    // At a point of the world's x-y plane.
    Colour at(float x, float y) {
        paint();
        Image image(SIDE, SIDE);
        graphics::read_texture(painter.picture().source()->id, SIDE, SIDE, image.at(0, 0));
        return image.get(int((x + 1) / 2 * SIDE), int((1 - y) / 2 * SIDE));
    }
};

bool alike(const Colour& a, const Colour& b) {
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a) < 0.05f;
}

}


TEST(View3d, ThingsStandWhereTheyArePut) {
    Scene scene;
    Part& frame = scene.world.add().place({0.5f, 0.5f, 0}).turn(turned(float(TAU) / 4, Z_AXIS)).scale(0.5f);
    frame.add(Mesh::quad({0.2f, 0.2f}), plain(RED)).place({0.8f, 0, 0});   // turned to the left: straight up
    scene.world.add(Mesh::box({0.2f, 0.2f, 0.2f}), plain(GREEN)).place({-0.5f, 0.5f, 0});
    EXPECT_TRUE(alike(scene.at(0.5f, 0.9f), RED));
    EXPECT_TRUE(alike(scene.at(0.9f, 0.5f), {0, 0, 0, 0})) << "clear where nothing is";
    EXPECT_TRUE(alike(scene.at(-0.5f, 0.5f), GREEN));
    EXPECT_TRUE(alike(scene.at(-0.5f, -0.5f), {0, 0, 0, 0}));
    frame.hide();
    EXPECT_TRUE(alike(scene.at(0.5f, 0.9f), {0, 0, 0, 0}));
    scene.camera.shift = {0.3f, 0};
    EXPECT_TRUE(alike(scene.at(-0.8f, 0.5f), GREEN)) << "the camera moves aside, the picture the other way";
}

TEST(View3d, NearThingsHideFarOnesAndPriorityOrdersWhatShinesThrough) {
    Scene scene;
    scene.world.add(Mesh::quad(), plain(BLUE)).place({0, 0, -1});
    scene.world.add(Mesh::quad({0.5f, 1}), plain(RED)).place({0.5f, 0, 1});
    EXPECT_TRUE(alike(scene.at(0.5f, 0), RED));
    EXPECT_TRUE(alike(scene.at(-0.5f, 0), BLUE));

    Part& nearer = scene.world.add(Mesh::quad(), plain({0, 1, 0, 0.5f})).place({0, 0, 0.5f}).hides(false).priority(1);
    scene.world.add(Mesh::quad(), plain({1, 1, 1, 0.5f})).place({0, 0, 0}).hides(false).priority(2);
    const Colour last_white = scene.at(-0.5f, 0);
    EXPECT_GT(last_white.r, 0.45f);
    nearer.priority(3);
    EXPECT_LT(scene.at(-0.5f, 0).r, 0.3f);
    EXPECT_TRUE(alike(scene.at(0.5f, 0), RED)) << "but never before what is nearer";
}

// Each shape is lit from ahead: only a face that looks outward, with its normal too, is seen and bright.
TEST(View3d, ShapesShowTheirOutside) {
    const std::vector<Vec3> triangle = {{-0.8f, -0.8f, 0}, {0, 0.8f, 0}, {0.8f, -0.8f, 0}};
    const std::pair<const char*, Mesh> shapes[] = {
        {"sphere", Mesh::sphere(32, 16, 0.5f)}, {"quad", Mesh::quad()},
        {"box", Mesh::box({1, 1, 1})},          {"cylinder", Mesh::cylinder(0.3f, 0.6f, 1)},
        {"torus", Mesh::torus(0.5f, 0.45f)},    {"triangles", Mesh::flat(triangle)}};
    for (const auto& [name, mesh] : shapes) {
        Scene scene;
        auto paint = Material::of("surface");
        paint->set("roughness", 1.0f);
        scene.world.add(mesh, paint);
        scene.world.add().lamp({{1, 1, 1}, 1});
        EXPECT_GT(scene.at(0.1f, 0.1f).g, 0.75f) << name;
    }
}

// The map bends the surface to the right and up: light from there finds it, light from the other side does not.
TEST(View3d, NormalMapsBendTheSurface) {
    const std::pair<Colour, Vec3> bends[] = {{{1, 0.5f, 0.6f}, X_AXIS}, {{0.5f, 1, 0.6f}, Y_AXIS}};
    for (const auto& [written, way] : bends) {
        Scene scene;
        auto paint = Material::of("surface");
        paint->set("normal_map", Texture::from(Image(4, 4, written)));
        scene.world.add(Mesh::quad(), paint);
        Part& sun = scene.world.add().turn(looking(-way, Z_AXIS)).lamp({{1, 1, 1}, 1});
        EXPECT_GT(scene.at(0.2f, 0.3f).g, 0.7f);
        sun.turn(looking(way, Z_AXIS));
        EXPECT_LT(scene.at(0.2f, 0.3f).g, 0.1f);
    }
}

TEST(View3d, LampsReachAsFarAsTheySay) {
    Scene scene;
    scene.world.add(Mesh::quad(), Material::of("surface"));
    Part& lamp = scene.world.add().place({-0.5f, 0, 0.3f}).lamp({RED, 3, 0.8f});
    EXPECT_GT(scene.at(-0.5f, 0).r, 0.7f);
    EXPECT_LT(scene.at(-0.5f, 0).g, 0.1f);
    EXPECT_LT(scene.at(0.6f, 0).r, 0.1f);
    lamp.lamp({RED, 3, 6});
    EXPECT_GT(scene.at(0.6f, 0).r, 0.3f);
}

TEST(View3d, NothingIsDrawnAnewUntilSomethingChanges) {
    Scene scene;
    auto paint = plain(RED);
    Part& ball = scene.world.add(Mesh::sphere(), paint);
    EXPECT_TRUE(scene.paint());
    scene.seconds = 5;
    EXPECT_FALSE(scene.paint());

    const std::pair<const char*, std::function<void()>> changes[] = {
        {"place", [&] { ball.place({0.1f, 0, 0}); }}, {"value", [&] { paint->set("albedo", GREEN); }},
        {"camera", [&] { scene.camera.field = 3; }},  {"size", [&] { scene.manner.pixels = {50, 50}; }},
        {"lamp", [&] { ball.lamp({RED, 1}); }},       {"gone", [&] { scene.world.clear(); }}};
    for (const auto& [what, change] : changes) {
        change();
        EXPECT_TRUE(scene.paint()) << what;
        EXPECT_FALSE(scene.paint()) << what;
    }
    auto star = Material::of("body_star");
    scene.world.add(Mesh::sphere(), star);
    scene.paint();
    EXPECT_TRUE(scene.paint()) << "it boils";
    star->set("time", 1.0f);
    scene.paint();
    EXPECT_FALSE(scene.paint()) << "its clock stands still";
}

TEST(View3d, TheSkyIsPaintedOnlyWhenTheCameraMoves) {
    Scene scene;
    scene.manner.sky = Material::of("body_starfield");
    scene.world.add(Mesh::sphere(), Material::of("body_star"));
    scene.paint();
    const int64_t before = graphics::counts().draws;
    scene.paint();
    EXPECT_EQ(graphics::counts().draws - before, 2) << "the star, and the kept sky";
    scene.camera.at.x = 1;
    scene.paint();
    EXPECT_EQ(graphics::counts().draws - before, 5);
}

TEST(View3d, EveryShaderIsSound) {
    graphics::start_offscreen();
    int built = 0;
    for (const Text& file : packaged::list("assets/shaders/view3d")) {
        if (!text::ends(file, ".frag")) continue;
        EXPECT_FALSE(solid_shaders::of(text::replace(file, ".frag", "")).broken) << file.view();
        ++built;
    }
    EXPECT_GT(built, 13);
}

TEST(View3d, WorldsHaveADayAndANightAndStarsShineAllRound) {
    Scene scene;
    auto ground = Material::of("body_rocky");
    ground->set("sun_dir", as_setting(-X_AXIS));
    Part& ball = scene.world.add(Mesh::sphere(), ground);
    EXPECT_GT(scene.at(-0.7f, 0).luminance(), 0.3f);
    EXPECT_LT(scene.at(0.5f, 0).luminance(), 0.1f);
    EXPECT_TRUE(alike(scene.at(0.9f, 0.9f), {0, 0, 0, 0}));

    auto star = Material::of("body_star");
    star->set("star_col", Colour(1, 0.85f, 0.7f));
    star->set("gran_amt", 0.3f);
    star->set("gran_scale", 7.0f);
    ball.material(star);
    for (float x : {-0.6f, 0.0f, 0.6f}) EXPECT_GT(scene.at(x, 0).r, 0.8f) << x;
}

TEST(View3d, ViewsDrawWhenAsked) {
    graphics::start_offscreen();
    Stage stage;
    Compositor compositor(false);
    stage.resize({1280, 720});
    auto& view = stage.root().add<View3d>();
    view.rect({0, 0, 100, 50});
    int drawn = 0;
    view.rendered.connect([&] { ++drawn; });
    auto frames = [&](int count) {
        const int before = drawn;
        for (int i = 0; i < count; ++i) stage.frame(1.0 / 60, &compositor);
        return drawn - before;
    };
    Part& star = view.world().add(Mesh::sphere(), Material::of("body_star"));
    EXPECT_EQ(frames(1), 1);
    EXPECT_EQ(frames(60), 10) << "what moves by the clock alone does so on the beat";
    EXPECT_EQ(view.picture().size(), view.size() * stage.scale());
    view.hide();
    EXPECT_EQ(frames(3), 0);
    view.show();
    view.rendering(View3d::Render::OnRequest);
    EXPECT_EQ(frames(3), 0);
    view.render();
    EXPECT_EQ(frames(3), 1);
    star.hide();
    view.rendering(View3d::Render::WhileVisible).picture_size({64, 32});
    EXPECT_EQ(frames(3), 1);
    EXPECT_EQ(view.image().width(), 64);
}

TEST(View3d, ViewsFadeAndGrowWithTheirParents) {
    graphics::start_offscreen();
    Stage stage;
    Compositor compositor(false);
    stage.resize({1280, 720});
    auto& parent = stage.root().add<Node>();
    auto& view = parent.add<View3d>().background({1, 1, 1});
    parent.rect({0, 0, 100, 100});
    view.rect({0, 0, 100, 100});
    auto shown = [&](int x) {
        stage.frame(1.0 / 60, &compositor);
        return compositor.image().get(x, 50);
    };
    EXPECT_TRUE(alike(shown(50), {1, 1, 1}));
    parent.opacity(0.5f);
    EXPECT_TRUE(alike(shown(50), {0.5f, 0.5f, 0.5f}));
    EXPECT_TRUE(alike(shown(120), {0, 0, 0}));
    parent.opacity(1).zoom(1.5f);
    EXPECT_TRUE(alike(shown(120), {1, 1, 1}));
    EXPECT_EQ(view.picture().size(), (Vec2{150, 150})) << "and stays sharp";
}

TEST(View3d, WhatASkyHidesIsNotDrawn) {
    graphics::start_offscreen();
    Stage stage;
    Compositor compositor(false);
    stage.resize({1280, 720});
    auto& below = stage.root().add<ColourRect>(RED).cover();
    auto& view = stage.root().add<View3d>().background(BLUE).cover();
    stage.root().add<ColourRect>(GREEN).rect({0, 0, 10, 10});
    auto drawn = [&] {
        for (int i = 0; i < 2; ++i) stage.frame(1.0 / 60, &compositor);
        return stage.drawn().size();
    };
    EXPECT_EQ(drawn(), 2u);
    below.redraw();
    EXPECT_EQ(drawn(), 2u);
    view.motion({40, 0});
    EXPECT_EQ(drawn(), 3u) << "it slides away";
    view.motion({}).opacity(0.9f);
    EXPECT_EQ(drawn(), 3u);
    view.opacity(1).background({0, 0, 0, 0});
    EXPECT_EQ(drawn(), 3u);
}

TEST(View3d, WithoutADisplayOnlyThePixelsAreMissing) {
    Scene scene;
    Part& ball = scene.world.add(Mesh::sphere(), plain(RED));
    graphics::mute(true);
    EXPECT_TRUE(scene.paint());
    EXPECT_FALSE(scene.paint());
    EXPECT_EQ(scene.painter.picture().size(), scene.manner.pixels);
    EXPECT_FLOAT_EQ(ball.bounds().radius(), std::sqrt(3.0f));
    graphics::mute(false);
    EXPECT_TRUE(alike(scene.at(0, 0), RED)) << "they come with the display";
}


TEST(View3d, ShortestTurns) {
    const Vec3 ways[] = {X_AXIS, -X_AXIS, Y_AXIS, -Y_AXIS, {0.3f, -0.5f, 0.8f}};
    for (const Vec3& from : ways)
        for (const Vec3& to : ways)
            EXPECT_GT(glm::dot(turned_to(from, to) * glm::normalize(from), glm::normalize(to)), 0.999f);
    for (const Vec3& way : ways) EXPECT_GT(glm::dot(looking(way) * -Z_AXIS, glm::normalize(way)), 0.999f);
}
