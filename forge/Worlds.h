// Maps of worlds: pages of up to twenty small ones for each family, and some large ones in folders of their own.
// The shaders that draw a world from close by paint them, and the indexes keep the numbers that each was made from.
#pragma once
#include "forge/Job.h"

Jobs worlds();
