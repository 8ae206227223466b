// Where a map drew its small markers, so that a tap finds them again.
#pragma once
#include "base/geometry.h"
#include "base/numbers.h"

#include <optional>
#include <utility>
#include <vector>

// The place and reach of one thing on a map. What is not shown has a negative radius.
struct MapSpot {
    Vec2 at;
    float radius = -1;
    Rect plate = {};                                   // what is written below it

    friend bool operator==(const MapSpot&, const MapSpot&) = default;
    bool shown() const { return radius >= 0; }
    bool has(Vec2 point) const { return shown() && at.distance(point) <= radius; }
    MapSpot moved(Vec2 by) const { return shown() ? MapSpot{at + by, radius, Rect(plate.position() + by, plate.size())} : *this; }
    bool reaches(const Rect& area) const {
        const Vec2 nearest = {clamp(at.x, area.x, area.right()), clamp(at.y, area.y, area.bottom())};
        return shown() && (nearest.distance(at) < radius || !area.clipped(plate).empty());
    }
};

// Its owner empties the list at the start of each drawing and records every marker while drawing it.
template <class Key> class MapHits {
public:
    void clear() { marks_.clear(); }

    void record(const Key& key, Vec2 at) {
        for (auto& mark : marks_) {
            if (mark.first != key) continue;
            mark.second = at;
            return;
        }
        marks_.push_back({key, at});
    }

    // The first of the nearest marks that lie closer than `distance`.
    std::optional<Key> nearest(Vec2 point, float distance) const {
        std::optional<Key> found;
        for (const auto& mark : marks_) {
            float d = mark.second.distance(point);
            if (d >= distance) continue;
            distance = d;
            found = mark.first;
        }
        return found;
    }

    std::optional<Vec2> at(const Key& key) const {
        for (const auto& mark : marks_)
            if (mark.first == key) return mark.second;
        return {};
    }

private:
    std::vector<std::pair<Key, Vec2>> marks_;
};
