#include "screens/shop/Chronometer.h"

#include "base/numbers.h"

using HubKit::u;

namespace {

constexpr int SEGMENTS = 32, LONG_ONE = 4;
constexpr float LARGEST = 30, SMALLEST = 15;

}

void Chronometer::display(const Text& before, const Text& after, double share) {
    const float lit = float(clamp(share, 0.0, 1.0));
    if (before == before_ && after == after_ && lit == share_) return;

    before_ = before;
    after_ = after;
    share_ = lit;
    redraw();
}

void Chronometer::flash() {
    if (UiKit::reduce_motion()) return;

    sweep_.stop();
    sweep_ = animate().run(0, 1, 0.4, [this](float at) {
        light_ = at < 1 ? at : -1;
        redraw();
    });
}

void Chronometer::draw(Canvas& canvas) {
    HubKit::glass(canvas, area().grown(-0.5f), 0.12f);
    const float middle = width() / 2;
    draw_time(canvas, before_, u(10), HubKit::TEXT_SOFT);
    draw_time(canvas, after_, middle + u(14), share_ > 0 ? palette::CYAN : palette::WHITE);
    HubKit::draw_centered(canvas, UiKit::FONT_REGULAR, {middle, u(32)}, "→", HubKit::fs(18), palette::MUTED);

    const float edge = u(12), step = (width() - 2 * edge) / SEGMENTS, foot = height() - u(12);
    for (int i = 0; i < SEGMENTS; ++i) {
        const float at = float(i) / SEGMENTS, high = u(i % LONG_ONE ? 9 : 15), x = edge + (float(i) + 0.5f) * step;
        const float near = light_ < 0 ? 0 : std::max(0.0f, 1 - 6 * std::fabs(at - light_));
        const Colour colour = at < share_ ? palette::CYAN : palette::LINE;
        canvas.line({x, foot - high}, {x, foot}, colour.mix(palette::WHITE, near), u(2.4));
    }
}

void Chronometer::draw_time(Canvas& canvas, const Text& time, float left, const Colour& colour) const {
    const float room = width() / 2 - u(24);
    const float size = HubKit::fit_size(UiKit::FONT_MONO, time, HubKit::fs(LARGEST), room, HubKit::fs(SMALLEST));
    HubKit::draw_centered(canvas, UiKit::FONT_MONO, {left + room / 2, u(32)}, time, size, colour);
}
