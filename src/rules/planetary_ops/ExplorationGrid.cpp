#include "rules/planetary_ops/ExplorationGrid.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/planetary_ops/FieldOrders.h"

#include <algorithm>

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
    const int left = std::max(0, int(std::floor((at.x - radius) * COLUMNS))), right = std::min(COLUMNS - 1, int(std::ceil((at.x + radius) * COLUMNS)));
    const int top = std::max(0, int(std::floor((at.y - radius) * ROWS))), bottom = std::min(ROWS - 1, int(std::ceil((at.y + radius) * ROWS)));
    auto squared = [radius](float place, float from) { return (place - from) / radius * ((place - from) / radius); };
    std::array<float, COLUMNS> across;
    for (int column = left; column <= right; ++column) across[size_t(column)] = squared((float(column) + 0.5f) / COLUMNS, at.x);
    for (int row = top; row <= bottom; ++row) {
        const float down = squared((float(row) + 0.5f) / ROWS, at.y);
        for (int column = left; column <= right; ++column) {
            uint8_t& cell = cells[size_t(row) * COLUMNS + size_t(column)];
            const float away = across[size_t(column)] + down;
            if (cell < 255 && away < 1) cell = std::max(cell, brightness(away));
        }
    }
}

}

size_t ExplorationGrid::index(Vec2 point) {
    const int column = clamp(int(point.x * COLUMNS), 0, COLUMNS - 1), row = clamp(int(point.y * ROWS), 0, ROWS - 1);
    return size_t(row) * COLUMNS + size_t(column);
}

void ExplorationGrid::look_around(const Field& field) {
    sight.fill(0);
    auto from = [&](Vec2 at, float radius) { stamp(sight, at, radius * field.army_bonuses.sight); };
    from(Field::BASE, 0.245f);
    from(field.carrier, 0.175f);
    from(field.engineer, 0.185f);
    from(field.guard, 0.245f + 0.012f * float(field.scout_rank));
    if (field.turret_done) from(Field::TURRET, 0.245f);
    if (field.relay_done) from(Field::RELAY, 0.24f);
    if (field.specialist_hired) from(field.specialist, 0.21f);
    if (field.reserve_ready) from(field.reserve, FieldOrders::vehicle_of(field.reserve_role).sight);
    if (field.beacon) from(Field::RELAY, 0.31f);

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
