// Small pictures drawn from a handful of strokes in the unit square, as data/emoji.json and data/line_icons.json hold
// them: "l" line, "c" circle, "f" disc, "a" arc, "p" polyline, "e" ellipse; degrees run clockwise from the right.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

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

bool is_closed(const std::vector<Vec2>& line);         // its last point repeats its first
