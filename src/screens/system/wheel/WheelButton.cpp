#include "screens/system/wheel/WheelButton.h"

#include "base/numbers.h"
#include "kit/Type.h"
#include "kit/widgets/NeonIcon.h"

using namespace palette;

namespace {

// Two short traces of a circuit in the lower half.
void draw_traces(Canvas& canvas, Vec2 at, float radius, const Colour& colour) {
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 trace[] = {at + Vec2{side * 0.62f, 0.38f} * radius, at + Vec2{side * 0.42f, 0.58f} * radius,
                              at + Vec2{side * 0.16f, 0.58f} * radius};
        canvas.polyline(trace, colour, 1);
    }
}

}

void WheelButton::look(const Look& look) {
    if (look == look_) return;

    look_ = look;
    redraw();
}

void WheelButton::draw(Canvas& canvas) {
    Vec2 at = area().center();
    float radius = width() / 2 - 5, strength = look_.off ? 0 : look_.focused ? 1 : 0.4f;
    bool lit = look_.focused && !look_.off;
    for (int i = 3; i > 0 && strength > 0; --i) {
        canvas.circle(at, radius + 1.4f * float(i), look_.accent.with_alpha(0.16f * strength / float(i)), 2.4f);
    }
    canvas.disc(at, radius, GRAPHITE_2.with_alpha(0.86f));
    if (lit) canvas.disc(at, radius, look_.accent.with_alpha(0.16f));
    draw_traces(canvas, at, radius, look_.accent.with_alpha(look_.off ? 0.1f : 0.25f));

    Colour rim = look_.off ? MUTED.with_alpha(0.28f) : look_.accent.with_alpha(lit ? 1 : 0.7f);
    canvas.circle(at, radius, rim, lit ? 2.2f : 1.4f);
    canvas.arc(at, radius - 2, float(PI) * 1.1f, float(PI) * 1.45f, {1, 1, 1, 0.18f}, 1.2f);
    if (lit) canvas.arc(at, radius, float(PI) * 1.42f, float(PI) * 1.58f, LIME, 2.4f);
    draw_face(canvas);
    if (tap_.down() && hovered()) canvas.disc(at, radius, {1, 1, 1, 0.08f});
}

void WheelButton::draw_face(Canvas& canvas) const {
    Vec2 at = area().center();
    Colour ink = look_.off ? MUTED.with_alpha(0.7f) : NEON_BLUE.mix(CYAN, 0.55f).mix(WHITE, 0.25f);
    float half = width() / 4;
    if (!look_.icon.empty())
        NeonIcon::draw_icon(canvas, look_.icon, {at - Vec2{half, half}, {2 * half, 2 * half}}, ink, look_.off ? 0 : 0.8f);
    if (!look_.text.empty()) {
        float size = 0.3f * width();
        canvas.text(UiKit::FONT_BOLD, {0, at.y + 0.35f * size}, look_.text, size, ink, Align::Center, width());
    }
    float lock = 0.28f * width();
    if (look_.off) NeonIcon::draw_icon(canvas, "lock", {width() - lock - 2, height() - lock - 2, lock, lock}, MUTED, 0);
}

bool WheelButton::input(const Event& event) {
    if (event.kind == Event::Move && !event.emulated) pointed_at();
    if (TapWatch::hears(event)) redraw();
    if (tap_.tapped(event, covers(event.at))) pressed(event.emulated);
    return TapWatch::hears(event) || event.kind == Event::Move;
}

void WheelButton::notified(Notice notice) {
    if (notice == Notice::PointerOut) redraw();
}
