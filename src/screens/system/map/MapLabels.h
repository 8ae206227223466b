// Names on a map, spread so that none covers another.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "base/values.h"

#include <optional>
#include <vector>

struct MapLabel {
    enum Rank { Selected, Moored, World, Moon, Unknown };          // who keeps its place; moored: the Vessa is there

    Vec2 at;                                           // where its baseline begins
    Text text;
    Colour colour;
    float width = 0;
    Rank rank = World;
    std::optional<float> left;                         // where it begins on the other side of its body
    int64_t body = -1;                                 // whose name it is
    bool home = false;                                 // our people live there
};

float map_text_size();                                 // of names on maps; readable on phones too

// Those that find room, moved a little if they must. The selected one always stays. `taken`: room that is not theirs.
std::vector<MapLabel> spread_labels(std::vector<MapLabel> labels, Vec2 map, float font_size, std::vector<Rect> taken = {});
