#include "kit/widgets/HoldButton.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/Shapes.h"
#include "kit/Type.h"

HoldButton::HoldButton(const Text& text, const Colour& accent, double seconds) : text_(text), accent_(accent), seconds_(seconds) {
    focus(Focus::All).cursor(Cursor::Hand).min_size(120, 44).accessible(text);
}

bool HoldButton::input(const Event& event) {
    bool key = event.kind == Event::KeyPress || event.kind == Event::KeyRelease;
    if (key && event.key != Keys::Enter && event.key != Keys::Space) return false;

    bool pressed = event.press(Mouse::Left) || (key && event.kind == Event::KeyPress && !event.repeat);
    bool released = event.release(Mouse::Left) || event.kind == Event::KeyRelease;
    if (pressed) down_ = fresh_ = true;
    if (released) down_ = fired_ = false;
    redraw();
    return true;
}

// It won't hear how a key is let go that was pressed here.
void HoldButton::notified(Notice notice) {
    if (notice != Notice::FocusOut) return;
    down_ = fired_ = false;
    redraw();
}

// The time before the press counts for nothing: a tap must never be enough, however slow the device.
void HoldButton::step(double dt) {
    if (std::exchange(fresh_, false)) return;
    double before = progress_;
    if (down_ && !fired_) progress_ = std::min(1.0, progress_ + dt / std::max(seconds_, 0.05));
    else progress_ = std::max(0.0, progress_ - 3 * dt);
    if (progress_ != before) redraw();
    if (progress_ < 1 || fired_) return;

    fired_ = true;
    held();
}

void HoldButton::draw(Canvas& canvas) {
    Rect frame = area().grown(-1);
    float p = float(progress_);
    const Colour accent = UiKit::is_cta(*this) ? palette::NEON_LIME : accent_;
    auto outline = UiKit::chamfer(frame, 12);
    canvas.polygon(outline, accent.with_alpha(0.1f + 0.1f * p));
    if (p > 0) canvas.polygon(UiKit::chamfer({frame.x, frame.y, frame.w * p, frame.h}, 12), accent.with_alpha(0.38f));
    canvas.polyline(outline, accent.with_alpha(has_focus() || down_ ? 0.9f : 0.65f), 1, true);

    const Font font = UiKit::font_tracked(UiKit::FONT_DISPLAY, 1.2f);
    float size = UiKit::font_size(UiKit::Role::Title), radius = 9, gap = 10;
    Text label = capitals(text_);
    float left = (width() - 2 * radius - gap - font.width(label, size)) / 2;
    Vec2 center = {left + radius, height() / 2};
    canvas.circle(center, radius, accent.with_alpha(0.3f), 2);
    float top = float(-PI / 2);
    if (p > 0) canvas.arc(center, radius, top, top + p * float(TAU), accent.mix(palette::WHITE, 0.3f), 2.5f);
    else canvas.disc(center, 2, accent.with_alpha(0.8f));
    canvas.text(font, {left + 2 * radius + gap, height() / 2 + 0.36f * size}, label, size, palette::WHITE);
}
