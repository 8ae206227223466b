#include "screens/system/map/RoundBtn.h"

#include "base/numbers.h"
#include "base/text.h"
#include "kit/Type.h"

RoundBtn::RoundBtn(const Text& text, const Colour& accent) : text_(text), accent_(accent) {
    pointer(Pointer::Stop);
    cursor(Cursor::Hand);
}

bool RoundBtn::input(const Event& event) {
    if (event.press(Mouse::Left)) {
        down_ = true;
    } else if (event.release(Mouse::Left)) {
        bool clicked = down_ && !event.cancelled && area().has(event.at);
        down_ = false;
        if (clicked) pressed();
    } else {
        return event.touch();
    }
    redraw();
    return true;
}

void RoundBtn::notified(Notice notice) {
    if (notice != Notice::PointerIn && notice != Notice::PointerOut) return;
    over_ = notice == Notice::PointerIn;
    if (!over_) down_ = false;
    redraw();
}

void RoundBtn::draw(Canvas& canvas) {
    const Vec2 center = area().center();
    const float radius = std::min(width(), height()) / 2 - 1;
    for (float ring : {2.0f, 1.0f}) canvas.circle(center, radius + 1.8f * ring, accent_.with_alpha((over_ ? 0.16f : 0.08f) / ring), 2);
    canvas.disc(center, radius, {0.012f, 0.022f, 0.055f, 0.9f});
    if (down_) canvas.disc(center, radius, accent_.with_alpha(0.22f));
    const Colour edge = over_ ? accent_.mix_rgb(palette::CYAN, 0.4f) : accent_;
    canvas.circle(center, radius - 0.5f, edge.with_alpha(over_ ? 0.85f : 0.55f), 1.3f);

    const float size = clamp(std::round(radius * (text::length(text_) > 1 ? 0.5f : 0.9f)), 11.0f, 24.0f);
    canvas.text(UiKit::FONT_BOLD, {0, center.y + 0.36f * size}, text_, size, palette::WHITE, Align::Center, width());
}
