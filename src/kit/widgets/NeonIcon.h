// Line icons in any colour: those of the table, words that stand for them, and the strokes of every emoji.
// As a widget it shows one, whose glow may breathe.
#pragma once
#include "base/palette.h"
#include "kit/Strokes.h"
#include "platform/tree/Node.h"

class NeonIcon : public Fluent<NeonIcon> {
public:
    static Text resolve(const Text& id);               // what is drawn for it; "" when there is nothing
    static bool has(const Text& id) { return !resolve(id).empty(); }
    static List ids();                                 // its own, without those words
    static const StrokeShape& shape(const Text& id);
    static void draw_icon(Canvas& canvas, const Text& id, const Rect& rect, const Colour& colour, float glow = 1);
    static Colour status_color(std::string_view status);   // of words like "ok", "busy", "error"
    static bool narrow(const Node& node);              // its window is no wider than 420
    static List validate();

    explicit NeonIcon(const Text& icon = "dot", const Colour& colour = palette::CYAN, float size = 18);

    NeonIcon& icon(const Text& id) { return redraw_with(icon_, id); }
    NeonIcon& colour(const Colour& colour) { return redraw_with(colour_, colour); }
    NeonIcon& glow(float glow) { return redraw_with(glow_, glow); }
    NeonIcon& pulse(bool pulse) { steps(pulse); return redraw_with(pulse_, pulse); }

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;

private:
    Text icon_;
    Colour colour_;
    float glow_ = 1;
    bool pulse_ = false;
    double time_ = 0;
};

// An icon and a short text in its colour.
class IconTag : public Fluent<IconTag> {
public:
    explicit IconTag(const Text& icon = "dot", const Text& text = {}, const Colour& colour = palette::CYAN, float size = 13,
                     bool mono = false);
    static Text status_icon(std::string_view status);
    static Owned<IconTag> status(std::string_view status, const Text& text, const Text& icon = {}, float size = 13);

    IconTag& icon(const Text& id) { return redraw_with(icon_, id); }
    IconTag& text(const Text& text);
    IconTag& colour(const Colour& colour) { return redraw_with(colour_, colour); }
    IconTag& dim(bool dim) { return redraw_with(dim_, dim); }

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    Font font() const;

    Text icon_, text_;
    Colour colour_;
    float size_;
    bool mono_, dim_ = false;
};

// An icon and how many there are; "99+" from a hundred on.
class IconCounter : public Fluent<IconCounter> {
public:
    explicit IconCounter(const Text& icon = "dot", int64_t count = 0, const Colour& colour = palette::CYAN, float size = 12);

    IconCounter& count(int64_t count);
    IconCounter& text_override(const Text& text) { return refit_with(override_, text); }
    IconCounter& colour(const Colour& colour) { return redraw_with(colour_, colour); }
    IconCounter& hide_zero(bool hide) { hide_zero_ = hide; return *this; } // from the next change on
    Text shown_text() const;

protected:
    float content_width() override;
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    Text icon_, override_;
    int64_t count_;
    Colour colour_;
    float size_;
    bool hide_zero_ = false;
};
