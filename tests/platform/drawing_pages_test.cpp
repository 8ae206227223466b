// Every call of the canvas, every font and some materials on three pages to look at: run with PICTURES=folder.
// The suite compares a few telling pixels only.
#include "base/numbers.h"
#include "tests/platform/pixels.h"

#include <gtest/gtest.h>

namespace {

constexpr Vec2 CELL = {150, 110};
constexpr int ACROSS = 6;
const Colour GROUND = Colour::hex(0x0a1020), WHITE = {1, 1, 1, 1}, MUTED = Colour::hex(0x8d99b5);
const Colour CYAN = Colour::hex(0x3fd0ff), PINK = Colour::hex(0xff60c0), GOLD = Colour::hex(0xffd060);
const Glow NEON = {{1.6f, 5, 9, 14}, {1, 0.3f, 0.14f, 0.07f}};
const std::vector<Vec2> ZIGZAG = {{20, 70}, {55, 25}, {75, 70}, {125, 30}};
const std::vector<Vec2> NOTCHED = {{20, 20}, {130, 20}, {130, 80}, {75, 45}, {20, 80}};

struct Sample {
    const char* name;
    std::function<void(Canvas&)> draw;
};

Vec2 place(size_t cell) { return CELL * Vec2{float(cell % ACROSS), float(cell / ACROSS)}; }

Vec2 size_of(size_t cells) { return CELL * Vec2{ACROSS, std::ceil(float(cells) / ACROSS)}; }

Image show(const char* page, const std::vector<Sample>& samples) {
    const Image image = drawn(size_of(samples.size()), [&](Canvas& c) {
        c.rect(Rect({}, size_of(samples.size())), GROUND);
        for (size_t i = 0; i < samples.size(); ++i) {
            c.push(place(i));
            c.text({}, {8, 102}, samples[i].name, 11, MUTED);
            samples[i].draw(c);
            c.joints(Joint::Round);
            c.filter(true);
            c.set_transform({});
        }
    });
    if (const char* folder = std::getenv("PICTURES")) save(image, std::string(folder) + "/" + page + ".png");
    return image;
}

bool is_lit(const Image& image, size_t cell, Vec2 at) {
    const Vec2 p = place(cell) + at;
    return image.get(int(p.x), int(p.y)).luminance() > 0.25f;
}

Texture checkers() {
    Image image(16, 16, GOLD);
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
            if ((x / 8 + y / 8) % 2) image.set(x, y, Colour::hsv(float(x) / 16, 0.7f, 0.6f));
    return Texture::from(image);
}

StyleBox panel() {
    StyleBox box;
    box.fill = Colour::hex(0x14243c);
    box.border = CYAN;
    box.glow = CYAN.with_alpha(0.5f);
    box.glow_size = 12;
    return box.all_borders(1).all_radii(12);
}

class DrawingPages : public testing::Test {
protected:
    void SetUp() override {
        if (!graphics::start_offscreen()) GTEST_SKIP() << "no software renderer";
    }
};

}


TEST_F(DrawingPages, strokes) {
    const std::vector<Colour> shades = {PINK.with_alpha(0), PINK, GOLD, WHITE};
    const std::vector<float> widths = {0, 4, 8, 14};
    const Image page = show("strokes", {
        {"line, 0.25 to 3 wide", [](Canvas& c) { for (int i = 0; i < 8; ++i) c.line({20, 18 + 9.0f * float(i)}, {130, 20 + 9.0f * float(i)}, WHITE, 0.25f + 0.4f * float(i)); }},
        {"polyline", [](Canvas& c) { c.polyline(ZIGZAG, CYAN.with_alpha(0.5f), 9); }},
        {"mitred", [](Canvas& c) { c.joints(Joint::Mitred); c.polyline(ZIGZAG, CYAN.with_alpha(0.5f), 9); }},
        {"closed", [](Canvas& c) { c.polyline(NOTCHED, GOLD, 3, true); }},
        {"colours by point", [&](Canvas& c) { c.polyline(ZIGZAG, shades, 5); }},
        {"tapered", [&](Canvas& c) { c.tapered(ZIGZAG, shades, widths); }},
        {"glow_line", [](Canvas& c) { c.glow_line(ZIGZAG, PINK, NEON); }},
        {"glow_line, closed", [](Canvas& c) { c.glow_line(NOTCHED, CYAN, NEON, true); }},
        {"segments", [](Canvas& c) { c.segments(ZIGZAG, GOLD, 2); }},
        {"dashed", [](Canvas& c) { c.dashed({20, 20}, {130, 80}, 7, WHITE, 2); }},
        {"circle", [](Canvas& c) { for (float r : {4.0f, 14.0f, 34.0f}) c.circle({75, 50}, r, WHITE, 1.5f); }},
        {"arc, glow_arc", [](Canvas& c) { c.arc({75, 50}, 20, -2, 1, WHITE, 6); c.glow_arc({75, 50}, 34, 0.5f, 4, GOLD, NEON); }},
    });
    EXPECT_TRUE(is_lit(page, 1, {55, 26}));
    EXPECT_FALSE(is_lit(page, 5, {20, 70}));
    EXPECT_TRUE(is_lit(page, 5, {125, 30}));
    EXPECT_TRUE(is_lit(page, 7, {75, 45}));
    EXPECT_FALSE(is_lit(page, 10, {75, 75}));
}

TEST_F(DrawingPages, surfaces) {
    const Texture texture = checkers();
    const std::vector<Colour> shades = {CYAN, PINK, GOLD, WHITE, CYAN.with_alpha(0)};
    StyleBox cut = panel(), uneven = panel();
    cut.corner_points = 1;
    uneven.glow_size = 0;
    uneven.border_width[0] = 6;
    uneven.radius[0] = 30;
    uneven.radius[2] = 0;
    const Rect room(25, 18, 100, 64);
    const Image page = show("surfaces", {
        {"box", [&](Canvas& c) { c.box(panel(), room); }},
        {"box, corners cut", [&](Canvas& c) { c.box(cut, room); }},
        {"box, uneven", [&](Canvas& c) { c.box(uneven, room); }},
        {"rect, rect_outline", [&](Canvas& c) { c.rect(room, CYAN.with_alpha(0.3f)); c.rect_outline(room, CYAN, 1); }},
        {"disc, ellipse", [](Canvas& c) { c.disc({45, 50}, 25, PINK); c.ellipse({110, 50}, 14, 28, GOLD); }},
        {"disc with a soft rim", [](Canvas& c) { c.disc({75, 50}, 40, CYAN, CYAN.with_alpha(0)); }},
        {"polygon", [](Canvas& c) { EXPECT_TRUE(c.polygon(NOTCHED, GOLD.with_alpha(0.7f))); }},
        {"polygon, shaded", [&](Canvas& c) { EXPECT_TRUE(c.polygon(NOTCHED, shades)); }},
        {"texture", [&](Canvas& c) { c.texture(texture, room); }},
        {"sharp, mirrored", [&](Canvas& c) { c.filter(false); c.texture_part(texture, room, {16, 0, -16, 16}); }},
        {"tiled", [&](Canvas& c) { c.texture_tiled(texture, room, {16, 16}); }},
        {"added", [&](Canvas& c) { c.rect(room, PINK.darkened(0.4f)); c.texture(texture, room.grown(-12), WHITE, Blend::Add); }},
        {"turned, squashed", [&](Canvas& c) { c.push({75, 50}, 0.4f, {1, 0.5f}); c.texture(texture, {-40, -40, 80, 80}); c.circle({}, 48, WHITE, 5); c.pop(); }},
    });
    EXPECT_EQ(page.get(75, 50), Colour::hex(0x14243c));
    EXPECT_TRUE(is_lit(page, 4, {110, 25}));
    EXPECT_FALSE(is_lit(page, 6, {75, 70}));
    EXPECT_TRUE(is_lit(page, 6, {26, 70}));
}

TEST_F(DrawingPages, texts) {
    const char* const lines[] = {"Колония растёт: 1 240 т", "Überlicht, Öl, ß", "İstanbul ığdır şöç", "艦隊が出発した", "舰队已经出发", "함대가 출발했다"};
    std::vector<Sample> samples;
    const std::pair<FontRole, const char*> roles[] = {{FontRole::Regular, "regular"}, {FontRole::Bold, "bold"}, {FontRole::Light, "light"},
                                                      {FontRole::Display, "display"}, {FontRole::Mono, "mono"}, {FontRole::Logo, "logo"}};
    for (const auto& role : roles)
        samples.push_back({role.second, [&lines, font = Font(role.first)](Canvas& c) {
            for (int i = 0; i < 6; ++i) c.text(font, {8, 16 + 14.5f * float(i)}, lines[i], 11, WHITE, Align::Begin, 138);
        }});
    samples.push_back({"aligned in a width", [&](Canvas& c) {
        c.rect({8, 8, 134, 80}, CYAN.with_alpha(0.1f));
        c.text({}, {8, 24}, "begin", 13, WHITE, Align::Begin, 134);
        c.text({}, {8, 44}, "center", 13, WHITE, Align::Center, 134);
        c.text({}, {8, 64}, "end", 13, WHITE, Align::End, 134);
        c.text({}, {8, 84}, "cut where there is no more room", 13, WHITE, Align::Begin, 134);
    }});
    samples.push_back({"outline", [](Canvas& c) { c.rect({8, 20, 134, 50}, GOLD); c.text_outline({FontRole::Bold}, {16, 58}, "12 480", 32, 6, GROUND); c.text({FontRole::Bold}, {16, 58}, "12 480", 32, WHITE); }});
    samples.push_back({"glow", [](Canvas& c) { c.text_glow({FontRole::Logo}, {14, 58}, "VESSA", 34, 12, CYAN); c.text({FontRole::Logo}, {14, 58}, "VESSA", 34, WHITE); }});
    samples.push_back({"spaced, slanted", [](Canvas& c) { c.text({FontRole::Display, 3}, {8, 34}, "FLEET", 18, WHITE); c.text({FontRole::Regular, 0, 0.2f}, {8, 64}, "a quiet voice", 16, MUTED); }});
    samples.push_back({"symbols", [](Canvas& c) { c.text({}, {8, 30}, "◈⬡⬢⟁✖🔒◉◎", 16, WHITE); c.text({}, {8, 54}, "◐◑◒◓▸▾○◇□△", 13, WHITE); c.text({}, {8, 78}, "← ↑ → ↓ ★ ✓ ∞ ≈ ⁻³ ₂", 12, WHITE); }});
    samples.push_back({"turned", [](Canvas& c) { c.push({20, 80}, -0.5f, {1.4f, 1.4f}); c.text({}, {}, "Outer belt", 14, WHITE); c.pop(); }});
    const Image page = show("texts", samples);
    EXPECT_FALSE(is_lit(page, 6, {60, 20}));
    EXPECT_TRUE(is_lit(page, 7, {12, 30}));
}
