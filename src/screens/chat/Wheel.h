// A short choice about what was pressed: a wheel unfolds there, far enough from the edges for its labels.
#pragma once
#include "kit/widgets/RadialMenu.h"

namespace Wheel {

struct Choice {
    Text icon, label;
    Colour colour;
    std::function<void()> act;
};

void open(Node& host, const Rect& beside, std::vector<Choice> choices);

// For how many minutes somebody shall be silent; 0 lets them speak again.
void open_silence(Node& host, const Rect& beside, bool silent, std::function<void(int64_t)> pick);

}
