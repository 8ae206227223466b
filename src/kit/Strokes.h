// Small pictures drawn from a handful of strokes in the unit square, as data/emoji.json and data/line_icons.json hold
// them: "l" line, "c" circle, "f" disc, "a" arc, "p" polyline, "e" ellipse; degrees run clockwise from the right.
#pragma once
#include "base/geometry.h"
#include "base/values.h"
#include "platform/canvas/Canvas.h"

#include <vector>

struct StrokeShape {
    struct Dot {
        Vec2 center;
        float radius;
    };
    std::vector<std::vector<Vec2>> lines;
    std::vector<Dot> dots;

    bool empty() const { return lines.empty() && dots.empty(); }
    static StrokeShape of(const List& strokes);        // kinds it does not know are passed over
};

// Where it stands, in a square about the middle.
struct StrokePlace {
    Vec2 center;
    float side, turn = 0;
    Vec2 operator()(Vec2 point) const;
};

void draw_strokes(Canvas& canvas, const StrokeShape& shape, const StrokePlace& place, const Colour& colour, const Glow& glow);
