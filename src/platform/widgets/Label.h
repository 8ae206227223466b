// A text that is read. It breaks into lines when told to and then grows as high as it needs.
#pragma once
#include "platform/tree/Node.h"

enum class Wrap : unsigned char { None, Words };

struct TextStyle {
    Font font;
    float size = 14;
    Colour colour = {1, 1, 1, 1};
    Colour outline = {0, 0, 0, 0};
    float outline_size = 0;
    Colour glow = {0, 0, 0, 0};
    float glow_size = 0;
};

class Label : public Fluent<Label> {
public:
    explicit Label(const Text& text = {}) : text_(text) { pointer(Pointer::Ignore); }

    const Text& text() const { return text_; }
    Label& text(const Text& text);                     // the same text costs nothing
    Label& style(const TextStyle& style);
    const TextStyle& style() const { return style_; }
    Label& font(const Font& font);
    Label& font_size(float size);
    Label& colour(const Colour& colour);

    Label& wrap(Wrap wrap = Wrap::Words) { broken_at_ = -1; return refit_with(wrap_, wrap); }
    Label& shorten(bool shorten = true) { broken_at_ = -1; return refit_with(shorten_, shorten); } // "…" instead of asking for more room
    Label& lines_at_most(int lines) { broken_at_ = -1; return refit_with(at_most_, lines); }
    Label& line_spacing(float extra) { return refit_with(spacing_, extra); } // -3 to 4
    Label& text_align(Align x, Align y = Align::Center);
    Label& shown_share(float share);                   // of the characters, for texts that appear as they are spoken
    int line_count();

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    const TextLines& lines(float width);

    Text text_;
    TextStyle style_;
    Wrap wrap_ = Wrap::None;
    bool shorten_ = false;
    int at_most_ = 0;
    float spacing_ = 0, shown_ = 1;
    Align x_ = Align::Begin, y_ = Align::Center;
    TextLines broken_;
    float broken_at_ = -1;
    int measures_ = 0;                                 // of the letters, when the lines were broken
};
