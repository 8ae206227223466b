#include "screens/colony/art/SectorPlan.h"

#include "base/numbers.h"

namespace {

constexpr int64_t HALF = ColonyLogic::GRID / 2;

}


SectorPlan SectorPlan::fit(Vec2 size) {
    const Vec2 room = {std::max(size.x, 60.0f), std::max(size.y, 60.0f)};
    const float margin = clamp(0.025f * std::min(room.x, room.y), 4.0f, 14.0f);
    const Rect free = Rect(Vec2(), room).grown(-margin);
    const Vec2 field = {std::min(free.w, 1.45f * free.h), std::min(free.h, 1.25f * free.w)};
    const Vec2 origin = free.center() - field / 2;
    const float k = std::min(field.x, field.y), gap = clamp(0.05f * k, 10.0f, 34.0f), title = clamp(0.03f * k, 10.0f, 18.0f);

    SectorPlan plan;
    plan.rim = clamp(0.022f * k, 4.0f, 13.0f);
    plan.road = clamp(0.022f * k, 5.0f, 12.0f);
    const Vec2 slab = {(field.x - gap) / 2, (field.y - gap) / 2};
    std::array<Vec2, 4> corners;                       // of the lots on each deck
    for (size_t i = 0; i < 4; ++i) {
        const Vec2 at = origin + Vec2{float(i % 2) * (slab.x + gap), float(i / 2) * (slab.y + gap)};
        plan.decks[i] = Rect(at, slab).grown(-plan.rim);
        const Rect inside = plan.decks[i].grown(-plan.road / 2);
        corners[i] = inside.position() + Vec2{0, is_upper(i) ? title : 0};
        plan.lot_width = inside.w / HALF;
        plan.lot_height = (inside.h - title) / HALF;
    }
    const Vec2 lot = {plan.lot_width, plan.lot_height};
    for (Cell cell : ColonyLogic::grid())
        plan.lots[size_t(cell.y * ColonyLogic::GRID + cell.x)] = {
            corners[sector_of(cell)] + Vec2{float(cell.x % HALF), float(cell.y % HALF)} * lot, lot};
    return plan;
}

Colour SectorPlan::colour(const Text& sector) {
    if (sector == "industrial") return Colour::hex(0x4f9fd6);
    if (sector == "residential") return Colour::hex(0x8f84d8);
    if (sector == "port") return Colour::hex(0xc9a26a);
    return Colour::hex(sector == "energy" ? 0x4fbfae : 0x9aa3b2);
}

Rect SectorPlan::building(const std::vector<Cell>& cells) const {
    Rect all;
    for (Cell cell : cells)
        if (ColonyLogic::in_grid(cell)) all = all.empty() ? pad(cell) : all.merged(pad(cell));
    return all;
}

Cell SectorPlan::cell_at(Vec2 point) const {
    for (size_t i = 0; i < lots.size(); ++i)
        if (lots[i].has(point)) return {int64_t(i) % ColonyLogic::GRID, int64_t(i) / ColonyLogic::GRID};
    return {};
}
