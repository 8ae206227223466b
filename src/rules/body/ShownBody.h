// How the body that the player looks at is drawn: as its kind, in its own colours, with its own rings, moons and maps.
#pragma once
#include "rules/body/BodyPresets.h"
#include "rules/body/PlanetTextures.h"

namespace ShownBody {

BodyPreset preset(const Text& id);                     // for a kind of the catalogue, the body of `body` when it is one
PlanetTextures::Maps maps(const BodyPreset& preset);   // the painted set that it wears now
void repair(const Text& id);                           // old saves name the body but not its seed

}
