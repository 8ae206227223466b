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
constexpr float DARKNESS = 0.42f;                      // reach of the dark around the star, in shares of the map
constexpr float BELT_WIDTH = 10, OUTER_BELT_WIDTH = 16;
constexpr Colour ORBIT = {0.6f, 0.72f, 0.95f, 0.24f};
constexpr float WAKE_TURN = 1.25f, WAKE_LENGTH = 620;   // behind a world on its orbit: radians, but never longer than this
constexpr float HALO = 2.4f, LEAST_HALO = 13;           // in radii of the world, and in units of the map
constexpr float BELT_SPREAD = 0.055f, WIDEST_BELT = 170;   // of its rocks: a share of the orbit, in world units
constexpr float LEAST_SPREAD = 7;                       // on the screen
constexpr int ROCKS = 420, FEW_ROCKS = 180;
constexpr Vec2 GRAVEL[] = {{0.7648f, 0.6442f}, {-0.6663f, 0.7457f}, {-0.5748f, -0.8183f}};   // ways to go round from each rock
constexpr float SPECK = 1.9f;                          // smaller rocks need no shape
constexpr Colour UNKNOWN_DARK = {0.16f, 0.17f, 0.2f}, UNKNOWN_LIGHT = {0.36f, 0.38f, 0.44f};

Colour glow_of(const MapBody& body) { return body.scanned() ? body.look.glow : UNKNOWN_GLOW; }

float width_of(const MapBody& belt) { return belt.outer_belt ? OUTER_BELT_WIDTH : BELT_WIDTH; }

float wrapped(float v, float by) { return float(posmod(double(v), double(by))); }

void dot(Canvas& canvas, Vec2 at, float size, const Colour& colour) {
    canvas.rect({at - Vec2{size, size}, Vec2{size, size} * 2}, colour);
}

// Rocks large enough to have a shape: rugged, bright toward the star, with soft edges.
class RockMesh {
public:
    void add(Vec2 at, float size, Vec2 toward_star, const Colour& night, const Colour& day, int number) {
        const uint32_t middle = uint32_t(points_.size());
        points_.push_back(at);
        colours_.push_back(night.mix(day, 0.55f));
        for (uint32_t k = 0; k < CORNERS; ++k) {
            const float wild = std::sin(float(number) * 12.9f + float(k) * 4.7f);
            const Vec2 way = Vec2::from_angle(float(k) * float(TAU) / CORNERS + float(number));
            const float radius = size * (0.86f + 0.24f * wild);
            const Colour colour = night.mix(day, clamp(0.4f + 0.75f * way.dot(toward_star), 0.0f, 1.0f));
            points_.push_back(at + way * radius);
            points_.push_back(at + way * (radius + 0.8f));
            colours_.push_back(colour);
            colours_.push_back(colour.with_alpha(0));
            const uint32_t here = middle + 1 + 2 * k, next = middle + 1 + 2 * ((k + 1) % CORNERS);
            triangles_.insert(triangles_.end(), {middle, here, next, here, here + 1, next, next, here + 1, next + 1});
        }
    }

    void draw(Canvas& canvas) const {
        if (!triangles_.empty()) canvas.mesh(points_, triangles_, colours_);
    }

private:
    static constexpr uint32_t CORNERS = 7;

    std::vector<Vec2> points_;
    std::vector<Colour> colours_;
    std::vector<uint32_t> triangles_;
};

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

    const float spread = std::max(std::min(BELT_SPREAD * radius, WIDEST_BELT * scene.camera.zoom()), std::max(LEAST_SPREAD, width));
    for (float share : {2.2f, 1.8f, 1.45f, 1.1f, 0.8f, 0.5f}) canvas.circle(center, radius, light.with_alpha(0.014f), share * spread);
    canvas.circle(center, radius, selected ? palette::CYAN.with_alpha(0.14f) : light.with_alpha(0.1f), 2 * width);
    canvas.circle(center, radius, light.with_alpha(0.11f * breath), width);
    canvas.circle(center, radius, light.with_alpha(0.16f * breath), std::max(1.0f, 0.35f * width));
    if (selected)
        for (float side : {-0.9f, 0.9f}) canvas.circle(center, radius + side * width, palette::CYAN.with_alpha(0.35f));
    draw_rocks(canvas, scene, index, spread / width_of(belt));
}

// The inner edge runs ahead of the outer one.
void MapGround::draw_rocks(Canvas& canvas, const MapScene& scene, size_t index, float spread) const {
    const MapBody& belt = scene.bodies[index];
    const Colour dark = belt.scanned() ? belt.look.dark_rock : UNKNOWN_DARK, light = belt.scanned() ? belt.look.light_rock : UNKNOWN_LIGHT;
    const float spin = float(scene.orbit_angle(0, std::max(belt.au, 0.05))), orbit = scene.orbit_radius(int64_t(index));
    const int glint = int(std::fmod(1.5 * scene.time, 11));
    RockMesh mesh;
    int number = 0;
    for (const Rock& rock : rocks_[index]) {
        ++number;
        const Vec2 out = Vec2::from_angle(rock.angle + spin * (1 - 0.012f * rock.offset));
        for (Vec2 turn : GRAVEL) {                     // too fine to be rocks of its own
            const Vec2 way = {out.x * turn.x - out.y * turn.y, out.x * turn.y + out.y * turn.x};
            const Vec2 grain = scene.camera.star() + way * (orbit + rock.offset * spread * turn.y);
            if (scene.in_view(grain, 0)) dot(canvas, grain, 0.6f, light.with_alpha(0.45f * rock.shade));
        }
        const Vec2 at = scene.camera.star() + out * (orbit + rock.offset * spread);
        if (!scene.in_view(at, 6)) continue;

        const float size = std::max(0.7f * rock.size * scene.body_scale(), 1.15f);
        const Colour night = dark.darkened(1 - rock.shade), day = light.darkened(1 - rock.shade);
        if (size <= SPECK) {
            dot(canvas, at, size, night);
            dot(canvas, at - out * (0.3f * size), 0.62f * size, day.with_alpha(0.95f));
        } else {
            mesh.add(at, size, -out, night, (number + glint) % 11 == 0 ? day.lightened(0.5f) : day, number);
        }
    }
    mesh.draw(canvas);
}
