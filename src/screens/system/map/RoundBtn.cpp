/*
 * Draws the button in layers from its area and state, halo first and text last; hovering brightens
 * rim and halo, holding tints the disc.
 */
#include "screens/system/map/RoundBtn.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Type.h"

void RoundBtn::draw(Canvas& canvas) {
    const Vec2 center = area().center();
    const Colour accent = palette::NEON_BLUE;
    const bool over = hover() > 0;
    const float radius = std::min(width(), height()) / 2 - 1;
    for (float ring : {2.0f, 1.0f}) canvas.circle(center, radius + 1.8f * ring, accent.with_alpha((over ? 0.16f : 0.08f) / ring), 2);
    canvas.disc(center, radius, {0.012f, 0.022f, 0.055f, 0.9f});
    if (held()) canvas.disc(center, radius, accent.with_alpha(0.22f));
    const Colour edge = over ? accent.mix_rgb(palette::CYAN, 0.4f) : accent;
    canvas.circle(center, radius - 0.5f, edge.with_alpha(over ? 0.85f : 0.55f), 1.3f);

    // A button 40 wide and high has radius 19: a single character gets size 17, longer text would
    // get 10 and is raised to 11.
    const float size = clamp(std::round(radius * (text::length(text()) > 1 ? 0.5f : 0.9f)), 11.0f, 24.0f);
    canvas.text(UiKit::FONT_BOLD, {0, center.y + 0.36f * size}, text(), size, palette::WHITE, Align::Center, width());
}
