#include "screens/system/map/DustLight.h"

#include "base/numbers.h"
#include "base/random.h"
#include "kit/Motion.h"

namespace {

constexpr float REACH = 0.95f, LEAST_REACH = 0.46f, MOST_REACH = 0.72f;   // radii of the system; of the view's shorter and longer side
constexpr float THINS = 0.3f;                          // the closer one looks
constexpr double JOINS = 900;                          // its movements, after so many seconds

float strength_of(StarKind kind) {
    if (kind == StarKind::BlackHole) return 0.55f;
    return kind == StarKind::BrownDwarf ? 0.6f : 0.85f;
}

// Dead stars glare in blue, whatever their temperature is said to be.
Colour colour_of(const Star& star) { return star.is_neutron() ? Colour(0.42f, 0.62f, 1) : star_colour(star); }

}

DustLight::DustLight() : shader_(Material::of("system_dust")) {
    material(shader_);
    pointer(Pointer::Ignore);
}

void DustLight::follow(const MapScene& scene) {
    visible(scene.shown());
    if (!scene.shown()) return;

    const MapCamera& camera = scene.camera;
    const float longer = std::max(scene.size.x, scene.size.y), shorter = std::min(scene.size.x, scene.size.y);
    const float half = clamp(REACH * scene.orbits.world_radius * camera.zoom(), LEAST_REACH * shorter,
                             MOST_REACH * longer / camera.stretch());
    const bool wide = camera.view_area().w >= camera.view_area().h;   // it lies in the plane of the orbits
    const Vec2 reach = wide ? Vec2{camera.stretch(), 1} * half : Vec2{1, camera.stretch()} * half;
    rect({camera.star() - reach, reach * 2});

    const float closer = std::max(camera.zoom() / std::max(camera.fit_zoom(), 1e-6f), 1.0f);
    shader_->set("col", colour_of(scene.star));
    shader_->set("core", scene.star_radius / half);
    shader_->set("strength", strength_of(scene.star.kind()) / std::pow(closer, THINS));
    shader_->set("seed", float(hash_text(scene.star.id()) % 97));
    shader_->set("motion_scale", UiKit::reduce_motion() ? 0.0f : 1.0f);
    shader_->set("quality", scene.full_quality ? 1 : 0);
    shader_->set("time", float(std::fmod(scene.time, JOINS)));
}
