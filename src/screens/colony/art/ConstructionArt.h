// The pictures of work under way that stand behind the icons of buildings to choose from.
#pragma once
#include "base/values.h"
#include "platform/textures/Texture.h"

namespace ConstructionArt {

Texture behind(const Text& building, const Text& category);   // empty for categories without one
Texture of_placing();                                  // while a building looks for its ground

}
