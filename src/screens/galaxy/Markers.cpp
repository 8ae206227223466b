#include "screens/galaxy/Markers.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/text.h"
#include "rules/core/Sim.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"

using namespace palette;
using SunMarks::glow_arc;

namespace {

constexpr float TURN = float(TAU), UP = -TURN / 4, LEAST_RING = 6;
constexpr Colour GOLD = Colour::hex(0xffd36b), WARM = Colour::hex(0xfff1c4), NEXUS_RING = Colour::hex(0x9fe8ff),
                 FREE_SITE = Colour::hex(0x52e3ff);

Marker of_structure(const MegaLogic::Structure& object) {
    const Text& id = object.id;
    Marker marker;
    marker.system = object.system;
    marker.name = MegaLogic::display_name(id);
    marker.colour = MegaLogic::owner_color(MegaLogic::owner(id));
    marker.core = object.core;
    marker.sides = int(clamp<int64_t>(object.sides, 3, 12));
    marker.attacked = !MegaLogic::assault_task_of(id).empty();
    return marker;
}

Marker of_site(const NexusLogic::Site& site) {
    const Text& id = site.id;
    Marker marker;
    marker.kind = site.nexus() ? Marker::Nexus : Marker::Fortress;
    marker.system = site.system;
    marker.name = NexusLogic::site_name(id);
    marker.held = NexusLogic::held_total(id);
    marker.total = int64_t(NexusLogic::site_nodes(id).size());
    marker.colour = marker.held > 0 ? COSMIC.mix(CYAN, 0.35f) : FREE_SITE;
    marker.attacked = NexusLogic::site_under_assault(id);
    marker.control = marker.kind == Marker::Nexus && NexusLogic::control_held();
    return marker;
}

float turning_around(const Marker& marker) { return marker.core ? 21 : 6; }

// Half the way to the next thing that has a ring, so that neighbours never cross.
float room_for(const Chart& chart, const Marker& marker) {
    const Vec2 at = chart.place(marker.system);
    float nearest = std::numeric_limits<float>::infinity();
    auto look = [&](const auto& ringed) {
        for (const auto& [system, ring] : ringed)
            if (system != marker.system && chart.on_view(system)) nearest = std::min(nearest, at.distance(chart.place(system)));
    };
    look(chart.markers);
    look(chart.rings);
    return nearest / 2 - turning_around(marker);
}

std::vector<Vec2> corners(Vec2 at, float radius, int count, float from) {
    std::vector<Vec2> points;
    for (int i = 0; i < count; ++i) points.push_back(at + Vec2::from_angle(from + TURN * float(i) / float(count), radius));
    return points;
}

void draw_structure(Canvas& canvas, const Marker& marker, Vec2 at, float r, float time) {
    const Colour& colour = marker.colour;
    float pulse = 0.5f + 0.5f * std::sin((marker.attacked ? 7 : 1.6f) * time);
    if (marker.attacked) glow_arc(canvas, at, r, colour.with_alpha(0.55f + 0.45f * pulse), 2, 0.9f + 0.8f * pulse);
    else glow_arc(canvas, at, r, colour.with_alpha(0.85f), 2, 0.9f);
    canvas.circle(at, 0.72f * r, colour.with_alpha(0.35f));

    float turn = (marker.attacked ? 1.8f : 0.5f) * time;
    for (int i = 0; i < 3; ++i) {
        float from = turn + TURN * float(i) / 3;
        canvas.arc(at, r + 5, from, from + 0.55f, colour.mix(WHITE, 0.4f).with_alpha(0.9f), 2.2f);
    }
    canvas.polyline(corners(at, 0.46f * r, marker.sides, -0.25f * time), colour.mix(WHITE, 0.25f).with_alpha(0.9f), 1.3f, true);
    if (!marker.core) return;

    glow_arc(canvas, at, r + 11, colour.with_alpha(0.6f), 1.2f, 0.7f);
    auto inner = corners(at, r + 14, 12, 0.12f * time), outer = corners(at, r + 21, 12, 0.12f * time);
    for (size_t i = 0; i < inner.size(); ++i) canvas.line(inner[i], outer[i], colour.with_alpha(0.7f), 1.4f);
}

void draw_nexus(Canvas& canvas, const Marker& marker, Vec2 at, float r, float scale, float time) {
    const Colour& ring = marker.control ? GOLD : NEXUS_RING;
    SunMarks::halo(canvas, at, 1.6f * r, ring.with_alpha(0.2f));
    glow_arc(canvas, at, r, ring.with_alpha(0.85f), 1.8f, 0.8f);
    canvas.disc(at, 0.26f * r, WARM.with_alpha(0.95f));
    canvas.circle(at, 0.26f * r + 1.5f, ring.with_alpha(0.9f), 1.2f);

    for (int64_t i = 0; i < NexusLogic::micro_count(); ++i) {
        const Colour colour = NexusLogic::micro_color(i);
        canvas.circle(at, float(NexusLogic::micro_frac(i)) * r, colour.with_alpha(0.12f));
        canvas.disc(at + NexusLogic::micro_pos(i, double(time)) * r, 1.9f * scale, colour);
    }
    float phase = float(NexusLogic::base_phase(Sim::seed()));
    for (Vec2 planet : corners(at, r, 3, phase + 0.05f * time)) canvas.disc(planet, 2.8f * scale, ring.with_alpha(0.95f));
}

void draw_fortress(Canvas& canvas, const Marker& marker, Vec2 at, float r, float scale, float time) {
    const Colour& colour = marker.colour;
    auto wall = corners(at, r, 6, UP), nodes = corners(at, 0.62f * r, 5, UP + 0.05f * time);
    canvas.polygon(wall, colour.with_alpha(0.07f));
    canvas.polyline(wall, colour.with_alpha(0.85f), 1.6f, true);
    canvas.polyline(nodes, colour.with_alpha(0.55f), 1, true);
    for (Vec2 node : nodes) canvas.disc(node, 2.3f * scale, colour.mix({1, 1, 1, 1}, 0.3f).with_alpha(0.95f));
    canvas.disc(at, 3.2f * scale, WARM.with_alpha(0.95f));
}

}

namespace Markers {

std::map<int64_t, Marker> known() {
    std::map<int64_t, Marker> all;
    if (!Sim::started()) return all;
    for (const MegaLogic::Structure& object : MegaLogic::known_objects()) all[object.system] = of_structure(object);
    for (const NexusLogic::Site& site : NexusLogic::known_sites()) all[site.system] = of_site(site);
    return all;
}

float radius(const Chart& chart, const Marker& marker, float sun_radius) {
    float least = marker.kind == Marker::Structure ? std::max(sun_radius + 15, 20.0f) : std::max(sun_radius + 17, 22.0f);
    return std::max(std::min(least * chart.view.swell(0.9f, 1.7f), room_for(chart, marker)), sun_radius + LEAST_RING);
}

float reach(const Chart& chart, const Marker& marker, float sun_radius) {
    return radius(chart, marker, sun_radius) + turning_around(marker);
}

Text label(const Marker& marker) {
    return marker.kind == Marker::Structure ? marker.name : fmt("%s  %d/%d", marker.name, marker.held, marker.total);
}

Colour label_colour(const Marker& marker) { return (marker.kind == Marker::Nexus ? GOLD : marker.colour).mix(WHITE, 0.45f); }

void draw(Canvas& canvas, const Chart& chart, const Marker& marker, Vec2 at, float sun_radius) {
    float r = radius(chart, marker, sun_radius), scale = chart.view.swell(0.9f, 1.7f);
    if (marker.kind == Marker::Structure) draw_structure(canvas, marker, at, r, chart.time);
    if (marker.kind == Marker::Nexus) draw_nexus(canvas, marker, at, r, scale, chart.time);
    if (marker.kind == Marker::Fortress) draw_fortress(canvas, marker, at, r, scale, chart.time);
    if (!marker.attacked) return;

    float wave = std::fmod(0.9f * chart.time, 1.0f);
    canvas.circle(at, r * (1 + 1.1f * wave), ORANGE.with_alpha((1 - wave) * 0.8f), 1.6f);
}

}
