/*
 * Converts between cells and points of the picture. fit chooses tile width and origin for a given
 * size; the other methods calculate from these two alone, and a cell is twice as wide as it is
 * high.
 */
#include "screens/colony/art/ColonyPlan.h"

namespace {

constexpr float HEAD_ROOM = 0.95f, SLAB_ROOM = 0.62f;  // in tiles: above the plan and below it

}


ColonyPlan ColonyPlan::fit(Vec2 size) {
    const float wide = std::max(size.x, 40.0f), high = std::max(size.y, 40.0f);
    // For 640 by 480: min(640 / 6.4, 480 / 4.92) = 97.5, floored to 97.
    const float tile = std::max(8.0f, std::floor(std::min(wide / (N + 0.4f), high / (N * 0.5f + 1.3f + SLAB_ROOM))));
    const float total = tile * (HEAD_ROOM + N * 0.5f + 0.1f + SLAB_ROOM);
    return {tile, {std::round(wide / 2), std::round((high - total) / 2 + HEAD_ROOM * tile)}};
}

Vec2 ColonyPlan::centre(Cell cell) const {
    return origin + Vec2{float(cell.x - cell.y) * tile / 2, float(cell.x + cell.y + 1) * tile / 4};
}

Vec2 ColonyPlan::centre(const std::vector<Cell>& cells) const {
    Vec2 sum;
    for (Cell cell : cells) sum += centre(cell);
    return cells.empty() ? sum : sum / float(cells.size());
}

Cell ColonyPlan::cell_at(Vec2 point) const {
    const float a = (point.x - origin.x) / (tile / 2), b = (point.y - origin.y) / (tile / 4);
    // Undoes centre: a is column minus row, b their sum. At the centre of (2, 1) a = 1 and b = 4,
    // giving 2.5 and 1.5, floored to 2 and 1.
    const Cell cell{int64_t(std::floor((a + b) / 2)), int64_t(std::floor((b - a) / 2))};
    return ColonyLogic::in_grid(cell) ? cell : Cell{};
}

ColonyPlan::Diamond ColonyPlan::diamond(Cell cell) const {
    const Vec2 c = centre(cell);
    const float half = tile / 2 - std::max(1.5f, 0.035f * tile);
    return {c - Vec2{half, 0}, c - Vec2{0, half / 2}, c + Vec2{half, 0}, c + Vec2{0, half / 2}};
}

ColonyPlan::Diamond ColonyPlan::outline(const std::vector<Cell>& cells) const {
    Diamond all{};
    bool first = true;
    for (Cell cell : cells) {
        if (!ColonyLogic::in_grid(cell)) continue;
        const Diamond one = diamond(cell);
        // Starts from a real diamond; comparing with zeros would pull the outline to the picture's
        // corner.
        if (std::exchange(first, false)) all = one;
        if (one[0].x < all[0].x) all[0] = one[0];
        if (one[1].y < all[1].y) all[1] = one[1];
        if (one[2].x > all[2].x) all[2] = one[2];
        if (one[3].y > all[3].y) all[3] = one[3];
    }
    return all;
}

ColonyPlan::Diamond ColonyPlan::slab() const {
    // Slightly larger than the grid, leaving a rim round the outer tiles.
    const float half = N * tile / 2, high = N * tile / 4;
    return {origin + Vec2{-half - 3, high}, origin - Vec2{0, 2}, origin + Vec2{half + 3, high}, origin + Vec2{0, 2 * high + 2}};
}
