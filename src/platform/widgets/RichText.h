// Running text with [b]bold[/b], [color=#rrggbb]colours[/color] and [url=name]links[/url]. Unknown marks are shown as text.
#pragma once
#include "platform/widgets/Label.h"

class RichText : public Fluent<RichText> {
public:
    explicit RichText(const Text& text = {});

    static Text escape(std::string_view text);         // for names and texts of other players

    RichText& text(const Text& text);
    const Text& text() const { return text_; }
    Text plain() const { return plain_; }
    RichText& style(const TextStyle& style) { style_ = style; read(); content_changed(); redraw(); return *this; }
    RichText& text_align(Align x) { return redraw_with(align_, x); }

    Signal<Text> link_pressed;

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;

private:
    // What shares one look. `from` and `to` are places in the plain text.
    struct Piece {
        size_t from = 0, to = 0;
        bool bold = false;
        Colour colour;
        Text link;
    };
    struct Run {
        Rect rect;
        float baseline = 0;
        Text text;
        const Piece* piece = nullptr;
    };

    void read();
    std::vector<Run> runs(float width) const;
    Font broken_font() const;
    Font font_of(const Piece& piece) const;
    const Run* link_at(const std::vector<Run>& runs, Vec2 point) const;

    Text text_;
    TextStyle style_;
    Align align_ = Align::Begin;
    std::string plain_;
    std::vector<Piece> pieces_;
    bool any_bold_ = false;
};
