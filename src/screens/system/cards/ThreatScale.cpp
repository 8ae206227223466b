#include "screens/system/cards/ThreatScale.h"

#include "base/numbers.h"
#include "kit/Shapes.h"

namespace {

constexpr int WORST = 5;

}

ThreatScale::ThreatScale() {
    pointer(Pointer::Ignore).min_size(70, 14);
    steps(false);
}

ThreatScale& ThreatScale::level(int level) {
    steps(level >= WORST);
    return redraw_with(level_, clamp(level, 0, WORST));
}

void ThreatScale::step(double dt) {
    if (time_.passes(*this, dt)) redraw();
}

void ThreatScale::draw(Canvas& canvas) {
    const float wide = (width() - 12) / WORST;
    const Colour colour = palette::of_tier(std::max(level_, 1));
    for (int i = 0; i < WORST; ++i) {
        const float high = (0.5f + 0.1f * float(i)) * height();
        const auto pip = UiKit::chamfer({float(i) * (wide + 3), height() - high, wide, high}, 2.5f);
        const bool lit = i < level_;
        const float pulse = level_ == WORST && i == WORST - 1 ? 0.6f + 0.4f * float(std::cos(6 * time_)) : 1;
        canvas.polygon(pip, lit ? colour.with_alpha(0.85f * pulse) : palette::GRAPHITE_3);
        canvas.polyline(pip, lit ? palette::WHITE.with_alpha(0.35f * pulse) : palette::LINE.with_alpha(0.9f), 1, true);
    }
}
