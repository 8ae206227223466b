#include "screens/galaxy/Route.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Shapes.h"

using namespace palette;

namespace {

constexpr float DASH = 7, PERIOD = 13, MARCH = 24;

Vec2 heading(Vec2 from, Vec2 to) { return from.distance(to) < 0.5f ? Vec2{1, 0} : (to - from).normalized(); }

// Dashes march toward the end, and a light runs along them.
void draw_dashes(Canvas& canvas, Vec2 from, Vec2 to, const Colour& colour, float time) {
    float length = from.distance(to);
    if (length < 2) return;

    Vec2 along = (to - from) / length;
    float light = std::fmod(0.55f * time, 1.0f) * (length + 80) - 40;
    for (float start = std::fmod(MARCH * time, PERIOD) - PERIOD; start < length; start += PERIOD) {
        float a = std::max(start, 0.0f), b = std::min(start + DASH, length);
        if (b <= a) continue;
        float near = clamp(1 - std::abs((a + b) / 2 - light) / 60, 0.0f, 1.0f);
        Colour lit = colour.mix(WHITE, 0.6f * near).with_alpha(colour.a * (0.55f + 0.45f * near));
        canvas.line(from + along * a, from + along * b, lit, 1.5f + near);
    }
    if (light > 0 && light < length) SunMarks::glow_spot(canvas, from + along * light, 1.6f, WHITE.with_alpha(0.9f), 0.8f);
}

void draw_ship(Canvas& canvas, Vec2 at, Vec2 along, float time) {
    Vec2 side = along.across();
    float flicker = 0.85f + 0.15f * std::sin(18 * time);
    for (int k = 0; k < 10; ++k) {
        float strength = 1 - float(k) / 10, near = 6 + 4.6f * flicker * float(k), far = near + 4.6f * flicker;
        canvas.line(at - along * near, at - along * far, LILAC.with_alpha(0.55f * strength * strength), 1 + 5 * strength);
    }
    canvas.line(at - along * 5, at - along * 26, WHITE.with_alpha(0.5f), 1.2f);

    std::vector<Vec2> hull;
    for (Vec2 corner : {Vec2{9, 0}, {3, -5}, {-6, -5}, {-3, 0}, {-6, 5}, {3, 5}}) hull.push_back(at + along * corner.x + side * corner.y);
    canvas.polygon(hull, LILAC.mix(WHITE, 0.45f));
    UiKit::draw_glow_outline(canvas, hull, LILAC, 1, 1.2f, 3);
}

}

ShipOnMap ship_on(const Chart& chart) {
    if (!chart.is_trip()) return {};

    Vec2 from = chart.place(chart.from), to = chart.place(chart.to);
    ShipOnMap ship;
    ship.there = true;
    ship.progress = clamp(chart.progress, 0.0, 1.0);
    ship.at = from.lerp(to, float(ship.progress));
    ship.heading = heading(from, to);
    ship.bubble = 40 * chart.view.swell(0.85f, 2.4f);
    return ship;
}

void draw_route(Canvas& canvas, const Chart& chart) {
    Chart::Way way = chart.way();
    if (way.to < 0) return;

    Vec2 from = chart.place(way.from), to = chart.place(way.to);
    ShipOnMap ship = ship_on(chart);
    if (!ship.there) return draw_dashes(canvas, from, to, CYAN.with_alpha(0.8f), chart.time);

    if (ship.at.distance(from) > 1) UiKit::draw_glow_line(canvas, from, ship.at, COSMIC.with_alpha(0.85f), 1.6f, 0.7f);
    draw_dashes(canvas, ship.at, to, COSMIC.mix(CYAN, 0.4f).with_alpha(0.95f), chart.time);
    draw_ship(canvas, ship.at, ship.heading, chart.time);
}

void draw_reach(Canvas& canvas, const Chart& chart) {
    constexpr int PARTS = 96;
    if (!(chart.reach_ly > 0) || !std::isfinite(chart.reach_ly) || !chart.on_view(chart.current)) return;

    float radius = float(chart.reach_ly * GalaxyGen::UNITS_PER_LY) * chart.view.zoom, part = float(TAU) / PARTS;
    for (int i = 0; i < PARTS; i += 2) {
        canvas.arc(chart.place(chart.current), radius, part * float(i), part * float(i + 1), CYAN.with_alpha(0.28f), 1.2f);
    }
}
