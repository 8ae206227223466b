#include "kit/widgets/NeonTab.h"

#include "base/text.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/widgets/NeonIcon.h"

namespace {

constexpr float PAD = 12, GAP = 6;
constexpr Colour BODY = Colour::hex(0x0d1e32);

float middle_baseline(const Font& font, float size, float height) {
    return (height - font.line_height(size)) / 2 + font.ascent(size);
}

}

NeonTab::NeonTab(const Text& icon, const Text& label, const Text& count) : icon_(icon), label_(label), count_(count) {
    bare();
    accessible(all_text());
}

Text NeonTab::all_text() const { return text::trim(fmt("%s %s", label_, count_)); }

void NeonTab::refit() {
    accessible(all_text());
    content_changed();
    redraw();
}

NeonTab& NeonTab::label(const Text& label) {
    if (label != label_) label_ = label, refit();
    return *this;
}

NeonTab& NeonTab::count(const Text& count) {
    if (count != count_) count_ = count, refit();
    return *this;
}

NeonTab& NeonTab::look(float font_size, float cut, float least_height) {
    font_size_ = font_size;
    cut_ = cut;
    least_height_ = least_height;
    refit();
    return *this;
}

NeonTab& NeonTab::active(bool active) {
    if (active == active_) return *this;

    active_ = active;
    underline();
    return *this;
}

void NeonTab::build() {
    toggled.connect(this, [this] { underline(); });
    check_narrow();
}

void NeonTab::notified(Notice notice) {
    Button::notified(notice);
    if (notice == Notice::WindowResized) check_narrow();
}

void NeonTab::check_narrow() {
    bool icon_only = !icon_.empty() && NeonIcon::narrow(*this);
    if (icon_only == icon_only_) return;

    icon_only_ = icon_only;
    refit();
}

// Grows in below a tab that was just chosen.
void NeonTab::underline() {
    growing_.stop();
    grown_ = 1;
    redraw();
    if (!chosen() || !in_tree() || !visible_in_tree() || UiKit::reduce_motion()) return;

    growing_ = animate();
    growing_.run(0.35f, 1, 0.14, [this](float value) {
        grown_ = value;
        redraw();
    }).ease(Ease::QuadOut);
}

Text NeonTab::tooltip_at(Vec2 point) const { return icon_only_ ? all_text() : Button::tooltip_at(point); }

float NeonTab::text_width() const {
    float width = 0;
    int parts = 0;
    auto add = [&](bool shown, float part) {
        if (!shown) return;
        width += part;
        ++parts;
    };
    add(!icon_.empty(), font_size_ + 4);
    add(!icon_only_ && !label_.empty(), UiKit::FONT_DISPLAY.width(label_, font_size_));
    add(!icon_only_ && !count_.empty(), UiKit::FONT_MONO.width(count_, font_size_ - 1));
    return std::ceil(2 * PAD + width + GAP * float(std::max(parts - 1, 0)));
}

float NeonTab::content_width() { return UiKit::for_thumb(text_width()); }

float NeonTab::content_height(float) { return UiKit::for_thumb(std::max(least_height_, font_size_ + 14)); }

void NeonTab::draw(Canvas& canvas) {
    bool on = chosen(), over = hovered();
    float strength = dim_ && !on ? 0.45f : 1;
    Rect frame = area().grown(-1);

    Colour fill = BODY.mix(accent_, on ? 0.26f : over ? 0.15f : 0.04f);
    Colour edge = on ? accent_ : over ? accent_.with_alpha(0.6f) : palette::LINE.with_alpha(0.95f);
    UiKit::draw_bevel_box(canvas, frame, fill, edge.faded(strength), cut_, on ? 1.3f : 1, on ? 0.8f : 0, UiKit::CUT_DIAG);
    if (on) {
        float half = 0.2f * width() * grown_, y = height() - 3;
        canvas.line({width() / 2 - half, y}, {width() / 2 + half, y}, accent_, 2);
    }
    if (has_focus()) canvas.polyline(UiKit::bevel(frame.grown(-3), cut_, UiKit::CUT_DIAG), palette::WHITE, 1, true);

    float x = (width() - text_width()) / 2 + PAD;
    if (!icon_.empty()) {
        float side = font_size_ + 4;
        Colour colour = on ? accent_ : palette::MUTED.with_alpha(strength);
        NeonIcon::draw_icon(canvas, icon_, {x, (height() - side) / 2, side, side}, colour, on ? 0.8f : 0);
        x += side + GAP;
    }
    if (icon_only_) return;

    Colour text = on ? palette::WHITE : over ? palette::MUTED.mix(accent_, 0.35f) : palette::MUTED;
    if (!label_.empty()) {
        Vec2 at = {x, middle_baseline(UiKit::FONT_DISPLAY, font_size_, height())};
        x += canvas.text(UiKit::FONT_DISPLAY, at, label_, font_size_, text.with_alpha(strength)) + GAP;
    }
    Vec2 at = {x, middle_baseline(UiKit::FONT_MONO, font_size_ - 1, height())};
    canvas.text(UiKit::FONT_MONO, at, count_, font_size_ - 1, (on ? palette::CYAN : palette::MUTED).with_alpha(strength));
}
