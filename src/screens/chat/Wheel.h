// A short choice about what was pressed: a wheel unfolds there, far enough from the edges for its labels.
#pragma once
#include "kit/widgets/RadialMenu.h"

namespace Wheel {

void open(Node& host, const Rect& beside, std::vector<RadialMenu::Item> items, float radius, std::function<void(const Text&)> pick);

}
