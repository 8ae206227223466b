#include "kit/widgets/ScreenTransition.h"

#include "base/numbers.h"
#include "kit/Shapes.h"
#include "platform/tree/Stage.h"

namespace {

constexpr int ORDER = 100, FIRST_FRAME = 2;            // the game has not been seen before that one
constexpr float TRAIL = 90, OUTSIDE = 4;

}

void ScreenTransition::play(Node& host, const Colour& accent, double seconds) {
    if (!host.in_tree() || stage().frames() < FIRST_FRAME) return;

    for (ScreenTransition* last : host.children<ScreenTransition>()) last->free();
    auto& sweep = host.add<ScreenTransition>(accent);
    auto follow = [&sweep](float progress) {
        sweep.progress_ = progress;
        sweep.redraw();
    };
    sweep.animate().run(0, 1, seconds, follow).ease(Ease::SineInOut).done([&sweep] { sweep.free(); });
}

ScreenTransition::ScreenTransition(const Colour& accent) : accent_(accent) {
    name("ScreenTransition").pointer(Pointer::Ignore).order(ORDER).cover();
}

void ScreenTransition::draw(Canvas& canvas) {
    const float w = width(), y = (height() + 2 * OUTSIDE) * progress_ - OUTSIDE, light = std::sin(float(PI) * progress_);
    if (y > 0) {
        const float top = std::max(y - TRAIL, 0.0f);
        const Vec2 trail[] = {{0, top}, {w, top}, {w, y}, {0, y}};
        const Colour clear = accent_.with_alpha(0), lit = accent_.with_alpha(0.1f * light), colours[] = {clear, clear, lit, lit};
        canvas.polygon(trail, colours);
    }
    UiKit::draw_glow_line(canvas, {0, y}, {w, y}, accent_.with_alpha(0.9f * light), 2, 1.4f * light);
    canvas.line({0, y}, {w, y}, palette::WHITE.with_alpha(0.7f * light));

    const Colour bracket = palette::WHITE.with_alpha(0.9f * light);
    const Vec2 left[] = {{0, y}, {28, y}, {34, y - 6}}, right[] = {{w, y}, {w - 28, y}, {w - 34, y + 6}};
    canvas.polyline(left, bracket, 3);
    canvas.polyline(right, bracket, 3);
}
