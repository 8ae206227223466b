// The light of a galaxy between its suns, made from the outline that its suns were placed with: a picture that a shader
// paints once, and thousands of tiny suns, some above the disc and some below. Nothing of it is saved.
#pragma once
#include "base/colour.h"
#include "platform/canvas/Material.h"

#include <vector>

struct GalaxyLight {
    static constexpr float SPAN = 1200;                // map units across the picture, which lies about the square's middle

    struct Speck {
        Vec2 at;
        float depth, radius;                           // depth 1 moves with the map, more is nearer
        Colour colour;
    };

    static GalaxyLight of(const Text& galaxy, int quality = 2);   // 0 for phones and little pictures

    std::shared_ptr<Material> material;
    std::vector<Speck> specks;
};
