// A word or two about one thing: an icon or a dot, a leading text, the value, a trailing text. It can be pressed when it
// was made clickable.
#pragma once
#include "base/palette.h"
#include "kit/widgets/TapWatch.h"
#include "platform/tree/Node.h"

#include <array>

class Chip : public Fluent<Chip> {
public:
    enum class Look : unsigned char { Plate, Glass, Bare };            // Glass and Bare are those of the headquarters

    struct Content {
        Text prefix, value, caption, icon;
        Colour dot = {0, 0, 0, 0};                     // none while clear
        Colour edge = palette::NEON_BLUE, value_colour = palette::WHITE, caption_colour = palette::MUTED;
        float size = 0, glow = 0;                      // size: of the value; that of running text unless told
        bool mono = true;
        double progress = -1;                          // a thin line along the bottom, from 0 on
        Look look = Look::Plate;
        bool dim = false;                              // there is nothing of it
        friend bool operator==(const Content&, const Content&) = default;
    };

    Chip();
    explicit Chip(const Content& content);
    Chip(const Text& text, const Colour& accent, const Text& icon = {}) : Chip(tinted(text, accent, icon)) {}
    static Content tinted(const Text& text, const Colour& accent, const Text& icon = {});      // all in one colour

    Chip& content(const Content& content);
    const Content& content() const { return content_; }
    Chip& value(const Text& value) { return refit_with(content_.value, value); }
    Chip& caption(const Text& caption) { return refit_with(content_.caption, caption); }
    Chip& clickable(bool clickable);
    Chip& widest(float width) { return refit_with(widest_, width); }           // a longer text is cut

    Signal<> pressed;

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;
    bool input(const Event& event) override;
    void notified(Notice notice) override;
    bool covers(Vec2 point) const override;            // a thumb may miss it a little

private:
    struct Room { float side, icon, after_icon, gap, height; };
    struct Part { const Text* text; Font font; float size; Colour colour; };
    Room room() const;
    std::array<Part, 3> parts() const;
    bool has_icon() const { return !content_.icon.empty(); }
    void draw_plate(Canvas& canvas) const;

    Content content_;
    Texture picture_;
    TapWatch tap_;
    bool clickable_ = false;
    float widest_ = 0;
};
