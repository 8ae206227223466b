// What drifts through a system and can be gathered, as small pictures for cards: rocks, dust, wrecks, comets.
#pragma once
#include "platform/canvas/Canvas.h"

namespace DriftArt {

struct Rock {
    int64_t seed = 0;
    float size = 1;                                    // of the room it has
    int64_t veins = 0;                                 // of ore that glitters
};

void draw_rock(Canvas& canvas, Vec2 room, const Rock& rock);
void draw_dust(Canvas& canvas, Vec2 room, int64_t seed);               // what harvesters leave of a rock
void draw_wreck(Canvas& canvas, Vec2 room, const Texture& ship);       // broken apart
void draw_comet(Canvas& canvas, Vec2 room);

}
