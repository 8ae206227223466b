// Which ground a colony stands on, and which deposit shows under a building. The same colony always stands on the same.
#pragma once
#include "base/values.h"
#include "platform/textures/Texture.h"

namespace GroundMaterials {

// The name of its picture. `kind` of terrain helps where the world is not known: "green", "desert", "ice", "lava", "ore", "deck".
Text pick(const Text& body_id, const Text& colony, const Text& kind = "ore");
Texture texture(const Text& name);                     // empty when there is none
Texture deck_texture();                                // the floor of the mothership

Texture ore(const Text& resource);
Texture dug_by(const Text& building);                  // what it takes out of the ground

}
