// Which illustration fits a world, the yard of the mothership and an orbital station.
#pragma once
#include "platform/canvas/Canvas.h"
#include "rules/core/places.h"

namespace SpaceBuilderArt {

// Worlds, by the id of their kind.
Text biome(const Text& body_id);                       // "" for gas giants
Texture landscape(const Text& body_id, bool binary = false);
Texture suns_landscape(const Text& body_id, const Text& star_id);      // only for worlds painted with their suns
Texture system_landscape(const Text& body_id, const Text& star_id);
void cover(Canvas& canvas, const Texture& art, const Rect& rect, const Colour& tint, float vertical_anchor = 0.5f);   // 0: its top shows


// The mothership.
Texture vessa_background();
Texture vessa_floor();                                 // may be tiled


// Stations.
Text orbital_body_id(Place at);                        // "" when there is none
bool is_gas_orbit(Place at);
Texture station(int64_t level);
Texture station_backdrop(const Text& body_id);

}
