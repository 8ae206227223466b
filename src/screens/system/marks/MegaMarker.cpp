#include "screens/system/marks/MegaMarker.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "base/translate.h"
#include "rules/core/Sim.h"

namespace {

constexpr float TAP_REACH = 24;

void draw_core(Canvas& canvas, const MapSpot& place, int64_t sides, float turn, const Colour& colour) {
    std::vector<Vec2> corners;
    const float step = float(TAU) / float(sides);
    for (int64_t i = 0; i < sides; ++i) corners.push_back(place.at + Vec2::from_angle(turn + step * float(i), 0.5f * place.radius));
    canvas.polygon(corners, colour.with_alpha(0.14f));
    canvas.polyline(corners, colour, 1.6f, true);
}

}


// Where it stands depends on its id alone.
MapSpot MegaMarker::place_of(const Text& id) const {
    return berth(double(hash_value(id) % 6283) / 1000, 0.4f, clamp(0.045f * std::min(width(), height()), 14.0f, 26.0f));
}

MapSpot MegaMarker::mega_screen() const {
    const MegaLogic::Structure object = current_object();
    if (object.empty() || width() < 10) return {};
    MapSpot place = place_of(object.id);
    return {place.at, std::max(place.radius + 8, TAP_REACH)};
}

bool MegaMarker::paint(Canvas& canvas) {
    const MegaLogic::Structure object = current_object();
    mark_ = {};
    if (object.empty()) return false;

    const Text& id = object.id;
    const MapSpot place = place_of(id);
    const Colour colour = MegaLogic::owner_color(MegaLogic::owner(id)), light = colour.lightened(0.4f);
    const bool attacked = !MegaLogic::assault_task_of(id).empty();
    const float radius = place.radius, time = clock(), pulse = 0.5f + 0.5f * std::sin(time * (attacked ? 7 : 1.6f));

    for (int ring = 0; ring < 4; ++ring) canvas.disc(place.at, radius * (1.9f - 0.35f * float(ring)), colour.with_alpha(0.05f));
    canvas.circle(place.at, radius, colour.with_alpha(attacked ? 0.55f + 0.45f * pulse : 0.85f), 2);
    canvas.circle(place.at, 0.72f * radius, colour.with_alpha(0.35f));
    for (int tick = 0; tick < 3; ++tick) {
        float from = time * (attacked ? 1.8f : 0.5f) + float(tick) * float(TAU) / 3;
        canvas.arc(place.at, radius + 4, from, from + 0.55f, light, 2.2f);
    }
    draw_core(canvas, place, clamp<int64_t>(object.sides, 3, 12), -0.25f * time, light);
    if (attacked) {
        float spread = std::fmod(0.9f * time, 1.0f);
        canvas.circle(place.at, radius * (1 + 1.1f * spread), palette::ORANGE.with_alpha(0.8f * (1 - spread)), 2);
    }
    mark_ = name_below(canvas, place, tr(fmt("mega.%s.name", id)), colour.lightened(0.6f)).merged(Rect(place.at, {}).grown(radius));
    return true;
}
