// Painted surfaces of planets, each a picture of its own that wraps round a globe. In the browser they arrive only when
// somebody asks for them.
#pragma once
#include "base/signal.h"
#include "platform/textures/Texture.h"

namespace PlanetMaps {

Texture load(const Text& path);                        // of a set of PlanetTextures; empty when it is not here

extern Signal<> arrived;                               // some that were not here: ask again

}
