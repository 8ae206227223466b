#include "screens/system/MapLabels.h"

#include "base/numbers.h"
#include "rules/core/Data.h"

#include <algorithm>

namespace {

bool comes_first(const MapLabel& a, const MapLabel& b) { return a.rank != b.rank ? a.rank < b.rank : a.at.y < b.at.y; }

}

float map_text_size() { return Data::is_phone() ? std::max(12.0f, float(std::ceil(Data::px(11)))) : 12; }

std::vector<MapLabel> spread_labels(std::vector<MapLabel> labels, Vec2 map, float font_size) {
    const float line = font_size + 3;
    auto inside = [&](float y) { return clamp(y, line, std::max(map.y - 6, line)); };
    auto box = [&](const MapLabel& label, float y) { return Rect(label.at.x - 3, y - font_size - 1, label.width + 6, line); };

    std::stable_sort(labels.begin(), labels.end(), comes_first);
    std::vector<MapLabel> placed;
    std::vector<Rect> taken;
    for (MapLabel& label : labels) {
        label.at.x = clamp(label.at.x, 4.0f, std::max(map.x - label.width - 4, 4.0f));
        label.at.y = inside(label.at.y);

        bool fits = false;
        for (float lines : {0.0f, 1.0f, -1.0f, 2.0f}) {
            float y = inside(label.at.y + lines * line);
            Rect room = box(label, y);
            fits = std::none_of(taken.begin(), taken.end(), [&](const Rect& other) { return other.overlaps(room); });
            if (!fits) continue;
            label.at.y = y;
            break;
        }
        if (!fits && label.rank != MapLabel::Selected) continue;
        taken.push_back(box(label, label.at.y));
        placed.push_back(label);
    }
    return placed;
}
