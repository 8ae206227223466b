// Short texts and chips about stars and worlds.
#pragma once
#include "platform/layout/Containers.h"
#include "platform/textures/Texture.h"
#include "rules/core/Data.h"
#include "rules/galaxy/StarSystem.h"

namespace WorldFacts {

Text star_name(const StarSystem& system);
Text au(double distance);                              // "0.72", "12.3"
Text resource_name(const Text& group);                 // of a body's riches
Text hazard_name(const Text& id);
Texture landscape(const Body& body);                   // a view from its ground; none of giants and belts

// Of an entry of the catalogue of worlds.
void fill_riches(Flow& chips, const Data::Entry& entry);
void fill_hazards(Flow& chips, const Data::Entry& entry);

}
