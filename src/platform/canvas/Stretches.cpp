/*
 * Cuts the segments of a line into stretches that follow on each other and gives each a slanted
 * quad reaching a margin beyond it. Each also learns how many segments before and after it may be
 * nearer to some of its pixels, for the shader to leave those out. A closed line that would meet
 * itself this way becomes one stretch.
 */
#include "platform/canvas/Stretches.h"

namespace {

constexpr size_t MOST_SEGMENTS = 100;
// VERTEX takes the neighbours before a stretch from the low seven bits of across.y, so 127 is the
// most that fit.
constexpr int MOST_NEIGHBOURS = 127;
constexpr float REACH = 3.2f;                          // half widths along a line within which its parts may touch

struct Slanted { Vec2 along; float from, to, top, bottom; };

// The slanted box round some points, its axis from the first to the last.
Slanted box_around(std::span<const Vec2> points, float margin) {
    // Needs two points at least. Where first and last coincide, the first segment gives the axis,
    // and failing that the x axis.
    const Vec2 start = points[0];
    Vec2 along = (points.back() - start).normalized();
    if (along == Vec2()) along = (points[1] - start).normalized();
    if (along == Vec2()) along = {1, 0};
    Slanted box{along, 0, 0, 0, 0};
    for (Vec2 point : points) {
        const float x = (point - start).dot(along), y = along.cross(point - start);
        box = {along, std::min(box.from, x), std::max(box.to, x), std::min(box.top, y), std::max(box.bottom, y)};
    }
    return {along, box.from - margin, box.to + margin, box.top - margin, box.bottom + margin};
}

float covered_area(const StretchedLine& line, size_t from, size_t to) {
    const Slanted box = box_around(line.points.subspan(from, to - from + 1), line.margin);
    return (box.to - box.from) * (box.bottom - box.top);
}

// Lengthened while the work, pixels times segments, gets less by it.
size_t end_of_stretch(const StretchedLine& line, size_t from) {
    size_t to = from + 1;
    float work = covered_area(line, from, to);
    while (to < line.end && to - from < MOST_SEGMENTS) {
        const float apart = work + covered_area(line, to, to + 1);
        const float together = covered_area(line, from, to + 1) * float(to + 1 - from);
        if (together > apart) break;
        work = together;
        ++to;
    }
    return to;
}

// The way is tested before a segment is added, so the one that crosses the limit still counts:
// half width 5 reaches 16, and segments of 10 give two.
int neighbours(const StretchedLine& line, size_t from, size_t limit, int direction) {
    int count = 0;
    float way = 0;
    for (size_t i = from; i != limit && count < MOST_NEIGHBOURS && way <= REACH * line.half_width; ++count) {
        const size_t next = size_t(ptrdiff_t(i) + direction);
        way += line.points[i].distance(line.points[next]);
        i = next;
    }
    return count;
}

Stretch stretch(const StretchedLine& line, size_t from, size_t to) {
    Stretch made{from, to, neighbours(line, from, line.lowest, -1), neighbours(line, to, line.highest, 1), {}};
    const Slanted box = box_around(line.points.subspan(from, to - from + 1), line.margin);
    const Vec2 start = line.points[from], down = box.along.across();
    auto corner = [&](float x, float y) { return start + box.along * x + down * y; };
    made.corners[0] = corner(box.from, box.top);
    made.corners[1] = corner(box.to, box.top);
    made.corners[2] = corner(box.to, box.bottom);
    made.corners[3] = corner(box.from, box.bottom);
    return made;
}

// A closed line so thick or so small that the neighbours of a stretch come round to it again.
bool bites_its_tail(const StretchedLine& line, const Stretch& stretch) {
    // A round of 0 means an open line.
    return line.round > 0 && size_t(stretch.before + stretch.after) + stretch.to - stretch.from > line.round;
}

}


void cut_into_stretches(const StretchedLine& line, std::vector<Stretch>& out) {
    out.clear();
    for (size_t from = line.first; from < line.end; from = out.back().to) {
        out.push_back(stretch(line, from, end_of_stretch(line, from)));
        if (!bites_its_tail(line, out.back())) continue;
        out.clear();
        out.push_back(stretch(line, line.first, line.end));
        // The stretch holds the whole line, so neighbours would be its own segments again.
        out.back().before = out.back().after = 0;
        return;
    }
}

// Goes on until the way from both ends is beyond reach, and ends one above what neighbours()
// counts: the shader also looks at the point beyond a segment.
int spare_points(std::span<const Vec2> closed, float half_width) {
    int spare = 2;
    float there = 0, back = 0;
    for (size_t i = 0; i + 1 < closed.size() && spare <= MOST_NEIGHBOURS; ++i, ++spare) {
        there += closed[i].distance(closed[i + 1]);
        back += closed[closed.size() - 1 - i].distance(closed[closed.size() - 2 - i]);
        if (std::min(there, back) > REACH * half_width) break;
    }
    return spare;
}
