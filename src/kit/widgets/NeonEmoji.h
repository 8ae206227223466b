// The game's own emoji: 149 small pictures of neon strokes, each in one accent colour, most of them moving a little.
// Their ids name icons everywhere, in chat messages too. A painted picture of the same id takes the strokes' place.
#pragma once
#include "kit/Strokes.h"
#include "platform/canvas/Canvas.h"

namespace NeonEmoji {

const List& ids();                                     // in the order of the picker
bool has(const Text& id);
Colour accent(const Text& id);
void draw(Canvas& canvas, const Text& id, const Rect& rect, double time = 0, bool animate = true, float glow = 1);
List strokes(const Text& id);

}
