// Cuts an outline into triangles.
#pragma once
#include "base/geometry.h"

#include <cstdint>
#include <span>
#include <vector>

// Appends three numbers of points for each triangle; false, and nothing appended, when the outline cannot be filled.
// An outline that no vertical line crosses more than twice is cut into upright strips, which keeps shades even; others
// lose one ear after the other.
bool triangulate(std::span<const Vec2> outline, std::vector<uint32_t>& triangles);
