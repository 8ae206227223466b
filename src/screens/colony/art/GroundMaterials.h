// Which ground a colony stands on, and which deposit shows under a building. The same colony always stands on the same.
#pragma once
#include "base/values.h"
#include "platform/textures/Texture.h"
#include "rules/core/places.h"

namespace GroundMaterials {

// `kind` of terrain helps where the world is not known: "green", "desert", "ice", "lava", "ore" or "deck".
List candidates(const Text& body_id, const Text& kind = "ore");
Text pick(const Text& body_id, Place colony, const Text& kind = "ore");      // the name of a picture
Texture texture(const Text& name);                     // empty when there is none
Texture body_texture(const Text& body_id, Place colony, const Text& kind = "ore");
Texture deck_texture();                                // the floor of the mothership

Text deposit_overlay(const Text& resource);
Texture overlay_texture(const Text& resource);
Text module_deposit(const Text& building);             // the resource that it takes out of the ground

List all_names();

}
