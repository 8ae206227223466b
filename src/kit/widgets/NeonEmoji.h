// The game's own emoji: 149 small pictures of neon strokes, each in one accent colour, most of them moving a little.
// Their ids name icons everywhere, in chat messages too. A painted picture of the same id takes the strokes' place.
#pragma once
#include "kit/Strokes.h"
#include "platform/canvas/Canvas.h"
#include "platform/tree/Node.h"

namespace NeonEmoji {

const List& ids();                                     // in the order of the picker
bool has(const Text& id);
Colour accent(const Text& id);
bool is_image(const Text& id);                         // there is a painted one, loaded or not
void draw(Canvas& canvas, const Text& id, const Rect& rect, double time = 0, bool animate = true, float glow = 1);
List strokes(const Text& id);
List validate();                                       // what is wrong with the table; empty when it is sound

}

// Shows one emoji and keeps it moving.
class NeonEmojiIcon : public Fluent<NeonEmojiIcon> {
public:
    explicit NeonEmojiIcon(const Text& emoji = "star", float size = 28, bool animate = true);

    const Text& emoji() const { return emoji_; }
    NeonEmojiIcon& emoji(const Text& id) { emoji_ = id; settle(); redraw(); return *this; }
    NeonEmojiIcon& animated(bool animate) { animate_ = animate; settle(); redraw(); return *this; }
    NeonEmojiIcon& glow(float glow) { return redraw_with(glow_, glow); }

protected:
    void draw(Canvas& canvas) override;
    void step(double dt) override;

private:
    void settle();

    Text emoji_;
    bool animate_;
    float glow_ = 1;
    double time_ = 0, waited_ = 0;
};
