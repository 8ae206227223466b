#include "screens/tutorial/SignButton.h"

void SignButton::draw(Canvas& canvas) {
    float strength = !enabled() ? 0 : held() ? 0.34f : hovered() ? 0.22f : 0.1f;
    Colour colour = enabled() ? palette::CYAN : palette::MUTED.with_alpha(0.35f);
    auto outline = UiKit::chamfer(area().grown(-1), 0.2f * width());
    canvas.polygon(outline, palette::NEON_BLUE.with_alpha(strength));
    if (hovered() && enabled()) canvas.polyline(outline, palette::NEON_BLUE.with_alpha(0.7f), 1, true);

    Vec2 center = area().center();
    float arm = 0.17f * width(), stroke = std::max(1.5f, 0.07f * width());
    if (sign_ == Hide) return canvas.line(center - Vec2{1.2f * arm, 0}, center + Vec2{1.2f * arm, 0}, colour, stroke);

    Vec2 tip = sign_ == Previous ? Vec2{-1, 0} : sign_ == Next ? Vec2{1, 0} : sign_ == More ? Vec2{0, 1} : Vec2{0, -1};
    Vec2 side = {tip.y, tip.x};
    const Vec2 chevron[] = {center - tip * (arm / 2) - side * arm, center + tip * (arm / 2), center - tip * (arm / 2) + side * arm};
    canvas.polyline(chevron, colour, stroke);
}
