#include "screens/system/MapGround.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SystemLogic.h"

namespace {

constexpr int64_t STARS_SEED = 20281109;
constexpr int STARS = 120;
constexpr float DRIFT = 0.04f;                         // small stars follow the view that little
constexpr float DARKNESS = 0.36f;                      // reach of the dark around the star, in shares of the map
constexpr float BELT_WIDTH = 10, OUTER_BELT_WIDTH = 16;
constexpr float ORBIT_OPACITY = 0.15f;
constexpr int ROCKS = 420, FEW_ROCKS = 180;
constexpr float SQUARE_UP_TO = 1.9f;                   // smaller rocks need no round shape
constexpr Colour UNKNOWN_DARK = {0.16f, 0.17f, 0.2f}, UNKNOWN_LIGHT = {0.36f, 0.38f, 0.44f};

float width_of(const MapBody& belt) { return belt.outer_belt ? OUTER_BELT_WIDTH : BELT_WIDTH; }

float wrapped(float v, float by) { return float(posmod(double(v), double(by))); }

void dot(Canvas& canvas, Vec2 at, float size, const Colour& colour) {
    if (size <= SQUARE_UP_TO) canvas.rect({at - Vec2{size, size}, Vec2{size, size} * 2}, colour);
    else canvas.disc(at, size, colour);
}

void draw_dashed_ring(Canvas& canvas, Vec2 center, float radius, float turn) {
    constexpr int DASHES = 36;
    constexpr float STEP = float(TAU) / DASHES;
    for (int i = 0; i < DASHES; ++i) {
        float from = turn + STEP * float(i);
        canvas.arc(center, radius, from, from + STEP / 2, palette::CYAN.with_alpha(0.6f), 1.4f);
    }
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
    rocks_.clear();
    for (size_t i = 0; i < scene.bodies.size(); ++i) rocks_.push_back(rocks_of(scene, i));
}

std::vector<MapGround::Rock> MapGround::rocks_of(const MapScene& scene, size_t index) {
    const MapBody& belt = scene.bodies[index];
    if (!belt.belt || belt.devoured()) return {};

    Random random(SystemLogic::body_seed(belt.record, int64_t(index)) + 77);
    std::vector<Rock> rocks(size_t(scene.full_quality ? ROCKS : FEW_ROCKS));
    for (Rock& rock : rocks) {
        rock.angle = float(random.real() * TAU);
        rock.offset = float(random.normal(0, 0.42)) * width_of(belt);
        rock.size = 0.9f + 2 * float(std::pow(random.real(), 3));
        rock.shade = float(random.real(0.55, 1));
    }
    return rocks;
}


// The sky is deepest behind the star, so that its light and the worlds stand out.
void MapGround::draw_stars(Canvas& canvas, const MapScene& scene) const {
    const float reach = DARKNESS * std::max(scene.size.x, scene.size.y);
    if (scene.shown()) canvas.disc(scene.camera.star(), reach, {0, 0, 0.01f, 0.6f}, {0, 0, 0.01f, 0});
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
        if (!body.belt && !selected) canvas.circle(center, radius, palette::MUTED.with_alpha(ORBIT_OPACITY));
    }
}


void MapGround::draw_belts(Canvas& canvas, const MapScene& scene) const {
    for (size_t i = 0; i < rocks_.size() && i < scene.bodies.size(); ++i)
        if (!rocks_[i].empty() && !scene.bodies[i].devoured()) draw_belt(canvas, scene, i);
}

void MapGround::draw_belt(Canvas& canvas, const MapScene& scene, size_t index) const {
    const MapBody& belt = scene.bodies[index];
    const bool selected = int64_t(index) == scene.selected();
    const Vec2 center = scene.camera.star();
    const Colour light = belt.scanned() ? belt.look.light_rock : UNKNOWN_LIGHT;
    const float radius = scene.orbit_radius(int64_t(index));
    const float width = std::max(width_of(belt) * scene.camera.zoom(), Data::is_phone() ? 6.0f : 4.0f);
    const float breath = 0.85f + 0.15f * float(std::sin(0.8 * scene.time + double(index)));

    canvas.circle(center, radius, selected ? palette::CYAN.with_alpha(0.14f) : light.with_alpha(0.1f), 2 * width);
    canvas.circle(center, radius, light.with_alpha(0.11f * breath), width);
    canvas.circle(center, radius, light.with_alpha(0.16f * breath), std::max(1.0f, 0.35f * width));
    if (selected)
        for (float side : {-0.9f, 0.9f}) canvas.circle(center, radius + side * width, palette::CYAN.with_alpha(0.35f));
    draw_rocks(canvas, scene, index);
}

// The inner edge runs ahead of the outer one. Rocks are dark, with a lit face toward the star.
void MapGround::draw_rocks(Canvas& canvas, const MapScene& scene, size_t index) const {
    const MapBody& belt = scene.bodies[index];
    const Colour dark = belt.scanned() ? belt.look.dark_rock : UNKNOWN_DARK, light = belt.scanned() ? belt.look.light_rock : UNKNOWN_LIGHT;
    const float spin = float(scene.orbit_angle(0, std::max(belt.au, 0.05))), orbit = scene.orbit_radius(int64_t(index));
    const int glint = int(std::fmod(1.5 * scene.time, 11));

    struct Seen {
        Vec2 at, out;
        float size, shade;
        bool glints;
    };
    std::vector<Seen> seen;
    int number = 0;
    for (const Rock& rock : rocks_[index]) {
        ++number;
        Vec2 out = Vec2::from_angle(rock.angle + spin * (1 - 0.012f * rock.offset));
        Vec2 at = scene.camera.star() + out * (orbit + rock.offset * scene.camera.zoom());
        if (!scene.in_view(at, 6)) continue;
        float size = std::max(0.7f * rock.size * scene.body_scale(), 1.15f);
        seen.push_back({at, out, size, rock.shade, size > SQUARE_UP_TO && (number + glint) % 11 == 0});
    }
    for (const Seen& rock : seen) dot(canvas, rock.at, rock.size, dark.darkened(1 - rock.shade));
    for (const Seen& rock : seen) {
        dot(canvas, rock.at - rock.out * (0.3f * rock.size), 0.62f * rock.size, light.darkened(1 - rock.shade).with_alpha(0.95f));
        if (rock.glints) canvas.disc(rock.at - rock.out * (0.4f * rock.size), 0.3f * rock.size, {1, 1, 1, 0.8f});
    }
}
