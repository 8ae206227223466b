#include "rules/planetary_ops/ExplorationGrid.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/planetary_ops/FieldOrders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float REFRESH = 0.14f;                       // seconds
constexpr float CLEAR = 0.7f;                          // full sight up to this part of a radius, then it fades
constexpr float KNOWN_GROUND = 0.095f;                 // around the deposit, from orbit
constexpr int COLUMNS = ExplorationGrid::COLUMNS, ROWS = ExplorationGrid::ROWS;

// By the distance in parts of the radius, squared.
uint8_t brightness(float away_squared) {
    if (away_squared <= CLEAR * CLEAR) return 255;
    const float t = (std::sqrt(away_squared) - CLEAR) / (1 - CLEAR);
    return uint8_t(255 * (1 - t * t * (3 - 2 * t)) + 0.5f);
}

// A disc of sight; cells keep the best that they had.
void stamp(ExplorationGrid::Cells& cells, Vec2 at, float radius) {
    auto cell = [](float place, int count) { return clamp(int(std::floor(place)), 0, count - 1); };
    const int left = cell((at.x - radius) * COLUMNS, COLUMNS), right = cell((at.x + radius) * COLUMNS + 1, COLUMNS);
    const int top = cell((at.y - radius) * ROWS, ROWS), bottom = cell((at.y + radius) * ROWS + 1, ROWS);
    auto squared = [radius](float place, float from) { return (place - from) / radius * ((place - from) / radius); };
    std::array<float, COLUMNS> across;
    for (int column = left; column <= right; ++column) across[size_t(column)] = squared((float(column) + 0.5f) / COLUMNS, at.x);
    for (int row = top; row <= bottom; ++row) {
        const float down = squared((float(row) + 0.5f) / ROWS, at.y);
        for (int column = left; column <= right; ++column) {
            uint8_t& seen = cells[size_t(row) * COLUMNS + size_t(column)];
            const float away = across[size_t(column)] + down;
            if (seen < 255 && away < 1) seen = std::max(seen, brightness(away));
        }
    }
}

}

size_t ExplorationGrid::index(Vec2 point) {
    const int column = clamp(int(point.x * COLUMNS), 0, COLUMNS - 1), row = clamp(int(point.y * ROWS), 0, ROWS - 1);
    return size_t(row) * COLUMNS + size_t(column);
}

// Buildings never move: what they see is worked out once.
void ExplorationGrid::look_around(const Field& field) {
    auto see = [&](Cells& cells, Vec2 at, float radius) { stamp(cells, at, radius * field.army_bonuses.sight); };
    const float now = field.army_bonuses.sight + 2 * float(field.turret_done + 2 * field.relay_done + 4 * field.beacon);
    if (std::exchange(standing_, now) != now) {
        from_buildings_.fill(0);
        see(from_buildings_, Field::BASE, 0.245f);
        if (field.turret_done) see(from_buildings_, Field::TURRET, 0.245f);
        if (field.relay_done) see(from_buildings_, Field::RELAY, 0.24f);
        if (field.beacon) see(from_buildings_, Field::RELAY, 0.31f);
    }
    sight = from_buildings_;
    see(sight, field.carrier, 0.175f);
    see(sight, field.engineer, 0.185f);
    see(sight, field.guard, 0.245f + 0.012f * field.rank(Landing::Branch::Recon));
    if (field.specialist_hired) see(sight, field.specialist, 0.21f);
    if (field.reserve_ready) see(sight, field.reserve, FieldOrders::design_of(field.reserve_role).sight);

    for (size_t i = 0; i < sight.size(); ++i) memory[i] = std::max(memory[i], sight[i]);
    ++looks;
}

void ExplorationGrid::advance(const Field& field, float dt) {
    if ((waited += dt) < REFRESH) return;
    waited = 0;
    look_around(field);
}

Text ExplorationGrid::saved() const { return text::base64({reinterpret_cast<const char*>(memory.data()), memory.size()}); }

void ExplorationGrid::restore(const Field& field, const Text& saved) {
    const std::string bytes = text::from_base64(saved);
    if (bytes.size() == memory.size()) std::copy(bytes.begin(), bytes.end(), memory.begin());
    stamp(memory, Field::DEPOSIT, KNOWN_GROUND);
    look_around(field);
}
