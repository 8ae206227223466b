// The objects of the game as pictures of their own: resources, stations, finds, the shop. One painting serves its icon,
// its cell in a sheet and wherever else it is shown.
#pragma once
#include "forge/Job.h"
#include "platform/textures/Image.h"

Jobs things();
Image paint_thing(const Text& name);                   // square, on clear ground
