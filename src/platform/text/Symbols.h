// Signs that no font has, or that fonts draw unlike their neighbours: drawn by ourselves to match Inter's ○ ◇ □ △.
#pragma once
#include "base/geometry.h"

#include <cstdint>
#include <vector>

constexpr uint32_t MISSING_SYMBOL = 1;                 // a hollow box
constexpr float SYMBOL_ADVANCE = 0.91f;                // em

uint32_t symbol_of(char32_t character);                // 0: not one of ours

// Outlines in em, y upward from the baseline. What lies inside two of them is empty again.
using Outlines = std::vector<std::vector<Vec2>>;
Outlines symbol_outlines(uint32_t symbol);
