#include "screens/system/map/Neighbours.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/translate.h"
#include "kit/Type.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/system/map/MapLabels.h"
#include "screens/system/map/MapStrokes.h"

#include <algorithm>

namespace {

constexpr size_t COUNT = 6;
constexpr float NEAREST = 1.45f;                       // radii of the system

struct Candidate {
    int64_t index;
    SystemEntry system;
    double light_years;
};

std::vector<Candidate> nearest(int64_t around) {
    const SystemEntries systems = GalaxyGen::ensure();
    const SystemEntry here = systems.at(around);
    std::vector<Candidate> all;
    for (int64_t i = 0; i < int64_t(systems.size()); ++i) {
        SystemEntry system = systems.at(i);
        if (i == around || GalaxyGen::galaxy_of(system) != GalaxyGen::galaxy_of(here)) continue;
        all.push_back({i, system, GalaxyGen::distance_ly(here, system)});
    }
    size_t count = std::min(COUNT, all.size());
    std::partial_sort(all.begin(), all.begin() + std::ptrdiff_t(count), all.end(),
                      [](auto& a, auto& b) { return a.light_years < b.light_years; });
    all.resize(count);
    return all;
}

}


void Neighbours::find(const MapScene& scene) {
    known_ = true;
    all_.clear();
    if (!Sim::started() || GalaxyGen::ensure().at(scene.system).missing()) return;

    const std::vector<Candidate> found = nearest(scene.system);
    const Vec2 here = GalaxyGen::pos_of(GalaxyGen::ensure().at(scene.system));
    const double farthest = found.empty() ? 1 : std::max(found.back().light_years, 0.01);
    for (const Candidate& other : found) {
        Random random(other.index);                    // its star looks the same on every visit
        Star star = SystemGen::make_star(other.system.star_id(), random);
        float share = float(clamp(other.light_years / farthest, 0.0, 1.0));
        all_.push_back({fmt("%s · %.1f %s", other.system.name(), other.light_years, tr("ui.sysmap.ly")),
                        (GalaxyGen::pos_of(other.system) - here).normalized(),
                        scene.orbits.world_radius * (NEAREST + (MapCamera::FARTHEST_SIGHT - NEAREST) * share), star_colour(star)});
    }
}

void Neighbours::draw(Canvas& canvas, const MapScene& scene) {
    const float fit = scene.camera.fit_zoom();
    const float opacity = clamp((0.95f * fit - scene.camera.zoom()) / std::max(0.4f * fit, 1e-6f), 0.0f, 1.0f);
    if (opacity <= 0.01f) return;

    if (!known_) find(scene);
    names_.clear();
    for (const Neighbour& neighbour : all_) draw_one(canvas, scene, neighbour, opacity);
}

void Neighbours::draw_one(Canvas& canvas, const MapScene& scene, const Neighbour& neighbour, float opacity) {
    constexpr int PIECES = 18;
    const Vec2 at = scene.camera.world_to_screen(neighbour.way * neighbour.distance);
    if (!scene.in_view(at, 60)) return;

    const Vec2 edge = scene.camera.world_to_screen(neighbour.way * (scene.orbits.world_radius + 30));
    draw_pieces(canvas, edge, at, PIECES, palette::MUTED.with_alpha(0.18f * opacity));
    canvas.disc(at, 14, neighbour.colour.with_alpha(0.06f * opacity));
    canvas.disc(at, 7, neighbour.colour.with_alpha(0.18f * opacity));
    canvas.disc(at, 2.6f, neighbour.colour.mix_rgb({1, 1, 1}, 0.5f).with_alpha(0.95f * opacity));

    if (!scene.in_view(at, 0)) return;                 // no name without its star
    const float size = map_text_size(), width = UiKit::FONT_REGULAR.width(neighbour.label, size);
    const float beside = at.x + 10 + width < scene.size.x ? 10 : -10 - width;
    Rect name = {at.x + beside, at.y + 4 - size, width, 1.2f * size};
    for (const Rect& other : names_)                   // on phones two may reach for each other
        if (name.overlaps(other)) name.y = other.bottom();
    names_.push_back(name);
    canvas.text(UiKit::FONT_REGULAR, {name.x, name.y + size}, neighbour.label, size, palette::WHITE.with_alpha(0.75f * opacity));
}
