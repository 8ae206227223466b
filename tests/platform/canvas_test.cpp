// Telling pixels of what the canvas draws, on a picture without a display.
#include "base/numbers.h"
#include "tests/platform/pixels.h"

#include <gtest/gtest.h>

namespace {

const Colour WHITE = {1, 1, 1, 1}, HALF = {1, 1, 1, 0.5f}, RED = {1, 0, 0, 1}, GREEN = {0, 1, 0, 1}, BLACK = {0, 0, 0, 1};

int red(const Image& image, int x, int y) { return image.at(x, y)[0]; }

// Share of the picture that is covered with white.
double covered(const Image& image) {
    double sum = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) sum += red(image, x, y) / 255.0;
    return sum;
}

class Pixels : public testing::Test {
protected:
    void SetUp() override {
        if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    }
};

}


TEST_F(Pixels, shapes_cover_their_area) {
    struct Case { const char* name; double area; std::function<void(Canvas&)> draw; };
    const std::vector<Vec2> arrow = {{10, 10}, {50, 30}, {10, 50}, {25, 30}};
    const std::vector<Vec2> comb = {{10, 10}, {50, 10}, {50, 50}, {40, 50}, {40, 20}, {30, 20}, {30, 50}, {20, 50}, {20, 20}, {10, 20}};
    const Case cases[] = {
        {"line", 80, [](Canvas& c) { c.joints(Joint::Mitred); c.line({10, 20}, {50, 20}, WHITE, 2); }},
        {"thin line fades", 20, [](Canvas& c) { c.joints(Joint::Mitred); c.line({10, 12}, {50, 13}, WHITE, 0.5f); }},
        {"disc", PI * 400, [](Canvas& c) { c.disc({32, 32}, 20, WHITE); }},
        {"tiny disc", PI * 0.16, [](Canvas& c) { c.disc({32.5f, 32.5f}, 0.4f, WHITE); }},
        {"circle", TAU * 20 * 3, [](Canvas& c) { c.circle({32, 32}, 20, WHITE, 3); }},
        {"half a ring with round ends", PI * 20 * 4 + PI * 4, [](Canvas& c) { c.arc({32, 32}, 20, 0, float(PI), WHITE, 4); }},
        {"concave polygon", 500, [&](Canvas& c) { EXPECT_TRUE(c.polygon(arrow, WHITE)); }},
        {"comb", 40 * 10 + 2 * 10 * 30, [&](Canvas& c) { EXPECT_TRUE(c.polygon(comb, WHITE)); }},
        {"squashed", PI * 200, [](Canvas& c) { c.push({32, 32}, 0, {2, 1}); c.disc({}, 10, WHITE); c.pop(); }},
    };
    for (const Case& c : cases) EXPECT_NEAR(covered(drawn({64, 64}, c.draw)), c.area, c.area * 0.03 + 0.5) << c.name;
}

TEST_F(Pixels, a_translucent_stroke_is_even_where_it_bends) {
    const std::vector<Vec2> bends = {{10, 10}, {50, 14}, {12, 30}, {50, 50}, {20, 54}};
    for (Joint joint : {Joint::Round, Joint::Mitred}) {
        const Image image = drawn({64, 64}, [&](Canvas& c) { c.joints(joint); c.polyline(bends, HALF, 6); });
        for (Vec2 p : bends) EXPECT_LE(red(image, int(p.x), int(p.y)), 129);
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x) EXPECT_LE(red(image, x, y), 129) << x << ", " << y;
    }
}

TEST_F(Pixels, thick_closed_lines_have_neither_holes_nor_darker_spots) {
    for (int corners : {3, 6, 40})
        for (float width : {8.0f, 30.0f}) {
            std::vector<Vec2> outline;
            for (int i = 0; i < corners; ++i) outline.push_back(Vec2{40, 40} + Vec2::from_angle(float(i * TAU / corners), 20));
            const Image image = drawn({80, 80}, [&](Canvas& c) { c.polyline(outline, HALF, width, true); });
            for (int y = 0; y < 80; ++y)
                for (int x = 0; x < 80; ++x) EXPECT_LE(red(image, x, y), 129) << corners << ", " << width << ": " << x << ", " << y;
            for (size_t i = 0; i < outline.size(); ++i) {
                const Vec2 on = outline[i].lerp(outline[(i + 1) % outline.size()], 0.5f);
                EXPECT_GE(red(image, int(on.x), int(on.y)), 126) << corners << ", " << width << ": " << i;
                EXPECT_GE(red(image, int(outline[i].x), int(outline[i].y)), 126) << corners << ", " << width << ": " << i;
            }
        }
}

TEST_F(Pixels, edges_at_rest_fill_whole_pixels) {
    for (float scale : {0.75f, 0.859f, 1.0f, 1.25f, 2.0f}) {
        const Image image = drawn({40, 40}, [&](Canvas& c) {
            c.rect({5, 5, 10, 10}, WHITE);
            if (scale == std::round(scale)) c.line({25, 3}, {25, 30}, WHITE, 1);
            StyleBox box;
            box.border = WHITE;
            c.box(box.all_borders(1), {5, 20, 13, 13});
        }, scale);
        const int row = int(10 * scale), middle = int(26 * scale);
        for (int x = 0; x < image.width(); ++x)
            for (int y : {row, middle}) EXPECT_TRUE(red(image, x, y) == 0 || red(image, x, y) == 255) << scale << ": " << x << ", " << y;
    }
}

TEST_F(Pixels, cells_of_an_atlas_keep_to_themselves) {
    Image atlas(64, 32, RED);
    for (int y = 0; y < 32; ++y)
        for (int x = 32; x < 64; ++x) atlas.set(x, y, GREEN);
    const Texture cell = Texture::from(atlas).cell({0, 0, 32, 32});
    EXPECT_EQ(cell.size(), Vec2(32, 32));
    for (float size : {3.0f, 7.0f, 60.0f}) {
        const Image image = drawn({64, 64}, [&](Canvas& c) { c.texture(cell, {2, 2, size, size}); });
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x) EXPECT_EQ(image.at(x, y)[1], 0) << size;
        EXPECT_EQ(red(image, 3, 3), 255);
    }
}

TEST_F(Pixels, textures_mirror_repeat_and_add) {
    Image two(2, 1, RED);
    two.set(1, 0, GREEN);
    two.smooth_small = false;
    const Texture texture = Texture::from(two);
    const Image image = drawn({40, 30}, [&](Canvas& c) {
        c.filter(false);
        c.texture(texture, {0, 0, 20, 10});
        c.texture_part(texture, {0, 10, 20, 10}, {2, 0, -2, 1});
        c.texture_tiled(texture, {0, 20, 40, 10}, {10, 10});
        c.rect({20, 0, 20, 10}, GREEN);
        c.texture(texture, {20, 0, 20, 10}, WHITE, Blend::Add);
    });
    EXPECT_EQ(image.get(5, 5), RED);
    EXPECT_EQ(image.get(15, 5), GREEN);
    EXPECT_EQ(image.get(5, 15), GREEN);
    EXPECT_EQ(image.get(15, 15), RED);
    for (int x : {2, 12, 22, 32}) EXPECT_EQ(image.get(x, 25), RED);
    EXPECT_EQ(image.get(25, 5), Colour(1, 1, 0, 1));
}

TEST_F(Pixels, nodes_are_moved_faded_and_clipped_without_being_drawn_anew) {
    Canvas canvas;
    canvas.rect({0, 0, 20, 20}, WHITE);
    Drawn node;
    node.recording = canvas.take();
    node.transform.at = {10, 10};
    std::vector<Drawn> nodes = {node, node};
    nodes[1].transform.at = {40, 10};
    nodes[1].tint = {1, 1, 1, 0.5f};
    nodes[1].clip = {40, 10, 20, 20};
    nodes[1].clip_radius = 10;

    Compositor compositor(false);
    compositor.draw(nodes, {80, 40}, 1);
    EXPECT_EQ(compositor.cost().draws, 1);
    Image image = compositor.image();
    EXPECT_EQ(red(image, 15, 15), 255);
    EXPECT_EQ(red(image, 50, 20), 128);
    EXPECT_EQ(red(image, 41, 11), 0);

    nodes[0].transform.at = {12, 10};
    compositor.draw(nodes, {80, 40}, 1);
    EXPECT_EQ(compositor.cost().joined, 0);
    image = compositor.image();
    EXPECT_EQ(red(image, 11, 15), 0);
    EXPECT_EQ(red(image, 31, 15), 255);

    compositor.draw(nodes, {80, 40}, 1);
    EXPECT_EQ(compositor.cost().draws, 0);
}

TEST_F(Pixels, pictures_are_drawn_in_many_places) {
    Canvas small;
    small.rect({0, 0, 4, 4}, WHITE);
    const Picture dot = small.finish();
    Canvas pair;
    pair.picture(dot);
    pair.picture(dot, Transform::of({8, 0}), RED);
    const Picture both = pair.finish();
    const Image image = drawn({40, 20}, [&](Canvas& c) {
        c.picture(both, Transform::of({2, 2}));
        c.rect({20, 0, 20, 20}, GREEN);
        c.picture(both, Transform::of({22, 2}, 0, {1, 2}));
    });
    EXPECT_EQ(image.get(3, 3), WHITE);
    EXPECT_EQ(image.get(11, 3), RED);
    EXPECT_EQ(image.get(23, 9), WHITE);
    EXPECT_EQ(image.get(31, 9), RED);
    EXPECT_EQ(image.get(31, 11), GREEN);
}

TEST_F(Pixels, text_is_drawn_as_wide_as_it_is_measured) {
    const Font font;
    for (const char* text : {"Illegal fluid", "Колония", "艦隊が進む"})
        for (float scale : {1.0f, 1.5f}) {
            const Image image = drawn({300, 40}, [&](Canvas& c) { c.text(font, {10, 28}, text, 24, WHITE); }, scale);
            int last = 0;
            for (int y = 0; y < image.height(); ++y)
                for (int x = 0; x < image.width(); ++x)
                    if (red(image, x, y) > 40) last = std::max(last, x);
            EXPECT_NEAR(float(last) / scale, 10 + font.width(text, 24), 3.5) << text;
        }
}

TEST(Canvas, what_cannot_be_drawn_is_left_out_and_said) {
    Canvas canvas;
    const Vec2 flat[] = {{0, 0}, {10, 0}, {20, 0}}, none[] = {{5, 5}, {5, 5}};
    EXPECT_FALSE(canvas.polygon(flat, WHITE));
    EXPECT_FALSE(canvas.polygon(none, WHITE));
    canvas.polyline(none, WHITE, 3);
    canvas.rect({0, 0, -5, 10}, WHITE);
    canvas.disc({0, 0}, -1, WHITE);
    canvas.line({0, 0}, {NAN, 1}, WHITE);
    canvas.text({}, {0, 0}, "x", 0, WHITE);
    canvas.pop();
    EXPECT_FALSE(bool(Texture::load("assets/no_such_picture.webp")));
    canvas.texture(Texture(), {0, 0, 10, 10});

    Drawn node;
    node.recording = canvas.take();
    Compositor compositor;
    compositor.draw({node}, {50, 50}, 1);
    EXPECT_EQ(compositor.cost().quads, 0);
}

TEST_F(Pixels, materials_fill_change_and_look_behind) {
    const Texture icon = Texture::from(Image(8, 8, {1, 1, 1, 1}));
    auto rect = [](Vec2 at, const std::shared_ptr<Material>& material, const std::function<void(Canvas&)>& draw) {
        Canvas canvas;
        draw(canvas);
        Drawn node;
        node.recording = canvas.take();
        node.transform.at = at;
        node.material = material;
        return node;
    };
    auto fill = [](Canvas& c) { c.rect({0, 0, 20, 20}, WHITE); };
    std::vector<Drawn> nodes = {rect({}, nullptr, [](Canvas& c) { c.rect({0, 0, 120, 40}, RED); })};
    for (float x : {10.0f, 40.0f}) {
        auto tint = Material::of("icon_tint");
        tint->set("tint", x < 20 ? GREEN : Colour{0, 0, 1, 1});
        nodes.push_back(rect({x, 10}, tint, [&](Canvas& c) { c.texture(icon, {0, 0, 20, 20}); }));
    }
    auto glass = Material::of("rovideze_glass");
    glass->set("panel_size", Vec2{20, 20});
    glass->set("corners", 0);
    nodes.push_back(rect({70, 10}, glass, fill));

    Compositor compositor(false);
    compositor.draw(nodes, {120, 40}, 1);
    EXPECT_EQ(compositor.cost().draws, 3);             // both icons are one, though they differ in their values
    const Image image = compositor.image();
    EXPECT_EQ(image.get(20, 20), GREEN);
    EXPECT_EQ(image.get(50, 20), Colour(0, 0, 1, 1));
    EXPECT_GT(image.get(80, 20).r, image.get(80, 20).g + 0.1f);   // red shines through
    EXPECT_LT(image.get(80, 20).r, 0.8f);
}

TEST_F(Pixels, ground_shows_soil_before_its_picture_is_read) {
    Canvas canvas;
    canvas.texture(Texture::from(Image(8, 8)), {0, 0, 20, 20});
    Drawn ground;
    ground.recording = canvas.take();
    ground.material = Material::of("field_ground");

    Compositor compositor(false);
    compositor.draw({ground}, {20, 20}, 1);
    EXPECT_GT(compositor.image().get(10, 10).g, 0.1f);
}

TEST_F(Pixels, a_picture_of_its_own_is_used_as_a_texture) {
    Canvas canvas;
    canvas.rect({0, 0, 10, 20}, HALF);
    Drawn inner, outer;
    inner.recording = canvas.take();
    Compositor own(false), window(false);
    own.draw({inner}, {20, 20}, 1, {0, 0, 0, 0});
    outer.live = own.picture();
    outer.live_rect = {10, 10, 20, 20};
    window.draw({outer}, {40, 40}, 1);
    EXPECT_EQ(red(window.image(), 15, 20), 128);
    EXPECT_EQ(red(window.image(), 25, 20), 0);

    inner.transform.at = {10, 0};
    own.draw({inner}, {20, 20}, 1, {0, 0, 0, 0});
    window.draw({outer}, {40, 40}, 1);                 // sees that it has changed
    EXPECT_EQ(red(window.image(), 15, 20), 0);
    EXPECT_EQ(red(window.image(), 25, 20), 128);
}
