#include "screens/system/map/MapGround.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/system/map/MapStrokes.h"

namespace {

constexpr int64_t STARS_SEED = 20281109;
constexpr int STARS = 120;
constexpr float DRIFT = 0.04f;                         // small stars follow the view that little
constexpr float NEAR_SIDE = 0.15f;                     // so much more light has the near half of an orbit
constexpr Colour ORBIT = {0.6f, 0.72f, 0.95f};
constexpr float ORBIT_LIGHT = 0.26f;
constexpr float WAKE_TURN = 2.1f, WAKE_LENGTH = 900;    // behind a world on its orbit: radians, but never longer than this
constexpr float HALO = 1.75f, LEAST_HALO = 13;          // in radii of the world, and in units of the map

Colour glow_of(const MapBody& body) { return body.scanned() ? body.look.glow : UNKNOWN_GLOW; }

float wrapped(float v, float by) { return float(posmod(double(v), double(by))); }

void draw_dashed_ring(Canvas& canvas, float radius, float turn) {
    constexpr int DASHES = 36;
    constexpr float STEP = float(TAU) / DASHES;
    for (int i = 0; i < DASHES; ++i) {
        float from = turn + STEP * float(i);
        canvas.arc({}, radius, from, from + STEP / 2, palette::CYAN.with_alpha(0.6f), 1.4f);
    }
}

// What a world leaves behind on its orbit: a thread of its own light, which shows the way it goes.
void draw_wake(Canvas& canvas, const MapScene& scene, float radius, Vec2 world, const Colour& colour) {
    constexpr int PIECES = 40;
    const float turn = std::min(WAKE_TURN, WAKE_LENGTH / std::max(radius, 1.0f)),
                start = scene.camera.flat(world - scene.camera.star()).angle();
    draw_tail<PIECES>(canvas, [&](int i) {
        const float gone = float(i) / PIECES, left = 1 - gone;
        return TailPart{scene.on_orbit(radius, start - turn * gone), colour.with_alpha(0.75f * left * left), 0.8f + 1.8f * left};
    });
}

// One looks at it from the side: what is nearer is brighter.
void draw_orbit(Canvas& canvas, float radius, Vec2 near_side, const Colour& colour) {
    canvas.circle({}, radius, colour.with_alpha(ORBIT_LIGHT));
    if (near_side == Vec2()) return;
    for (float half : {1.25f, 0.7f})
        canvas.arc({}, radius, near_side.angle() - half, near_side.angle() + half, colour.with_alpha(NEAR_SIDE), 1.3f);
}

void draw_lit_ring(Canvas& canvas, float radius) {
    for (float g = 3; g > 0; --g) canvas.circle({}, radius, palette::CYAN.with_alpha(0.045f / g), 1.2f + 3 * g);
    canvas.circle({}, radius, palette::CYAN.with_alpha(0.45f));
}

}


MapGround::MapGround() {
    Random random(STARS_SEED);
    for (int i = 0; i < STARS; ++i) {
        Star star;
        star.place.x = float(random.real());
        star.place.y = float(random.real());
        star.radius = float(random.real(0.5, 1.3));
        star.opacity = float(random.real(0.1, 0.4));
        stars_.push_back(star);
    }
}

void MapGround::read(const MapScene& scene) {
    SystemGen::HabitableZone zone = SystemGen::hz_of(scene.star);
    zone_from_ = zone.outer > 0 ? scene.orbits.at(zone.inner) : 0;
    zone_to_ = zone.outer > 0 ? scene.orbits.at(zone.outer) : 0;
}


void MapGround::draw_stars(Canvas& canvas, const MapScene& scene) const {
    Vec2 drift = scene.camera.star() * DRIFT;
    for (const Star& star : stars_) {
        const Vec2 at = {wrapped(star.place.x * scene.window.w + drift.x, scene.window.w),
                         wrapped(star.place.y * scene.window.h + drift.y, scene.window.h)};
        canvas.disc(scene.window.position() + at, star.radius, palette::WHITE.with_alpha(0.6f * star.opacity));
    }
}

void MapGround::draw_habitable_zone(Canvas& canvas, const MapScene& scene) const {
    if (zone_to_ <= 0) return;

    const float from = zone_from_ * scene.camera.zoom(), to = zone_to_ * scene.camera.zoom();
    canvas.set_transform(scene.camera.plane());
    canvas.circle({}, (from + to) / 2, palette::LIME.with_alpha(0.035f), std::max(2.0f, to - from));
    for (float edge : {from, to}) canvas.circle({}, edge, palette::LIME.with_alpha(0.02f));
    canvas.reset_transform();
}

void MapGround::draw_orbits(Canvas& canvas, const MapScene& scene) const {
    for (size_t i = 0; i < scene.bodies.size(); ++i) {
        const MapBody& body = scene.bodies[i];
        if (body.parent >= 0 || body.devoured()) continue;

        const float radius = scene.orbit_radius(int64_t(i));
        const bool selected = int64_t(i) == scene.selected();
        canvas.set_transform(scene.camera.plane());
        if (body.belt && selected) draw_dashed_ring(canvas, radius, float(std::fmod(0.004 * scene.time, TAU)));
        if (!body.belt && selected) draw_lit_ring(canvas, radius);
        if (!body.belt && !selected) draw_orbit(canvas, radius, scene.camera.near_side(), ORBIT.mix_rgb(glow_of(body), 0.35f));
        canvas.reset_transform();
        if (!body.belt) draw_wake(canvas, scene, radius, body.at, glow_of(body));
    }
}

void MapGround::draw_halos(Canvas& canvas, const MapScene& scene) const {
    for (const MapBody& body : scene.bodies) {
        if (body.belt || body.devoured() || body.mode != MoonMode::Full || body.parent >= 0) continue;
        const float reach = std::max(HALO * body.radius, LEAST_HALO);
        if (!scene.in_view(body.at, reach)) continue;
        const Colour colour = glow_of(body);
        const float opacity = reach > LEAST_HALO ? 0.13f : 0.24f;
        for (float share : {1.0f, 0.7f}) canvas.disc(body.at, share * reach, colour.with_alpha(opacity), colour.with_alpha(0));
    }
}
