// Strokes that several layers of the system map share.
#pragma once
#include "platform/canvas/Canvas.h"

// A line cut into equal pieces, of which every other one is drawn.
inline void draw_pieces(Canvas& canvas, Vec2 from, Vec2 to, int pieces, const Colour& colour) {
    for (int i = 0; i < pieces; i += 2)
        canvas.line(from.lerp(to, float(i) / float(pieces)), from.lerp(to, float(i + 1) / float(pieces)), colour);
}
