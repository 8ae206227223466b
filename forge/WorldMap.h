// Paints the surface of a world round its globe: once round it from left to right, from the north pole down.
#pragma once
#include "platform/textures/Image.h"
#include "base/values.h"

#include <string>

namespace world_map {

enum class Kind { Colour, Height, Glow };

// `surface` as the shaders of the body screen take it; what it lacks is as they have it.
Image paint(const Record& surface, bool gas, Kind kind, int width);
std::string shaders(bool gas);                         // all that the picture hangs on

}
