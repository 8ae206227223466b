#include "screens/research/ScrollFade.h"

namespace {

constexpr float DEEP = 26, FULL_AFTER = 30;            // units; the shade is whole once so much lies beyond the edge
constexpr Colour NIGHT = {0.02f, 0.03f, 0.06f};

void draw_band(Canvas& canvas, const Rect& band, float above, float below) {
    Vec2 corners[] = {band.position(), {band.right(), band.y}, band.end(), {band.x, band.bottom()}};
    Colour top = NIGHT.with_alpha(above), foot = NIGHT.with_alpha(below), colours[] = {top, top, foot, foot};
    canvas.polygon(corners, colours);
}

}

void ScrollFade::draw(Canvas& canvas) {
    if (!scroll_ || !TextScale::now().phone()) return;

    float most = scroll_->furthest().y, at = scroll_->value().y;
    if (most <= 1) return;
    if (at < most - 1) draw_band(canvas, {0, height() - DEEP, width(), DEEP}, 0, 0.92f * std::min((most - at) / FULL_AFTER, 1.0f));
    if (at > 1) draw_band(canvas, {0, 0, width(), DEEP * 0.6f}, 0.8f * std::min(at / FULL_AFTER, 1.0f), 0);
}
