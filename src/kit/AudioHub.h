// All sound of the game: effects, voices and the background. Without a device, or before it is started, every call is
// silent.
#pragma once
#include "base/values.h"

namespace AudioHub {

void sfx(const Text& id);

}
