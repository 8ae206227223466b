// A group of ships, by id and number, drawn as a small formation: fighting ships in a wedge, up to two others behind.
#pragma once
#include "platform/canvas/Canvas.h"

#include <vector>

namespace FleetFormation {

struct Lanes {
    std::vector<Text> combat, support;                 // an id for every ship drawn
};

inline constexpr Vec2 WEDGE[] = {{1.25f, 0}, {0.32f, -0.7f}, {0.32f, 0.7f}, {-0.58f, -1.4f}, {-0.58f, 1.4f}};   // along, across

Lanes split_group(const Record& group);
void paint(Canvas& canvas, const Record& group, Vec2 center, Vec2 heading, float unit);

}
