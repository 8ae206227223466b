// A picture for the card of every resource that has been painted.
#pragma once
#include "platform/textures/Texture.h"

namespace DossierArt {

Texture resource(const Text& id);

}
