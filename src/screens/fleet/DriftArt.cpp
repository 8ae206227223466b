#include "screens/fleet/DriftArt.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "screens/system/marks/CometView.h"

#include <glm/glm.hpp>
#include <vector>

namespace {

constexpr const char* SURFACES = "assets/planet_variants/asteroid.webp";
constexpr int SURFACE_COLUMNS = 5, SURFACE_ROWS = 4;
constexpr int RINGS = 14, SPOKES = 40, BUMPS = 9, CRATERS = 7;

using Spot = glm::vec3;

const Spot LIGHT = {-0.56f, -0.62f, 0.55f};        // from the upper left, a little in front

// A lump with waves and craters, seen from the front.
class Lump {
public:
    explicit Lump(Random& random) {
        for (Wave& wave : waves_) {
            const float steep = float(random.real(1.2, 4.5));
            wave = {any_way(random) * steep, float(random.real() * TAU), 0.2f / steep};
        }
        for (Crater& crater : craters_) crater = {any_way(random), float(random.real(0.15, 0.42))};
    }

    static Spot any_way(Random& random) {
        const double height = random.real(-1, 1), turn = random.real() * TAU, reach = std::sqrt(1 - height * height);
        return {float(reach * std::cos(turn)), float(reach * std::sin(turn)), float(height)};
    }

    Spot surface(const Spot& way) const {
        float reach = 0.84f;
        for (const Wave& wave : waves_) reach += wave.height * std::sin(glm::dot(wave.way, way) + wave.shift);
        for (const Crater& crater : craters_) {
            const float from_center = std::sqrt(std::max(2 - 2 * glm::dot(crater.way, way), 0.0f)) / crater.width;
            if (from_center < 1) reach -= 0.3f * crater.width * (1 - from_center * from_center);
        }
        return way * reach;
    }

    float light(const Spot& way) const {
        constexpr float NEAR = 0.05f;
        const Spot aside = glm::normalize(glm::cross(way, Spot{0.31f, 0.95f, 0.02f})), along = glm::cross(way, aside), here = surface(way);
        auto beside = [&](const Spot& step) { return surface(glm::normalize(way + step * NEAR)) - here; };
        const Spot out = glm::normalize(glm::cross(beside(aside), beside(along)));
        return std::max(glm::dot(out, LIGHT) * (glm::dot(out, way) < 0 ? -1.0f : 1.0f), 0.0f);
    }

private:
    struct Wave { Spot way; float shift, height; };
    struct Crater { Spot way; float width; };
    Wave waves_[BUMPS];
    Crater craters_[CRATERS];
};

Texture surface_of(Random& random) {
    const Texture all = Texture::load(SURFACES);
    const Vec2 cell = {all.size().x / SURFACE_COLUMNS, all.size().y / SURFACE_ROWS};
    const float column = float(random.whole(0, SURFACE_COLUMNS - 1)), row = float(random.whole(0, SURFACE_ROWS - 1));
    return all ? all.cell({column * cell.x, row * cell.y, cell.x, cell.y}) : all;
}

}


void DriftArt::draw_rock(Canvas& canvas, Vec2 room, const Rock& rock) {
    Random random(rock.seed);
    const Texture skin = surface_of(random);
    const Lump lump(random);
    const Vec2 center = room / 2;
    const float reach = std::min(room.x, room.y) / 2 * rock.size;
    std::vector<Vec2> points, uvs;
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    for (int ring = 0; ring <= RINGS; ++ring)
        for (int spoke = 0; spoke < SPOKES; ++spoke) {
            const float from_front = float(PI / 2) * float(ring) / RINGS, turn = float(TAU) * float(spoke) / SPOKES;
            const Spot way = {std::sin(from_front) * std::cos(turn), std::sin(from_front) * std::sin(turn), std::cos(from_front)};
            const Spot at = lump.surface(way);
            const float light = 0.07f + 1.5f * lump.light(way);
            points.push_back(center + Vec2{at.x, at.y} * reach);
            uvs.push_back({0.5f + std::atan2(way.x, way.z) / float(TAU), 0.5f + std::asin(clamp(way.y, -1.0f, 1.0f)) / float(PI)});
            colours.push_back({std::min(light, 1.0f), std::min(0.97f * light, 1.0f), std::min(0.95f * light + 0.02f, 1.0f), 1});
            if (ring == RINGS) continue;
            const auto here = uint32_t(ring * SPOKES + spoke), next = uint32_t(ring * SPOKES + (spoke + 1) % SPOKES);
            for (uint32_t corner : {here, next, here + SPOKES, next, next + SPOKES, here + SPOKES}) triangles.push_back(corner);
        }
    canvas.mesh(points, triangles, colours, uvs, skin);
    for (int64_t i = 0; i < 5 * rock.veins; ++i) {
        const Spot way = glm::normalize(Spot{float(random.real(-0.8, 0.6)), float(random.real(-0.8, 0.6)), 0.7f}), at = lump.surface(way);
        const Vec2 place = center + Vec2{at.x, at.y} * reach;
        const float shine = float(random.real(0.3, 1));
        canvas.disc(place, 0.07f * reach * shine, palette::CYAN.with_alpha(0.5f * shine), palette::CYAN.with_alpha(0));
        canvas.disc(place, 0.013f * reach * shine + 0.4f, Colour{1, 1, 1, shine});
    }
}

void DriftArt::draw_dust(Canvas& canvas, Vec2 room, int64_t seed) {
    constexpr int GRAINS = 160;
    Random random(seed);
    const float reach = std::min(room.x, room.y) / 2;
    canvas.disc(room / 2, reach, Colour::hex(0x8c7a66, 0.16f), Colour::hex(0x8c7a66, 0));
    for (int i = 0; i < GRAINS; ++i) {
        const Vec2 at = room / 2 + Vec2{float(random.normal(0, 0.42)), float(random.normal(0, 0.24))} * reach;
        canvas.disc(at, float(random.real(0.4, 1.5)), Colour::hex(0xcbb9a2, float(random.real(0.25, 0.9))));
    }
}

// The hull comes apart in shards, each of which shows its own part of the ship.
void DriftArt::draw_wreck(Canvas& canvas, Vec2 room, const Texture& ship) {
    struct Shard { std::vector<Vec2> outline; Vec2 drift; float turn; };
    static const Shard shards[] = {
        {{{0, 0}, {0.34f, 0}, {0.28f, 0.3f}, {0.37f, 0.52f}, {0.3f, 1}, {0, 1}}, {-0.06f, 0.07f}, -0.32f},
        {{{0.34f, 0}, {0.66f, 0}, {0.6f, 0.24f}, {0.68f, 0.45f}, {0.37f, 0.52f}, {0.28f, 0.3f}}, {0.02f, -0.12f}, 0.18f},
        {{{0.37f, 0.52f}, {0.68f, 0.45f}, {0.61f, 0.75f}, {0.7f, 1}, {0.3f, 1}}, {-0.01f, 0.12f}, -0.12f},
        {{{0.66f, 0}, {1, 0}, {1, 1}, {0.7f, 1}, {0.61f, 0.75f}, {0.68f, 0.45f}, {0.6f, 0.24f}}, {0.09f, 0.02f}, 0.42f}};
    const float scale = std::min(room.x / std::max(ship.size().x, 1.0f), room.y / std::max(ship.size().y, 1.0f)) * 1.15f;
    const Vec2 hull = ship.size() * scale;
    canvas.disc(room / 2, std::min(room.x, room.y) / 2, palette::ORANGE.with_alpha(0.2f), palette::ORANGE.with_alpha(0));
    for (const Shard& shard : shards) {
        Vec2 middle;
        for (Vec2 corner : shard.outline) middle = middle + corner / float(shard.outline.size());
        std::vector<Vec2> points;
        for (Vec2 corner : shard.outline) points.push_back((corner - middle) * hull);
        const std::vector<Colour> tint(points.size(), Colour{0.62f, 0.6f, 0.66f, 1});
        canvas.push(room / 2 + (middle - Vec2{0.5f, 0.5f}) * hull + shard.drift * room, shard.turn);
        canvas.polygon(points, tint, shard.outline, ship);
        canvas.pop();
    }
}

void DriftArt::draw_comet(Canvas& canvas, Vec2 room) {
    CometView::draw_comet(canvas, {room * Vec2{0.3f, 0.68f}, Vec2{0.78f, -0.62f}, 0.8f * std::min(room.x, room.y), room.y / 90});
}
