// Where the lots of a colony under the sector rule lie, seen from above: four decks with nine lots each and roads between.
#pragma once
#include "base/colour.h"
#include "base/geometry.h"
#include "rules/colony/ColonyLogic.h"

#include <array>

struct SectorPlan {
    float lot_width = 0, lot_height = 0, road = 0, rim = 0;
    std::array<Rect, 4> decks;                         // in the order of ColonyLogic::SECTORS
    std::array<Rect, 36> lots;                         // up to the middle of the roads around, row by row

    static SectorPlan fit(Vec2 size);
    static Colour colour(const Text& sector);
    static bool is_upper(size_t sector) { return sector < 2; }
    static size_t sector_of(Cell cell) { return size_t(cell.x / (ColonyLogic::GRID / 2) + 2 * (cell.y / (ColonyLogic::GRID / 2))); }

    const Rect& lot(Cell cell) const { return lots[size_t(cell.y * ColonyLogic::GRID + cell.x)]; }
    Rect pad(Cell cell) const { return lot(cell).grown(-road / 2); }
    Rect building(const std::vector<Cell>& cells) const;   // its pads and the roads between them
    Cell cell_at(Vec2 point) const;                    // (-1, -1) beside the lots
};
