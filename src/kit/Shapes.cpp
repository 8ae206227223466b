#include "kit/Shapes.h"

#include "base/numbers.h"
#include "base/text.h"

namespace UiKit {

namespace {

constexpr float HALF_TURN = float(PI);

// A stroke with wider, fainter ones below it. It can carry three; more only make them wider.
void glow_stroke(Canvas& canvas, Points points, const Colour& colour, float width, float step, float strength, int layers, bool closed) {
    if (colour.a <= 0) return;

    Glow glow = {{width}, {1}};
    const int carried = std::min(layers, 3);
    for (int i = 1; i <= carried; ++i) {
        glow.width[i] = width + step * float(layers * i) / float(carried);
        glow.alpha[i] = std::min(1.0f, strength / float(i) / colour.a);
    }
    canvas.glow_line(points, colour, glow, closed);
}

// Places one character after the other; the width of them all.
template <class Place> float set_apart(const Font& font, std::string_view text, float size, float spacing, const Place& place) {
    float x = 0;
    for (const Text& character : text::split(text, "")) {
        place(x, character);
        x += font.width(character, size) + spacing;
    }
    return std::max(0.0f, x - spacing);
}

}

std::vector<Vec2> chamfer(const Rect& rect, float cut) {
    float half = std::min(rect.w, rect.h) / 2;
    float radius = cut * ROUNDING;
    radius = radius < 2 ? 2 : std::min(radius, half);
    int segments = radius < 6 ? 3 : 5;

    const Vec2 centers[] = {{rect.x + radius, rect.y + radius}, {rect.right() - radius, rect.y + radius},
                            {rect.right() - radius, rect.bottom() - radius}, {rect.x + radius, rect.bottom() - radius}};
    std::vector<Vec2> points;
    for (int corner = 0; corner < 4; ++corner) {
        float start = HALF_TURN * (1 + float(corner) / 2);
        for (int i = 0; i <= segments; ++i) {
            float angle = start + HALF_TURN / 2 * float(i) / float(segments);
            points.push_back(centers[corner] + Vec2::from_angle(angle, radius));
        }
    }
    return points;
}

std::vector<Vec2> bevel(const Rect& rect, float cut, int corners) {
    float c = clamp(cut, 1.0f, std::max(0.34f * std::min(rect.w, rect.h), 1.0f));
    float left = rect.x, top = rect.y, right = rect.right(), bottom = rect.bottom();

    std::vector<Vec2> points;
    auto corner = [&](int flag, Vec2 sharp, Vec2 first, Vec2 second) {
        if (corners & flag) points.insert(points.end(), {first, second});
        else points.push_back(sharp);
    };
    corner(CUT_TL, {left, top}, {left, top + c}, {left + c, top});
    corner(CUT_TR, {right, top}, {right - c, top}, {right, top + c});
    corner(CUT_BR, {right, bottom}, {right, bottom - c}, {right - c, bottom});
    corner(CUT_BL, {left, bottom}, {left + c, bottom}, {left, bottom - c});
    return points;
}

void draw_bevel_box(Canvas& canvas, const Rect& rect, const Colour& fill, const Colour& edge, float cut, float width, float glow,
                    int corners) {
    std::vector<Vec2> outline = bevel(rect, cut, corners);
    if (fill.a > 0) canvas.polygon(outline, fill);
    draw_glow_outline(canvas, outline, edge, width, glow, 2);
}

StyleBox bevel_style(const Colour& fill, const Colour& edge, float cut, float border) {
    StyleBox box;
    box.fill = fill;
    box.border = edge;
    box.corner_points = 1;
    return box.all_borders(border).all_radii(std::max(std::round(cut), 1.0f));
}

void draw_glow_outline(Canvas& canvas, Points outline, const Colour& colour, float width, float glow, int layers) {
    if (outline.size() < 3) return;
    glow_stroke(canvas, outline, colour, width, 2.2f * glow, 0.16f * glow, glow > 0 ? layers : 0, true);
}

void draw_glow_line(Canvas& canvas, Vec2 a, Vec2 b, const Colour& colour, float width, float glow) {
    const Vec2 ends[] = {a, b};
    glow_stroke(canvas, ends, colour, width, 3, 0.18f * glow, 3, false);
}

void draw_glow_circle(Canvas& canvas, Vec2 center, float radius, const Colour& colour, float glow) {
    for (int i = 4; i > 0; --i) {
        canvas.disc(center, radius + 2.5f * float(i) * glow, colour.with_alpha(0.1f * glow / float(i)));
    }
    canvas.disc(center, radius, colour);
}

void draw_white_tick(Canvas& canvas, Vec2 at, float length, float thickness, const Colour& colour) {
    float hook = 0.8f * thickness;
    const Vec2 points[] = {at, at + Vec2{length, 0}, at + Vec2{length + hook, hook}};
    canvas.polyline(points, colour, thickness);
}

float draw_spaced(Canvas& canvas, const Font& font, Vec2 baseline, std::string_view text, float size, const Colour& colour,
                  float spacing) {
    return set_apart(font, text, size, spacing, [&](float x, std::string_view character) {
        canvas.text(font, {baseline.x + x, baseline.y}, character, size, colour);
    });
}

float spaced_width(const Font& font, std::string_view text, float size, float spacing) {
    return set_apart(font, text, size, spacing, [](float, std::string_view) {});
}

}
