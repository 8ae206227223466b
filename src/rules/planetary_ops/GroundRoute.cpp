#include "rules/planetary_ops/GroundRoute.h"

#include "base/numbers.h"

#include <limits>

namespace GroundRoute {

namespace {

constexpr float STEP_OUT = 0.003f, BERTH = 0.004f;     // beyond an edge, for who stands inside; around the corners

using Landing::Building;
struct Footprint { Building building; Vec2 middle, half; };
constexpr Footprint FOOTPRINTS[] = {
    {Building::Headquarters, Field::BASE, {0.043f, 0.044f}}, {Building::Refinery, Field::REFINERY, {0.033f, 0.027f}},
    {Building::Workshop, Field::WORKSHOP, {0.052f, 0.043f}}, {Building::Turret, Field::TURRET, {0.034f, 0.031f}},
    {Building::Relay, Field::RELAY, {0.042f, 0.035f}},
};

bool same(Vec2 a, Vec2 b) { return std::fabs(a.x - b.x) <= 1e-5f && std::fabs(a.y - b.y) <= 1e-5f; }

Vec2 step_out(Vec2 point, const std::vector<Rect>& blocks) {
    for (const Rect& block : blocks) {
        if (!block.has(point)) continue;
        const Vec2 exits[] = {{block.x - STEP_OUT, point.y}, {block.right() + STEP_OUT, point.y},
                              {point.x, block.y - STEP_OUT}, {point.x, block.bottom() + STEP_OUT}};
        auto nearer = [&](Vec2 a, Vec2 b) { return a.distance(point) < b.distance(point); };
        point = *std::min_element(std::begin(exits), std::end(exits), nearer);
    }
    return point;
}

// Narrows the part of a line, 0 to 1, that runs between two edges of one axis.
struct Span {
    float in = 0, out = 1;

    void cut(float from, float way, float near, float far) {
        if (std::fabs(way) < 1e-6f) {
            if (from < near || from > far) in = 2;
            return;
        }
        const float a = (near - from) / way, b = (far - from) / way;
        in = std::max(in, std::min(a, b));
        out = std::min(out, std::max(a, b));
    }
};

bool is_clear(Vec2 from, Vec2 to, const std::vector<Rect>& blocks) {
    const Vec2 way = to - from;
    return std::none_of(blocks.begin(), blocks.end(), [&](const Rect& block) {
        Span span;
        span.cut(from.x, way.x, block.x, block.right());
        span.cut(from.y, way.y, block.y, block.bottom());
        return span.in <= span.out;
    });
}

struct Corner {
    Vec2 at;
    float distance = std::numeric_limits<float>::infinity();
    int from = -1;
    bool settled = false;
};

// Start and end come first.
std::vector<Corner> corners(Vec2 from, Vec2 to, const std::vector<Rect>& blocks) {
    std::vector<Corner> all = {Corner{from, 0}, Corner{to}};
    for (const Rect& block : blocks) {
        const Rect around = block.grown(BERTH);
        for (Vec2 at : {around.position(), Vec2{around.right(), around.y}, around.end(), Vec2{around.x, around.bottom()}})
            if (same(step_out(at, blocks), at)) all.push_back(Corner{at});
    }
    return all;
}

void find_shortest(std::vector<Corner>& all, const std::vector<Rect>& blocks) {
    for (;;) {
        int nearest = -1;
        for (size_t i = 0; i < all.size(); ++i) {
            if (all[i].settled || std::isinf(all[i].distance)) continue;
            if (nearest < 0 || all[i].distance < all[size_t(nearest)].distance) nearest = int(i);
        }
        if (nearest < 0 || nearest == 1) return;

        Corner& here = all[size_t(nearest)];
        here.settled = true;
        for (Corner& next : all) {
            const float distance = here.distance + here.at.distance(next.at);
            if (next.settled || distance >= next.distance || !is_clear(here.at, next.at, blocks)) continue;
            next.distance = distance;
            next.from = nearest;
        }
    }
}

}


std::vector<Rect> footprints(const Field& field) {
    std::vector<Rect> blocks;
    for (const Footprint& print : FOOTPRINTS)
        if (field.has(print.building)) blocks.emplace_back(print.middle - print.half, print.half * 2);
    return blocks;
}

std::vector<Vec2> plan(Vec2 from, Vec2 to, const std::vector<Rect>& blocks) {
    const Vec2 start = step_out(from, blocks), end = step_out(to, blocks);
    std::vector<Vec2> route;
    if (!same(start, from)) route.push_back(start);
    if (is_clear(start, end, blocks)) {
        route.push_back(end);
        return route;
    }

    std::vector<Corner> all = corners(start, end, blocks);
    find_shortest(all, blocks);
    const size_t begin = route.size();
    for (int i = 1; all[size_t(i)].from >= 0; i = all[size_t(i)].from) route.push_back(all[size_t(i)].at);
    std::reverse(route.begin() + ptrdiff_t(begin), route.end());
    return route;
}

}
