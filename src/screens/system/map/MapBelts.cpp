#include "screens/system/map/MapBelts.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "kit/PhoneSizes.h"
#include "rules/system/SystemLogic.h"

namespace {

constexpr float BELT_WIDTH = 10, OUTER_BELT_WIDTH = 16;
constexpr float BELT_SPREAD = 0.075f, WIDEST_BELT = 170;   // of its rocks: a share of the orbit, in world units
constexpr float LEAST_SPREAD = 9;                       // on the screen
constexpr int ROCKS = 420, FEW_ROCKS = 180;
constexpr Vec2 GRAVEL = {-0.6663f, -0.7457f};          // how far round from each rock lies what is too fine to be one
constexpr float ROCK = 0.02f;                          // the smallest rocks: a share of the width of an Earth
constexpr float SPECK = 1.9f;                          // smaller rocks need no shape
constexpr Colour UNKNOWN_DARK = {0.16f, 0.17f, 0.2f}, UNKNOWN_LIGHT = {0.36f, 0.38f, 0.44f};

float width_of(const MapBody& belt) { return belt.outer_belt ? OUTER_BELT_WIDTH : BELT_WIDTH; }

void dot(Canvas& canvas, Vec2 at, float size, const Colour& colour) {
    canvas.rect({at - Vec2{size, size}, Vec2{size, size} * 2}, colour);
}

// Rocks large enough to have a shape: rugged and bright toward the star, the largest with soft edges.
class RockMesh {
public:
    void add(Vec2 at, float size, Vec2 toward_star, const Colour& night, const Colour& day, int number) {
        const bool soft = size > SOFT_FROM;
        const uint32_t middle = uint32_t(points_.size()), corners = soft ? 7 : 5, each = soft ? 2 : 1;
        points_.push_back(at);
        colours_.push_back(night.mix(day, 0.55f));
        for (uint32_t k = 0; k < corners; ++k) {
            const float wild = std::sin(float(number) * 12.9f + float(k) * 4.7f);
            const Vec2 way = Vec2::from_angle(float(k) * float(TAU) / float(corners) + float(number));
            const float radius = size * (0.86f + 0.24f * wild);
            const Colour colour = night.mix(day, clamp(0.4f + 0.75f * way.dot(toward_star), 0.0f, 1.0f));
            const uint32_t here = middle + 1 + each * k, next = middle + 1 + each * ((k + 1) % corners);
            points_.push_back(at + way * radius);
            colours_.push_back(colour);
            triangles_.insert(triangles_.end(), {middle, here, next});
            if (!soft) continue;
            points_.push_back(at + way * (radius + 0.8f));
            colours_.push_back(colour.with_alpha(0));
            triangles_.insert(triangles_.end(), {here, here + 1, next, next, here + 1, next + 1});
        }
    }

    void draw(Canvas& canvas) const {
        if (!triangles_.empty()) canvas.mesh(points_, triangles_, colours_);
    }

private:
    static constexpr float SOFT_FROM = 3;

    std::vector<Vec2> points_;
    std::vector<Colour> colours_;
    std::vector<uint32_t> triangles_;
};

}


void MapBelts::read(const MapScene& scene) {
    rocks_.clear();
    for (size_t i = 0; i < scene.bodies.size(); ++i) rocks_.push_back(rocks_of(scene, i));
}

std::vector<MapBelts::Rock> MapBelts::rocks_of(const MapScene& scene, size_t index) {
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


void MapBelts::draw(Canvas& canvas, const MapScene& scene) const {
    for (size_t i = 0; i < rocks_.size() && i < scene.bodies.size(); ++i)
        if (!rocks_[i].empty() && !scene.bodies[i].devoured()) draw_belt(canvas, scene, i);
}

void MapBelts::draw_belt(Canvas& canvas, const MapScene& scene, size_t index) const {
    const MapBody& belt = scene.bodies[index];
    const bool selected = int64_t(index) == scene.selected();
    const Colour light = belt.scanned() ? belt.look.light_rock : UNKNOWN_LIGHT;
    const float radius = scene.orbit_radius(int64_t(index));
    const float width = std::max(width_of(belt) * scene.camera.zoom(), UiKit::is_phone() ? 6.0f : 4.0f);
    const float breath = 0.85f + 0.15f * float(std::sin(0.8 * scene.time + double(index)));

    const float spread = std::max(std::min(BELT_SPREAD * radius, WIDEST_BELT * scene.camera.zoom()), std::max(LEAST_SPREAD, width));
    canvas.set_transform(scene.camera.plane());
    for (float share : {1.8f, 1.1f, 0.6f}) canvas.circle({}, radius, light.with_alpha(0.028f), share * spread);
    canvas.circle({}, radius, selected ? palette::CYAN.with_alpha(0.14f) : light.with_alpha(0.1f), 2 * width);
    canvas.circle({}, radius, light.with_alpha(0.11f * breath), width);
    canvas.circle({}, radius, light.with_alpha(0.16f * breath), std::max(1.0f, 0.35f * width));
    if (selected)
        for (float side : {-0.9f, 0.9f}) canvas.circle({}, radius + side * width, palette::CYAN.with_alpha(0.35f));
    canvas.reset_transform();
    draw_rocks(canvas, scene, index, spread / width_of(belt));
}

// The inner edge runs ahead of the outer one.
void MapBelts::draw_rocks(Canvas& canvas, const MapScene& scene, size_t index, float spread) const {
    const MapBody& belt = scene.bodies[index];
    const Colour dark = belt.scanned() ? belt.look.dark_rock : UNKNOWN_DARK, light = belt.scanned() ? belt.look.light_rock : UNKNOWN_LIGHT;
    const float spin = float(scene.orbit_angle(0, std::max(belt.au, 0.05))), orbit = scene.orbit_radius(int64_t(index));
    const float unit = ROCK * scene.earth_width();
    const int glint = int(std::fmod(1.5 * scene.time, 11));
    RockMesh mesh;
    int number = 0;
    for (const Rock& rock : rocks_[index]) {
        ++number;
        const Vec2 out = Vec2::from_angle(rock.angle + spin * (1 - 0.012f * rock.offset));
        const Vec2 way = {out.x * GRAVEL.x - out.y * GRAVEL.y, out.x * GRAVEL.y + out.y * GRAVEL.x};
        const Vec2 grain = scene.camera.star() + scene.camera.leant(way * (orbit - 1.2f * rock.offset * spread));
        if (scene.in_view(grain, 0)) dot(canvas, grain, 0.75f, light.with_alpha(0.55f * rock.shade));
        const Vec2 from_star = scene.camera.leant(out * (orbit + rock.offset * spread)), at = scene.camera.star() + from_star;
        if (!scene.in_view(at, 6)) continue;

        const float size = std::max((0.7f + 0.3f * rock.size) * rock.size * unit, 1.15f);
        const Colour night = dark.darkened(1 - rock.shade), day = light.darkened(1 - rock.shade);
        if (size <= SPECK) {
            dot(canvas, at, size, night);
            dot(canvas, at - from_star.normalized() * (0.3f * size), 0.62f * size, day.with_alpha(0.95f));
        } else {
            mesh.add(at, size, -from_star.normalized(), night, (number + glint) % 11 == 0 ? day.lightened(0.5f) : day, number);
        }
    }
    mesh.draw(canvas);
}
