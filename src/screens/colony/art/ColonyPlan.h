// Where the cells of a colony's plan lie in its picture: 6 by 6 tiles seen from above at an angle. Columns run to the
// lower right, rows to the lower left.
#pragma once
#include "base/geometry.h"
#include "rules/colony/ColonyLogic.h"

#include <array>

struct ColonyPlan {
    using Diamond = std::array<Vec2, 4>;               // left, top, right, bottom

    static constexpr float N = float(ColonyLogic::GRID);

    float tile = 60;                                   // width of a cell
    Vec2 origin;                                       // the top corner of the plan
    friend bool operator==(const ColonyPlan&, const ColonyPlan&) = default;

    static ColonyPlan fit(Vec2 size);
    Vec2 centre(Cell cell) const;
    Vec2 centre(const std::vector<Cell>& cells) const;
    Cell cell_at(Vec2 point) const;                    // (-1, -1) outside
    Diamond diamond(Cell cell) const;                  // a thin gap stays between neighbours
    Diamond outline(const std::vector<Cell>& cells) const;
    Diamond slab() const;
};
