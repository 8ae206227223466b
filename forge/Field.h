// Sheets of ground operations: vehicles in all headings, buildings while they rise, effects and signs.
// `field.json` says what stands in each cell.
#pragma once
#include "forge/Job.h"
#include "platform/textures/Image.h"

Jobs field();
Image paint_piece(const Text& name);                   // one alone, square
