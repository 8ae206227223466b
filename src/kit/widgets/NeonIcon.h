// The icon of every screen: the painted picture of its id, else its lines, in their own colours unless one is given.
// Its functions draw the lines alone: those of the table, words that stand for them, and the strokes of every emoji.
#pragma once
#include "base/palette.h"
#include "kit/Strokes.h"
#include "kit/Motion.h"

class NeonIcon : public Fluent<NeonIcon> {
public:
    static Text resolve(const Text& id);               // what is drawn for it; "" when there is nothing
    static bool has(const Text& id) { return !resolve(id).empty(); }
    static List ids();                                 // its own, without those words
    static const StrokeShape& shape(const Text& id);
    static void draw_icon(Canvas& canvas, const Text& id, const Rect& rect, const Colour& colour, float glow = 1);
    static bool narrow(const Node& node);              // its window is no wider than 420

    explicit NeonIcon(const Text& icon = "star", float size = 24);

    const Text& icon() const { return icon_; }
    NeonIcon& icon(const Text& id);
    NeonIcon& colour(const Colour& colour) { return redraw_with(colour_, colour); }            // of lines and ring
    NeonIcon& ring(bool ring = true) { return redraw_with(ring_, ring); }
    NeonIcon& dim(bool dim) { return redraw_with(dim_, dim); }
    NeonIcon& animated(bool animated = true);          // lines that can move do so

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;

private:
    void settle();

    Text icon_;
    Texture picture_;
    Colour colour_ = {0, 0, 0, 0};
    bool ring_ = false, dim_ = false, animated_ = false;
    UiKit::OrnamentTime time_;
};
