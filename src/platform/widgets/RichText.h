// Running text with [b]bold[/b], [color=#rrggbb]colours[/color] and [url=name]links[/url]. Unknown marks are shown as text.
#pragma once
#include "platform/widgets/Label.h"

class RichText : public Fluent<RichText> {
public:
    explicit RichText(const Text& text = {}) : text_(text) {}

    static Text escape(std::string_view text);         // for names and texts of other players

    RichText& text(const Text& text);
    const Text& text() const { return text_; }
    Text plain() const;
    RichText& style(const TextStyle& style);
    RichText& text_align(Align x);

    Signal<Text> link_pressed;

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;

private:
    struct Piece;
    Text text_;
    TextStyle style_;
    Align align_ = Align::Begin;
    std::shared_ptr<std::vector<Piece>> pieces_;
};
