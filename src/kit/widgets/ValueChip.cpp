#include "kit/widgets/ValueChip.h"

#include "base/numbers.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/widgets/NeonIcon.h"

namespace {

constexpr float SIDE = 9, GAP = 6, DOT = 11, SEGMENT = 11, SEGMENT_GAP = 8;

const Font& value_font(const ValueChip::Content& content) { return content.mono ? UiKit::FONT_MONO : UiKit::FONT_BOLD; }

float caption_size(const ValueChip::Content& content) { return std::max(content.size - 1, 9.0f); }

void draw_segments(Canvas& canvas, Vec2 at, int count, int lit) {
    for (int i = 0; i < count; ++i) {
        Rect block = {at.x + SEGMENT * float(i), at.y - 3, 8, 6};
        if (i < lit) canvas.rect(block.grown(2), palette::CYAN.with_alpha(0.18f));
        canvas.rect(block, i < lit ? palette::CYAN : palette::LINE);
    }
}

void draw_progress(Canvas& canvas, const Rect& area, double progress) {
    Rect track = {8, area.h - 4, area.w - 16, 2};
    canvas.rect(track, palette::LINE.with_alpha(0.9f));
    track.w *= float(clamp(progress, 0.0, 1.0));
    canvas.rect(track, palette::CYAN);
}

}

ValueChip::ValueChip() : ValueChip(Content()) {}

ValueChip::ValueChip(const Content& content) : content_(content) { pointer(Pointer::Pass); }

ValueChip& ValueChip::content(const Content& content) {
    if (content == content_) return *this;

    content_ = content;
    content_changed();
    redraw();
    return *this;
}

ValueChip& ValueChip::clickable(bool clickable) {
    clickable_ = clickable;
    pointer(clickable ? Pointer::Stop : Pointer::Pass);
    cursor(clickable ? Cursor::Hand : Cursor::Arrow);
    return *this;
}

float ValueChip::text_width() const {
    const Content& c = content_;
    float width = 0;
    if (!c.prefix.empty()) width += UiKit::FONT_BOLD.width(c.prefix, c.size);
    if (!c.value.empty()) width += value_font(c).width(c.value, c.size) + (width > 0 ? GAP : 0);
    if (!c.caption.empty()) width += UiKit::FONT_REGULAR.width(c.caption, caption_size(c)) + (width > 0 ? GAP : 0);
    return width;
}

float ValueChip::content_width() {
    float width = 2 * SIDE + text_width();
    if (content_.dot.a > 0) width += DOT;
    if (!content_.icon.empty()) width += content_.size + 4;
    if (content_.segments > 0) width += SEGMENT_GAP + SEGMENT * float(content_.segments);
    return std::ceil(widest_ > 0 ? std::min(width, widest_) : width);
}

float ValueChip::content_height(float) { return std::ceil(1.95f * content_.size); }

void ValueChip::draw(Canvas& canvas) {
    const Content& c = content_;
    auto outline = UiKit::chamfer(area().grown(-0.5f), 9);
    canvas.polygon(outline, palette::GRAPHITE_3.lightened(clickable_ && hovered() ? 0.1f : 0).with_alpha(0.88f));
    if (c.glow > 0) UiKit::draw_glow_outline(canvas, outline, c.edge.with_alpha(0.6f), 1, 0.6f * c.glow, 2);
    else canvas.polyline(outline, c.edge.faded(0.42f), 1, true);

    float x = SIDE, middle = height() / 2;
    if (c.dot.a > 0) {
        canvas.disc({x + 3, middle}, 3, c.dot);
        x += DOT;
    }
    if (!c.icon.empty()) {
        NeonIcon::draw_icon(canvas, c.icon, {x, middle - c.size / 2, c.size, c.size}, c.edge, 0.7f);
        x += c.size + 4;
    }
    const float start = x;
    auto write = [&](const Font& font, const Text& text, float size, const Colour& colour) {
        if (text.empty()) return;
        if (x > start) x += GAP;
        float room = std::max(1.0f, width() - SIDE - x);
        float baseline = middle + (font.ascent(size) - font.descent(size)) / 2;
        canvas.text(font, {x, baseline}, shorten(font, size, text, room + 1), size, colour);
        x += font.width(text, size);
    };
    write(UiKit::FONT_BOLD, c.prefix, c.size, c.value.empty() ? palette::WHITE.with_alpha(0.9f) : palette::MUTED);
    write(value_font(c), c.value, c.size, c.value_colour);
    write(UiKit::FONT_REGULAR, c.caption, caption_size(c), c.caption_colour);
    if (c.segments > 0) draw_segments(canvas, {x + SEGMENT_GAP, middle}, c.segments, c.lit);
    if (c.progress >= 0) draw_progress(canvas, area(), c.progress);
}

bool ValueChip::input(const Event& event) {
    if (!clickable_) return false;
    if (event.release(Mouse::Left) && !event.cancelled && area().has(event.at)) pressed();
    return event.press(Mouse::Left) || event.release(Mouse::Left);
}

void ValueChip::notified(Notice notice) {
    if (clickable_ && (notice == Notice::PointerIn || notice == Notice::PointerOut)) redraw();
}
