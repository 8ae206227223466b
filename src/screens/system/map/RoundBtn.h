// A circular button with a short text, for maps.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class RoundBtn : public Fluent<RoundBtn> {
public:
    explicit RoundBtn(const Text& text = {}, const Colour& accent = palette::NEON_BLUE);

    Signal<> pressed;
    RoundBtn& text(const Text& text) { return redraw_with(text_, text); }

protected:
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    Text text_;
    Colour accent_;
    bool over_ = false, down_ = false;
};
