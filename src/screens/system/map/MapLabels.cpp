#include "screens/system/map/MapLabels.h"

#include "base/numbers.h"
#include "kit/PhoneSizes.h"

#include <algorithm>

namespace {

bool comes_first(const MapLabel& a, const MapLabel& b) { return a.rank != b.rank ? a.rank < b.rank : a.at.y < b.at.y; }

}

float map_text_size() { return UiKit::is_handheld() ? std::max(12.0f, std::ceil(UiKit::px(11))) : 12; }

std::vector<MapLabel> spread_labels(std::vector<MapLabel> labels, Vec2 map, float font_size, std::vector<Rect> taken) {
    const float line = font_size + 3;
    auto inside = [&](const MapLabel& label, Vec2 at) {
        return Vec2{clamp(at.x, 4.0f, std::max(map.x - label.width - 4, 4.0f)), clamp(at.y, line, std::max(map.y - 6, line))};
    };
    auto box = [&](const MapLabel& label, Vec2 at) { return Rect(at.x - 3, at.y - font_size - 1, label.width + 6, line); };
    auto is_free = [&](const Rect& room) {
        return std::none_of(taken.begin(), taken.end(), [&](const Rect& other) { return other.overlaps(room); });
    };

    // Beside its body on either side, then a line lower or higher: further away it would name a neighbour.
    auto find_room = [&](const MapLabel& label) -> std::optional<Vec2> {
        for (float lines : {0.0f, 1.0f, -1.0f, 2.0f, -2.0f, 3.0f, -3.0f, 4.0f, -4.0f}) {
            if (lines == -2 && !label.home && label.rank > MapLabel::Moored) break;               // others aren't worth a longer way
            for (std::optional<float> side : {std::optional<float>(label.at.x), label.left}) {
                if (!side) continue;
                const bool pushed = label.left && std::fabs(inside(label, {*side, 0}).x - *side) > 1;        // onto its own body
                const Vec2 at = inside(label, Vec2{*side, label.at.y + lines * line});
                if (!pushed && is_free(box(label, at))) return at;
            }
        }
        return {};
    };

    std::stable_sort(labels.begin(), labels.end(), comes_first);
    std::vector<MapLabel> placed;
    for (MapLabel& label : labels) {
        std::optional<Vec2> room = find_room(label);
        if (!room && label.rank != MapLabel::Selected) continue;
        label.at = room.value_or(inside(label, label.at));
        taken.push_back(box(label, label.at));
        placed.push_back(label);
    }
    return placed;
}
