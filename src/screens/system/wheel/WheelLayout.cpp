#include "screens/system/wheel/WheelLayout.h"

#include "base/numbers.h"

namespace {

constexpr float HALF_DIAGONAL = 0.7072f;
constexpr float MOST_GROWTH = 600, ROUNDING = 0.5f;

// How far apart the two closest places of a ring of radius 1 are, across or down.
float closest_places(int count) {
    float closest = 2;
    for (int i = 0; i < count; ++i)
        for (int j = i + 1; j < count; ++j) {
            const Vec2 apart = Vec2::from_angle(WheelLayout::angle(j, count)) - Vec2::from_angle(WheelLayout::angle(i, count));
            closest = std::min(closest, std::max(std::abs(apart.x), std::abs(apart.y)));
        }
    return closest;
}

// What just fits may miss by a rounding.
float between(float at, float from, float to, float otherwise) {
    return from > to + ROUNDING ? otherwise : std::clamp(at, from, std::max(from, to));
}

// The plate has room below the ring when there is any.
Vec2 ring_center(const WheelLayout::Around& around, float radius) {
    const Rect& safe = around.safe;
    float half = radius + around.side / 2, wide = std::max(half, around.plate.x / 2);
    float top = safe.y + half, bottom = safe.bottom() - half - around.gap - around.plate.y;
    if (bottom < top - ROUNDING) bottom = safe.bottom() - half;
    return {between(around.anchor.x, safe.x + wide, safe.right() - wide, safe.center().x),
            between(around.anchor.y, top, bottom, safe.center().y)};
}

Rect plate_at(const WheelLayout::Around& around, Vec2 center, float radius) {
    const Rect& safe = around.safe;
    float half = radius + around.side / 2 + around.gap;
    float x = std::clamp(center.x - around.plate.x / 2, safe.x, std::max(safe.right() - around.plate.x, safe.x));
    float y = center.y + half;
    if (y + around.plate.y > safe.bottom()) y = center.y - half - around.plate.y;
    if (y < safe.y) y = safe.bottom() - around.plate.y;
    return {{x, y}, around.plate};
}

void lay_flat(WheelLayout& layout, const WheelLayout::Around& around) {
    const Rect& safe = around.safe;
    const float half = layout.radius + around.side / 2, room = around.plate.x + around.gap;
    const bool on_right = around.anchor.x < safe.center().x;
    const float from = safe.x + half + (on_right ? 0 : room), to = safe.right() - half - (on_right ? room : 0);
    layout.center = {between(around.anchor.x, from, to, safe.center().x),
                     between(around.anchor.y, safe.y + half, safe.bottom() - half, safe.center().y)};
    const float x = on_right ? layout.center.x + half + around.gap : layout.center.x - half - room;
    const float y = std::clamp(layout.center.y - around.plate.y / 2, safe.y, std::max(safe.bottom() - around.plate.y, safe.y));
    layout.plate = {{x, y}, around.plate};
}

}

float WheelLayout::angle(int place, int count) { return float(TAU) * (float(place) / float(count) - 0.25f); }

float WheelLayout::ring_radius(int count, float anchor_radius, float side, float gap) {
    const float radius = anchor_radius + HALF_DIAGONAL * side + gap;
    if (count < 2) return radius;
    return radius + std::clamp(std::ceil((side + gap) / closest_places(count) - radius), 0.0f, MOST_GROWTH);
}

// A phone that lies on its side has room for the plate beside the ring only.
WheelLayout WheelLayout::of(const Around& around) {
    const Rect& safe = around.safe;
    auto radius = [&](float anchor_radius) { return ring_radius(around.count, anchor_radius, around.side, around.gap); };
    auto within = [&](float width, float height) { return (std::min(width, height) - around.side) / 2; };
    const float least = radius(0) - HALF_DIAGONAL * around.side - around.gap;
    const float roomy = around.caption_room > 0 ? around.side / 2 + around.gap + around.caption_room : 0;
    const float below = within(safe.w, safe.h - around.plate.y - around.gap), beside = within(safe.w - around.plate.x - around.gap, safe.h);
    const bool flat = below < std::max(radius(0), roomy) && beside > std::max(below, least);

    WheelLayout layout;
    layout.radius = std::max(std::min(std::max(radius(flat ? 0 : around.anchor_radius), roomy), flat ? beside : below), least);
    if (flat) {
        lay_flat(layout, around);
    } else {
        layout.center = ring_center(around, layout.radius);
        layout.plate = plate_at(around, layout.center, layout.radius);
    }
    for (int i = 0; i < around.count; ++i) layout.places.push_back(layout.center + Vec2::from_angle(angle(i, around.count), layout.radius));
    return layout;
}
