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
