#include "platform/widgets/Label.h"

#include "base/numbers.h"
#include "base/text.h"

Label& Label::text(const Text& text) {
    if (text == text_) return *this;

    text_ = text;
    broken_at_ = -1;
    content_changed();
    redraw();
    return *this;
}

Label& Label::style(const TextStyle& style) {
    bool other_size = !(style.font == style_.font) || style.size != style_.size;
    style_ = style;
    if (other_size) {
        broken_at_ = -1;
        content_changed();
    }
    redraw();
    return *this;
}

Label& Label::font(const Font& font) {
    TextStyle style = style_;
    style.font = font;
    return this->style(style);
}

Label& Label::font_size(float size) {
    TextStyle style = style_;
    style.size = size;
    return this->style(style);
}

Label& Label::colour(const Colour& colour) {
    if (colour == style_.colour) return *this;

    style_.colour = colour;
    redraw();
    return *this;
}

Label& Label::text_align(Align x, Align y) {
    x_ = x;
    y_ = y;
    redraw();
    return *this;
}

Label& Label::shown_share(float share) {
    if (share == shown_) return *this;

    shown_ = share;
    redraw();
    return *this;
}

int Label::line_count() { return int(lines(width()).lines.size()); }

// Broken once for each width; measuring and drawing ask for the same one in turn.
const TextLines& Label::lines(float width) {
    float room = wrap_ == Wrap::Words || shorten_ ? std::max(width, 1.0f) : 0;
    if (room == broken_at_ && measures_ == text_measures()) return broken_;

    broken_at_ = room;
    measures_ = text_measures();
    if (wrap_ == Wrap::None && shorten_) {
        Text cut = ::shorten(style_.font, style_.size, text_, room);
        broken_ = break_text(style_.font, style_.size, cut, 0, at_most_);
    } else {
        broken_ = break_text(style_.font, style_.size, text_, room, at_most_);
    }
    return broken_;
}

float Label::content_width() {
    if (wrap_ == Wrap::Words || shorten_) return 0;
    return std::ceil(lines(0).width);
}

float Label::content_height(float width) {
    size_t count = std::max<size_t>(1, lines(width).lines.size());
    return std::ceil(float(count) * style_.font.line_height(style_.size) + float(count - 1) * spacing_);
}

void Label::draw(Canvas& canvas) {
    const TextLines& broken = lines(width());
    const Font& font = style_.font;
    float pitch = font.line_height(style_.size) + spacing_;
    float spare = height() - (pitch * float(broken.lines.size()) - spacing_);
    float top = y_ == Align::Begin ? 0 : y_ == Align::End ? spare : spare / 2;

    int64_t left = -1;
    if (shown_ < 1) left = int64_t(std::ceil(double(text::length(text_)) * double(shown_)));

    // All outlines and glows first: a neighbour's would darken the letters.
    for (int pass = 0; pass < 2; ++pass) {
        float baseline = top + font.ascent(style_.size);
        int64_t characters = left;
        for (const Text& line : broken.lines) {
            Text shown = characters < 0 ? line : text::cut(line, 0, characters);
            if (characters >= 0) characters = std::max<int64_t>(0, characters - int64_t(text::length(line)));
            // A line that is not yet complete keeps the place it will have.
            float indent = x_ == Align::Begin ? 0 : (width() - font.width(line, style_.size)) / (x_ == Align::End ? 1.0f : 2.0f);
            Vec2 at = {indent, baseline};
            if (pass == 1) canvas.text(font, at, shown, style_.size, style_.colour);
            else if (style_.glow_size > 0) canvas.text_glow(font, at, shown, style_.size, style_.glow_size, style_.glow);
            if (pass == 0 && style_.outline_size > 0) {
                canvas.text_outline(font, at, shown, style_.size, style_.outline_size, style_.outline);
            }
            baseline += pitch;
        }
    }
}

