// What the research views draw alike: progress rings and bars, and plates on glass.
#pragma once
#include "base/palette.h"
#include "platform/canvas/Canvas.h"

namespace ResearchStrokes {

void ring(Canvas& canvas, Vec2 center, float radius, double share, const Colour& colour, float width);
void bar(Canvas& canvas, const Rect& track, double share);

// A card's plate over its glass. Without a glow it has a plain edge.
struct Plate {
    Colour fill = palette::GRAPHITE.with_alpha(0.9f), edge = palette::LINE;
    float width = 1.2f, glow = 0, cut = 12;
    int layers = 2;
};
void plate(Canvas& canvas, const Rect& area, const Plate& plate);

}
