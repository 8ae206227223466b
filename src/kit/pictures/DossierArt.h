// The pictures of the bridge's dossiers, and one for every resource that has been painted.
#pragma once
#include "platform/textures/Texture.h"

namespace DossierArt {

Texture station(const Text& id);                       // "ship", "research"… and "dark_matter"
Texture resource(const Text& id);

}
