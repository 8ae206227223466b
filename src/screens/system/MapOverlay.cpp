#include "screens/system/MapOverlay.h"

#include "kit/Motion.h"

namespace {
constexpr double LOOK_AGAIN = 0.25;
}

MapOverlay::MapOverlay(SystemMap& map) : map_(&map) {
    cover();
    pointer(Pointer::Ignore);
}

void MapOverlay::step(double dt) {
    if (!visible_in_tree()) return;
    if (!UiKit::reduce_motion()) clock_ += dt;
    waited_ += dt;
    if (idle_ && waited_ < LOOK_AGAIN) return;
    waited_ = 0;
    redraw();
}

void MapOverlay::draw(Canvas& canvas) { idle_ = !paint(canvas); }
