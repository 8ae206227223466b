// Every call of the canvas and every font.
#include "base/numbers.h"
#include "tests/pages/pages.h"
#include "tests/pages/platform/samples.h"

namespace {

using namespace look;

const std::vector<Vec2> ZIGZAG = {{20, 65}, {55, 20}, {75, 65}, {125, 25}};
const std::vector<Vec2> NOTCHED = {{20, 15}, {130, 15}, {130, 75}, {75, 40}, {20, 75}};
const std::vector<Colour> SHADES = {PINK.with_alpha(0), PINK, GOLD, WHITE};
const Rect ROOM(25, 13, 100, 64);

void strokes(Node& root) {
    static const std::vector<float> widths = {0, 4, 8, 14};
    show_samples(root, {
        {"line, 0.25 to 3 wide", [](Canvas& c) {
            for (int i = 0; i < 8; ++i) c.line({20, 13 + 9.0f * float(i)}, {130, 15 + 9.0f * float(i)}, WHITE, 0.25f + 0.4f * float(i));
        }},
        {"polyline", [](Canvas& c) { c.polyline(ZIGZAG, CYAN.with_alpha(0.5f), 9); }},
        {"mitred", [](Canvas& c) { c.joints(Joint::Mitred); c.polyline(ZIGZAG, CYAN.with_alpha(0.5f), 9); }},
        {"closed", [](Canvas& c) { c.polyline(NOTCHED, GOLD, 3, true); }},
        {"colours by point", [](Canvas& c) { c.polyline(ZIGZAG, SHADES, 5); }},
        {"tapered", [](Canvas& c) { c.tapered(ZIGZAG, SHADES, widths); }},
        {"glow_line", [](Canvas& c) { c.glow_line(ZIGZAG, PINK, NEON); }},
        {"glow_line, closed", [](Canvas& c) { c.glow_line(NOTCHED, CYAN, NEON, true); }},
        {"segments", [](Canvas& c) { c.segments(ZIGZAG, GOLD, 2); }},
        {"dashed", [](Canvas& c) { c.dashed({20, 15}, {130, 75}, 7, WHITE, 2); }},
        {"circle", [](Canvas& c) { for (float r : {4.0f, 14.0f, 34.0f}) c.circle({75, 45}, r, WHITE, 1.5f); }},
        {"arc, glow_arc", [](Canvas& c) { c.arc({75, 45}, 20, -2, 1, WHITE, 6); c.glow_arc({75, 45}, 34, 0.5f, 4, GOLD, NEON); }},
    });
}

void surfaces(Node& root) {
    static const Texture texture = checkers();
    static const std::vector<Colour> shades = {CYAN, PINK, GOLD, WHITE, CYAN.with_alpha(0)};
    StyleBox glowing = panel(), cut = panel(), uneven = panel();
    glowing.glow = CYAN.with_alpha(0.5f);
    glowing.glow_size = 12;
    cut.corner_points = 1;
    uneven.border_width[0] = 6;
    uneven.radius[0] = 30;
    uneven.radius[2] = 0;
    show_samples(root, {
        {"box", [=](Canvas& c) { c.box(glowing, ROOM); }},
        {"box, corners cut", [=](Canvas& c) { c.box(cut, ROOM); }},
        {"box, uneven", [=](Canvas& c) { c.box(uneven, ROOM); }},
        {"rect, rect_outline", [](Canvas& c) { c.rect(ROOM, CYAN.with_alpha(0.3f)); c.rect_outline(ROOM, CYAN, 1); }},
        {"disc, ellipse", [](Canvas& c) { c.disc({45, 45}, 25, PINK); c.ellipse({110, 45}, 14, 28, GOLD); }},
        {"disc with a soft rim", [](Canvas& c) { c.disc({75, 45}, 40, CYAN, CYAN.with_alpha(0)); }},
        {"polygon", [](Canvas& c) { c.polygon(NOTCHED, GOLD.with_alpha(0.7f)); }},
        {"polygon, shaded", [](Canvas& c) { c.polygon(NOTCHED, shades); }},
        {"texture", [](Canvas& c) { c.texture(texture, ROOM); }},
        {"sharp, mirrored", [](Canvas& c) { c.filter(false); c.texture_part(texture, ROOM, {16, 0, -16, 16}); }},
        {"tiled", [](Canvas& c) { c.texture_tiled(texture, ROOM, {16, 16}); }},
        {"added", [](Canvas& c) { c.rect(ROOM, PINK.darkened(0.4f)); c.texture(texture, ROOM.grown(-12), WHITE, Blend::Add); }},
        {"turned, squashed", [](Canvas& c) {
            c.push({75, 45}, 0.4f, {1, 0.5f});
            c.texture(texture, {-40, -40, 80, 80});
            c.circle({}, 48, WHITE, 5);
            c.pop();
        }},
    });
}

void write_languages(Canvas& c, const Font& font) {
    static const char* const lines[] = {"Колония растёт: 1 240 т", "Überlicht, Öl, ß", "İstanbul ığdır şöç",
                                        "艦隊が出発した",          "舰队已经出发",     "함대가 출발했다"};
    for (int i = 0; i < 6; ++i) c.text(font, {4, 13 + 14.5f * float(i)}, lines[i], 11, WHITE, Align::Begin, 144);
}

void texts(Node& root) {
    std::vector<Sample> samples;
    const std::pair<FontRole, const char*> roles[] = {{FontRole::Regular, "regular"}, {FontRole::Bold, "bold"}, {FontRole::Light, "light"},
                                                      {FontRole::Display, "display"}, {FontRole::Mono, "mono"}, {FontRole::Logo, "logo"}};
    for (const auto& role : roles) samples.push_back({role.second, [font = Font(role.first)](Canvas& c) { write_languages(c, font); }});
    samples.push_back({"aligned in a width", [](Canvas& c) {
        c.rect({8, 4, 134, 80}, CYAN.with_alpha(0.1f));
        c.text({}, {8, 20}, "begin", 13, WHITE, Align::Begin, 134);
        c.text({}, {8, 40}, "center", 13, WHITE, Align::Center, 134);
        c.text({}, {8, 60}, "end", 13, WHITE, Align::End, 134);
        c.text({}, {8, 80}, "cut where there is no more room", 13, WHITE, Align::Begin, 134);
    }});
    samples.push_back({"outline", [](Canvas& c) {
        c.rect({8, 16, 134, 50}, GOLD);
        c.text_outline({FontRole::Bold}, {16, 54}, "12 480", 32, 6, GROUND);
        c.text({FontRole::Bold}, {16, 54}, "12 480", 32, WHITE);
    }});
    samples.push_back({"glow", [](Canvas& c) {
        c.text_glow({FontRole::Logo}, {14, 54}, "VESSA", 34, 12, CYAN);
        c.text({FontRole::Logo}, {14, 54}, "VESSA", 34, WHITE);
    }});
    samples.push_back({"spaced, slanted", [](Canvas& c) {
        c.text({FontRole::Display, 3}, {8, 30}, "FLEET", 18, WHITE);
        c.text({FontRole::Regular, 0, 0.2f}, {8, 60}, "a quiet voice", 16, MUTED);
    }});
    samples.push_back({"symbols", [](Canvas& c) {
        c.text({}, {8, 26}, "◈⬡⬢⟁✖🔒◉◎", 16, WHITE);
        c.text({}, {8, 50}, "◐◑◒◓▸▾○◇□△", 13, WHITE);
        c.text({}, {8, 74}, "← ↑ → ↓ ★ ✓ ∞ ≈ ⁻³ ₂", 12, WHITE);
    }});
    samples.push_back({"turned", [](Canvas& c) {
        c.push({20, 76}, -0.5f, {1.4f, 1.4f});
        c.text({}, {}, "Outer belt", 14, WHITE);
        c.pop();
    }});
    show_samples(root, std::move(samples));
}

// The smallest text of the game on a dark panel: it must be as crisp as in a browser, 11px Inter and Noto Sans CJK.
void small_text(Node& root) {
    root.add<Drawing>([](Canvas& c, Vec2 size) {
        c.rect(Rect({}, size), PANEL);
        float baseline = 24;
        for (const Colour& colour : {WHITE, MUTED})
            for (const char* line : {"Колония растёт: 1 240 т. Экипаж просит воды до зимы", "艦隊が出発した。コロニーには水が足りない"}) {
                c.text({}, {10, baseline}, line, 11, colour);
                baseline += 20;
            }
    }).cover();
}

Page small_text_page("platform_small_text", small_text, 0);
Page strokes_page("platform_strokes", strokes, 0);
Page surfaces_page("platform_surfaces", surfaces, 0);
Page texts_page("platform_texts", texts, 0);

}
