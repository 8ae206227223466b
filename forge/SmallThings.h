// Sheets of small pictures: one thing in each cell, lit by its own lamps, on a clear ground.
// `small_things.json` says what stands where, `small_things.glsl` how each thing looks.
#pragma once
#include "forge/Job.h"

Jobs small_things();
