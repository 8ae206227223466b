// Cuts a line into stretches. One quad covers each of them and shades the pixels that are nearer to it than to the rest
// of the line, so that nothing adds up where a translucent line bends.
#pragma once
#include "base/geometry.h"

#include <span>
#include <vector>

struct Stretch {
    size_t from = 0, to = 0;                           // points
    int before = 0, after = 0;                         // segments beside it that may be nearer to some of its pixels
    Vec2 corners[4];
};

struct StretchedLine {
    std::span<const Vec2> points;                      // with spare ones at both ends
    size_t first = 0, end = 0;                         // segments to be cut, by their first points
    size_t lowest = 0, highest = 0;                    // points up to which neighbours count
    size_t round = 0;                                  // segments of a closed line: none is its own neighbour
    float half_width = 0, margin = 0;                  // margin: what quads reach beyond the line
};

void cut_into_stretches(const StretchedLine& line, std::vector<Stretch>& out);
int spare_points(std::span<const Vec2> closed, float half_width);   // to repeat at the seam of a closed line
