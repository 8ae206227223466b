// Signs that no font has, or that fonts draw unlike their neighbours: drawn by ourselves as outlines in em.
#pragma once
#include <cstdint>

struct FT_Outline_;

constexpr uint32_t MISSING_SYMBOL = 1;                 // a hollow box
constexpr float SYMBOL_ADVANCE = 0.91f;

uint32_t symbol_of(char32_t character);                // 0: not one of ours
