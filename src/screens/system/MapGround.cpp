#include "screens/system/MapGround.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"

namespace {

constexpr int64_t STARS_SEED = 20281109;
constexpr int STARS = 120;
constexpr float DRIFT = 0.04f;                         // small stars follow the view that little
constexpr float DARKNESS = 0.42f;                      // reach of the dark around the star, in shares of the map
constexpr Colour ORBIT = {0.6f, 0.72f, 0.95f, 0.24f};
constexpr float WAKE_TURN = 1.25f, WAKE_LENGTH = 620;   // behind a world on its orbit: radians, but never longer than this
constexpr float HALO = 2.4f, LEAST_HALO = 13;           // in radii of the world, and in units of the map

Colour glow_of(const MapBody& body) { return body.scanned() ? body.look.glow : UNKNOWN_GLOW; }

float wrapped(float v, float by) { return float(posmod(double(v), double(by))); }

void draw_dashed_ring(Canvas& canvas, Vec2 center, float radius, float turn) {
    constexpr int DASHES = 36;
    constexpr float STEP = float(TAU) / DASHES;
    for (int i = 0; i < DASHES; ++i) {
        float from = turn + STEP * float(i);
        canvas.arc(center, radius, from, from + STEP / 2, palette::CYAN.with_alpha(0.6f), 1.4f);
    }
}

// What a world leaves behind on its orbit: a thread of its own light, which shows the way it goes.
void draw_wake(Canvas& canvas, Vec2 center, float radius, Vec2 world, const Colour& colour) {
    constexpr int PIECES = 40;
    const float turn = std::min(WAKE_TURN, WAKE_LENGTH / std::max(radius, 1.0f)), start = (world - center).angle();
    Vec2 points[PIECES + 1];
    Colour colours[PIECES + 1];
    float widths[PIECES + 1];
    for (int i = 0; i <= PIECES; ++i) {
        const float gone = float(i) / PIECES, left = 1 - gone;
        points[i] = center + Vec2::from_angle(start - turn * gone, radius);
        colours[i] = colour.with_alpha(0.6f * left * left);
        widths[i] = 0.8f + 1.2f * left;
    }
    canvas.tapered(points, colours, widths);
}

void draw_lit_ring(Canvas& canvas, Vec2 center, float radius) {
    for (float g = 3; g > 0; --g) canvas.circle(center, radius, palette::CYAN.with_alpha(0.045f / g), 1.2f + 3 * g);
    canvas.circle(center, radius, palette::CYAN.with_alpha(0.35f));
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


// The sky is deepest behind the star, so that its light and the worlds stand out.
void MapGround::draw_stars(Canvas& canvas, const MapScene& scene) const {
    const float reach = DARKNESS * std::max(scene.size.x, scene.size.y);
    if (scene.shown()) canvas.disc(scene.camera.star(), reach, {0, 0, 0.015f, 0.45f}, {0, 0, 0.015f, 0});
    Vec2 drift = scene.camera.star() * DRIFT;
    for (const Star& star : stars_) {
        Vec2 at = {wrapped(star.place.x * scene.size.x + drift.x, scene.size.x), wrapped(star.place.y * scene.size.y + drift.y, scene.size.y)};
        canvas.disc(at, star.radius, palette::WHITE.with_alpha(0.6f * star.opacity));
    }
}

void MapGround::draw_habitable_zone(Canvas& canvas, const MapScene& scene) const {
    if (zone_to_ <= 0) return;

    const Vec2 center = scene.camera.star();
    const float from = zone_from_ * scene.camera.zoom(), to = zone_to_ * scene.camera.zoom();
    canvas.circle(center, (from + to) / 2, palette::LIME.with_alpha(0.016f), std::max(2.0f, to - from));
    for (float edge : {from, to}) canvas.circle(center, edge, palette::LIME.with_alpha(0.05f));
}

void MapGround::draw_orbits(Canvas& canvas, const MapScene& scene) const {
    for (size_t i = 0; i < scene.bodies.size(); ++i) {
        const MapBody& body = scene.bodies[i];
        if (body.parent >= 0 || body.devoured()) continue;

        const Vec2 center = scene.camera.star();
        const float radius = scene.orbit_radius(int64_t(i));
        const bool selected = int64_t(i) == scene.selected();
        if (body.belt && selected) draw_dashed_ring(canvas, center, radius, float(std::fmod(0.004 * scene.time, TAU)));
        if (!body.belt && selected) draw_lit_ring(canvas, center, radius);
        if (!body.belt && !selected) canvas.circle(center, radius, ORBIT);
        if (!body.belt) draw_wake(canvas, center, radius, body.at, glow_of(body));
    }
}

void MapGround::draw_halos(Canvas& canvas, const MapScene& scene) const {
    for (const MapBody& body : scene.bodies) {
        if (body.belt || body.devoured() || body.mode != MoonMode::Full || body.parent >= 0) continue;
        const float reach = std::max(HALO * body.radius, LEAST_HALO);
        if (!scene.in_view(body.at, reach)) continue;
        const Colour colour = glow_of(body);
        const float opacity = reach > LEAST_HALO ? 0.13f : 0.24f;
        for (float share : {1.0f, 0.72f, 0.48f}) canvas.disc(body.at, share * reach, colour.with_alpha(opacity), colour.with_alpha(0));
    }
}
