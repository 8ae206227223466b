// How each building of a colony looks, at each of its levels.
#pragma once
#include "base/values.h"
#include "screens/colony/art/BuildingSketch.h"

namespace BuildingPlans {

List ids();
Colour accent(const Text& id);                         // one colour of light each
BuildingShape draw(const Text& id, int level, double size);   // a plain box for an unknown one; size: of a tile, in pixels

}
