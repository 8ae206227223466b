// Surfaces for other shaders to use: the tile under the glass of buttons, the shell of the throne.
#pragma once
#include "forge/Job.h"

Jobs textures();
