// A compact chip for one value: a dot or an icon, a leading text, the value, a trailing text. It can be pressed when
// something is connected to it.
#pragma once
#include "base/palette.h"
#include "platform/tree/Node.h"

class ValueChip : public Fluent<ValueChip> {
public:
    struct Content {
        Text prefix, value, caption, icon;
        Colour dot = {0, 0, 0, 0};                     // none while clear
        Colour edge = palette::NEON_BLUE, value_colour = palette::WHITE, caption_colour = palette::MUTED;
        int segments = 0, lit = 0;                     // blocks behind the texts
        float size = 13, glow = 0;
        bool mono = true;
        double progress = -1;                          // a thin line along the bottom, from 0 on
        friend bool operator==(const Content&, const Content&) = default;
    };

    ValueChip();
    explicit ValueChip(const Content& content);

    ValueChip& content(const Content& content);
    const Content& content() const { return content_; }
    ValueChip& clickable(bool clickable);
    ValueChip& widest(float width) { return refit_with(widest_, width); } // a longer text is cut

    Signal<> pressed;

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;

private:
    float text_width() const;

    Content content_;
    bool clickable_ = false;
    float widest_ = 0;
};
