// Painted illustrations by group and id, such as "colony_land" and "green". Nothing when nobody has painted it: the
// caller then draws in its own way.
#pragma once
#include "platform/textures/Texture.h"
#include "platform/tree/Node.h"

namespace IllustrationAtlas {

Texture texture(const Text& group, const Text& id);
Node& make_card(Node& in, const Texture& art, float height);   // as wide as there is room

}
