// How one sun looks on the galaxy map, and the marks around it.
#pragma once
#include "base/colour.h"
#include "base/numbers.h"
#include "platform/canvas/Canvas.h"

struct SunGlyph {
    enum Kind : unsigned char { Star, Binary, Quasar, Hole, Vantor };

    Kind kind = Star;
    Colour colour = Colour::hex(0xe6ecff);
    float radius = 3.2f;                               // before the zoom swells it
    float phase = 0;                                   // no two twinkle in step
    int rhythm = 0;

    static SunGlyph of(const Text& star, int64_t index);   // by the catalogue of stars

    void draw(Canvas& canvas, Vec2 at, float radius, float time, float dim) const;
};

namespace SunMarks {

void known(Canvas& canvas, Vec2 at, float radius, bool visited, bool ringed);   // ringed: something else lies around it
void settled(Canvas& canvas, Vec2 at, float radius, int colonies);   // a lamp for each
void current(Canvas& canvas, Vec2 at, float radius, float time);
void selected(Canvas& canvas, Vec2 at, float radius, float time);
void landmark(Canvas& canvas, Vec2 at, float dim);

// Strokes and spots of light with soft rims, for all that is drawn on the map.
void glow_arc(Canvas& canvas, Vec2 at, float radius, const Colour& colour, float width, float glow, float from = 0, float to = float(TAU));
void glow_spot(Canvas& canvas, Vec2 at, float radius, const Colour& colour, float glow);
void halo(Canvas& canvas, Vec2 at, float radius, const Colour& colour);

}
