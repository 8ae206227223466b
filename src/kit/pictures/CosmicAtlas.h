// Art of space on sheets of equal cells: ships of the machines, materials, worlds, skies. Nothing where a sheet or an id
// is missing.
#pragma once
#include "platform/canvas/Canvas.h"

namespace CosmicAtlas {

Texture ship(const Text& id, bool elite = false);
Texture cyber_legend(int64_t frame);                   // 0 to 5, the pictures of the machines' story
Texture material(const Text& id);
Texture planet(const Text& id);
void draw_sky(Canvas& canvas, Vec2 size, int64_t system_id = -1);   // -1: the galaxy

}
