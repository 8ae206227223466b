// Where the cells of the Vessa's deck lie in its picture, seen from above at an angle: columns run to the lower right,
// rows to the lower left.
#pragma once
#include "base/geometry.h"
#include "rules/vessa/VessaLogic.h"

#include <array>

struct DeckPlan {
    using Diamond = std::array<Vec2, 4>;               // top, right, bottom, left

    float half = 16;                                   // of the width of a cell
    Vec2 origin;                                       // the top corner of the grid

    static float height_for(float width);
    static DeckPlan fit(Vec2 size);

    Vec2 at(float x, float y, float above = 0) const;
    Cell cell_at(Vec2 point) const;                    // none outside
    Diamond diamond(Cell cell, CellSize cells = {1, 1}, float above = 0) const;

    template <class Do> static void each_cell(Do what) {
        const CellSize grid = VessaLogic::grid_size();
        for (int64_t y = 0; y < grid.height; ++y)
            for (int64_t x = 0; x < grid.width; ++x) what(Cell{x, y});
    }
};
