#include "kit/widgets/SysChip.h"

#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/resources/ResourceChip.h"
#include "kit/widgets/NeonIcon.h"

namespace {

constexpr float LETTERS = 14, ICON = 16, PADDING = 24;

}

SysChip::SysChip(const Text& text, const Colour& accent, const Text& emoji) : text_(text), emoji_(emoji), accent_(accent) {
    pointer(Pointer::Ignore);
}

SysChip& SysChip::text(const Text& text) {
    if (text == text_) return *this;

    text_ = text;
    content_changed();
    redraw();
    return *this;
}

float SysChip::font_size() const { return std::max(LETTERS, UiKit::font_size(UiKit::Role::Body)); }

// On phones it grows with the text.
float SysChip::icon_size() const { return std::round(ICON * font_size() / LETTERS); }

float SysChip::content_width() {
    return std::ceil(UiKit::FONT_BOLD.width(text_, font_size()) + PADDING * font_size() / LETTERS) + (emoji_.empty() ? 0 : icon_size() + 4);
}

float SysChip::content_height(float) { return std::max(28.0f, 2 * font_size()); }

void SysChip::draw(Canvas& canvas) {
    Rect frame = area().grown(-1);
    auto outline = UiKit::bevel(frame, 6, UiKit::CUT_DIAG);
    canvas.polygon(outline, palette::GRAPHITE.with_alpha(0.96f));
    canvas.polygon(outline, accent_.with_alpha(0.1f));
    canvas.polyline(outline, accent_.with_alpha(0.55f), 1, true);
    const Font& font = UiKit::FONT_BOLD;
    float size = font_size(), tick = size / LETTERS;
    canvas.rect({3 * tick, height() / 2 - 4 * tick, 2 * tick, 8 * tick}, accent_);

    float side = icon_size(), icon = emoji_.empty() ? 0 : side + 4;
    float x = (width() - font.width(text_, size) - icon) / 2 + 1;
    Rect place = {x, (height() - side) / 2, side, side};
    if (icon > 0 && !ResourceChip::draw_sample(canvas, emoji_, place)) NeonIcon::draw_icon(canvas, emoji_, place, accent_);
    float baseline = (height() - font.line_height(size)) / 2 + font.ascent(size);
    canvas.text(font, {x + icon, baseline}, text_, size, accent_.mix(palette::WHITE, 0.25f));
}
