#include "screens/system/map/MapOverlay.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Motion.h"
#include "kit/Type.h"
#include "screens/system/map/MapLabels.h"

namespace {

constexpr double LOOK_AGAIN = 0.25;
constexpr float ROOM_ABOVE = 70, ROOM_BELOW = 90;      // for the header and the card of the screen

}

MapOverlay::MapOverlay(SystemMap& map) : map_(&map) {
    cover();
    pointer(Pointer::Ignore);
}

void MapOverlay::step(double dt) {
    if (!visible_in_tree()) return;
    if (!UiKit::reduce_motion()) clock_ += dt;
    waited_ += dt;
    if (idle_ ? waited_ < LOOK_AGAIN : !map_->beats()) return;
    waited_ = 0;
    redraw();
}

void MapOverlay::draw(Canvas& canvas) { idle_ = !paint(canvas); }


MapSpot MapOverlay::berth(double bearing, float distance, float radius) const {
    const Vec2 at = scene().camera.star() + Vec2::from_angle(float(bearing), distance * std::min(width(), height()));
    const Vec2 inside = {clamp(at.x, radius + 8, width() - radius - 8), clamp(at.y, radius + ROOM_ABOVE, height() - radius - ROOM_BELOW)};
    return {beside_controls(inside, radius), radius};
}

Vec2 MapOverlay::beside_controls(Vec2 at, float radius) const {
    const Rect buttons = scene().controls.grown(radius + 8);
    return buttons.has(at) ? Vec2{buttons.x, at.y} : at;
}

Rect MapOverlay::name_below(Canvas& canvas, const MapSpot& place, const Text& name, const Colour& colour) const {
    const float size = map_text_size(), wide = UiKit::FONT_REGULAR.width(name, size);
    const Vec2 at = {clamp(place.at.x - wide / 2, 4.0f, std::max(4.0f, width() - wide - 4)), place.at.y + place.radius + size + 4};
    const Rect area = {at.x, at.y - size, wide, size + 4};
    if (map().wheel_hook && map().wheel_hook().reaches(area)) return area;
    canvas.text_outline(UiKit::FONT_REGULAR, at, name, size, 4, palette::GRAPHITE.with_alpha(0.9f));
    canvas.text(UiKit::FONT_REGULAR, at, name, size, colour);
    return area;
}
