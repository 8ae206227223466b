#include "screens/colony/cards/MiniStat.h"

#include "base/numbers.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/widgets/NeonEmoji.h"

namespace {

constexpr float GAP = 8, QUARTER = float(PI / 2);

float ring() { return UiKit::readable(28); }
float value_size() { return UiKit::readable(15); }
float caption_size() { return UiKit::readable(11); }

}


MiniStat::MiniStat(const Content& content) : content_(content) { pointer(Pointer::Pass); }

Colour MiniStat::state() const { return content_.warns ? palette::ORANGE : content_.muted ? palette::MUTED : palette::NEON_BLUE; }

float MiniStat::content_width() {
    return ring() + 3 * GAP + std::max(UiKit::FONT_MONO.width(content_.value, value_size()),
                                       UiKit::FONT_REGULAR.width(content_.caption, caption_size()));
}

float MiniStat::content_height(float) { return ring() + 12; }

void MiniStat::draw(Canvas& canvas) {
    StyleBox box;
    box.fill = palette::GRAPHITE_2.with_alpha(0.7f);
    box.border = palette::LINE.with_alpha(0.9f);
    canvas.box(box.all_borders(1).all_radii(9), area());

    const float wide = ring();
    const Vec2 middle = {GAP + wide / 2, height() / 2};
    const bool has_ring = content_.ratio >= 0;
    if (has_ring) {
        const float end = float(TAU * clamp(content_.ratio, 0.0, 1.0)) - QUARTER, radius = wide / 2 - 2;
        canvas.circle(middle, radius, state().with_alpha(0.18f), 2);
        if (!content_.muted) canvas.arc(middle, radius, -QUARTER, end, state().with_alpha(0.25f), 5);
        canvas.arc(middle, radius, -QUARTER, end, state(), 2);
    }
    const float icon = wide * (has_ring ? 0.62f : 0.92f);
    NeonEmoji::draw(canvas, content_.icon, {middle.x - icon / 2, middle.y - icon / 2, icon, icon}, 0, false, content_.muted ? 0.3f : 0.8f);

    const Colour value = content_.warns || content_.muted ? state() : palette::WHITE;
    const float left = wide + 2 * GAP;
    canvas.text(UiKit::FONT_MONO, {left, height() / 2 - 1}, content_.value.view(), value_size(), value);
    canvas.text(UiKit::FONT_REGULAR, {left, height() / 2 + caption_size() + 2}, content_.caption.view(), caption_size(), palette::MUTED);
}
