// How each kind of world looks from the ground. Some lie in the dark: there the ground is dim, and every lamp, headlight and
// shot lays a pool of light on it. Machines keep their brightness, so that a night is as easy to read as a day.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"

#include <initializer_list>

struct WorldLook {
    Colour ground;                                     // multiplies the picture of the ground
    Colour pieces;                                     // the same for what stands on it
    float day;                                         // 1: no lamp is needed
    Colour dust, mist;                                 // behind wheels; over what nobody sees
    Vec2 wind, waves;                                  // where the mist drifts, and how many waves it has across and down
    float thickness;
    std::initializer_list<Vec2> vein;                  // of deuterium, in the picture of the deposit

    static const WorldLook& of(int biome);
};
