#include "screens/galaxy/Wormholes.h"

#include "base/numbers.h"

namespace {

constexpr Colour COLOUR = Colour::hex(0xffb86b);
constexpr int STEPS = 24;                              // at least; more from near by
constexpr float STEP = 10;

void draw_mouth(Canvas& canvas, Vec2 at, float time, float strength) {
    for (int i = 0; i < 3; ++i) {
        float from = time * (1.6f - 0.4f * float(i));
        canvas.arc(at, 7 + 4 * float(i), from, from + 1.3f * float(PI), COLOUR.with_alpha((0.85f - 0.22f * float(i)) * strength), 1.3f);
    }
}

void draw_one(Canvas& canvas, Vec2 a, Vec2 b, float time, float strength) {
    Vec2 bend = a.lerp(b, 0.5f) - (b - a).across() * 0.18f;
    const int steps = std::clamp(int(a.distance(b) / STEP), STEPS, 400) / 2 * 2;
    auto at = [&](int step) {
        float t = float(step) / float(steps);
        return a.lerp(bend, t).lerp(bend.lerp(b, t), t);
    };
    for (int i = 1; i < steps; i += 2) canvas.line(at(i), at(i + 1), COLOUR.with_alpha(0.55f * strength), 1.4f);
    draw_mouth(canvas, a, time, strength);
    draw_mouth(canvas, b, time, strength);
}

}

void draw_wormholes(Canvas& canvas, const Chart& chart) {
    for (const Chart::Wormhole& hole : chart.wormholes) {
        if (!chart.has(hole.a) || !chart.has(hole.b) || !chart.on_view(hole.a)) continue;
        draw_one(canvas, chart.place(hole.a), chart.place(hole.b), chart.time, hole.stable ? 1 : 0.6f);
    }
}
