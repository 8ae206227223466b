// Strokes and ways that several layers of the system map share.
#pragma once
#include "platform/canvas/Canvas.h"

inline float eased(float t) { return t * t * (3 - 2 * t); }                // from rest to rest

inline Vec2 on_bow(Vec2 from, Vec2 bend, Vec2 to, float t) { return from.lerp(bend, t).lerp(bend.lerp(to, t), t); }

// A line cut into equal pieces, of which every other one is drawn.
inline void draw_pieces(Canvas& canvas, Vec2 from, Vec2 to, int pieces, const Colour& colour) {
    for (int i = 0; i < pieces; i += 2)
        canvas.line(from.lerp(to, float(i) / float(pieces)), from.lerp(to, float(i + 1) / float(pieces)), colour);
}

// What something bright leaves behind: `part` tells of each of its parts, from 0 at the head.
struct TailPart {
    Vec2 at;
    Colour colour;
    float width;
};
template <int PARTS, class Part> void draw_tail(Canvas& canvas, const Part& part) {
    Vec2 points[PARTS + 1];
    Colour colours[PARTS + 1];
    float widths[PARTS + 1];
    for (int i = 0; i <= PARTS; ++i) {
        const TailPart here = part(i);
        points[i] = here.at;
        colours[i] = here.colour;
        widths[i] = here.width;
    }
    canvas.tapered(points, colours, widths);
}
