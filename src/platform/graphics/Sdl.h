// SDL, without the C++ face of <math.h>: that one puts a lerp() beside ours.
#pragma once
#define _GLIBCXX_INCLUDE_NEXT_C_HEADERS
#include <SDL.h>
#undef _GLIBCXX_INCLUDE_NEXT_C_HEADERS
