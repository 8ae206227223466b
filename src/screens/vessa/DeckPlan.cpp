#include "screens/vessa/DeckPlan.h"

namespace {

constexpr float FILL = 0.98f, LEAST_HEIGHT = 200;
constexpr float HEAD_ROOM = 2.1f, ROOM = 2.8f;         // in half cells: above the grid, and above and below together

// How many cells it is long, along both sides.
float length() {
    const CellSize grid = VessaLogic::grid_size();
    return float(std::max<int64_t>(grid.width + grid.height, 1));
}

}


float DeckPlan::height_for(float width) {
    const float half = width / length() * FILL;
    return std::max(LEAST_HEIGHT, std::ceil((length() / 2 + ROOM) * half));
}

DeckPlan DeckPlan::fit(Vec2 size) {
    const float half = std::min(size.x / length() * FILL, (size.y - 10) / (length() / 2 + ROOM));
    const float left = (size.x - length() * half) / 2;
    return {half, {left + float(VessaLogic::grid_size().height) * half, HEAD_ROOM * half}};
}

Vec2 DeckPlan::at(float x, float y, float above) const { return origin + Vec2{(x - y) * half, (x + y) * half / 2 - above}; }

Cell DeckPlan::cell_at(Vec2 point) const {
    const float a = (point.x - origin.x) / half, b = (point.y - origin.y) / (half / 2);
    const Cell cell = {int64_t(std::floor((a + b) / 2)), int64_t(std::floor((b - a) / 2))};
    const CellSize grid = VessaLogic::grid_size();
    const bool inside = cell.x >= 0 && cell.y >= 0 && cell.x < grid.width && cell.y < grid.height;
    return inside ? cell : Cell{};
}

DeckPlan::Diamond DeckPlan::diamond(Cell cell, CellSize cells, float above) const {
    const float x = float(cell.x), y = float(cell.y), w = float(cells.width), h = float(cells.height);
    return {at(x, y, above), at(x + w, y, above), at(x + w, y + h, above), at(x, y + h, above)};
}
