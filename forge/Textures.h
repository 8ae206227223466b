// Surfaces for other shaders to use: the tile under the glass of buttons, the floor of the deck, the shell of
// the throne.
#pragma once
#include "forge/Job.h"

Jobs textures();
