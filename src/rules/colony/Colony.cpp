#include "rules/colony/Colony.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/fuel/FuelLogic.h"

#include <algorithm>

namespace ColonyLogic {

namespace {

constexpr std::array MODES = {"", "colony_settlement", "life_dome", "cyborg_foundry"};

std::vector<Cell> cells_from(Cell at, CellSize size) {
    std::vector<Cell> cells;
    for (int64_t y = 0; y < size.height; ++y)
        for (int64_t x = 0; x < size.width; ++x) cells.push_back({at.x + x, at.y + y});
    return cells;
}

}


bool in_grid(Cell cell) { return cell.x >= 0 && cell.y >= 0 && cell.x < GRID && cell.y < GRID; }

std::vector<Cell> grid() { return cells_from({0, 0}, {GRID, GRID}); }

std::vector<Cell> footprint_cells(Cell at, const Text& id, bool turned) { return cells_from(at, building(id).size.turned(turned)); }

CellSize Standing::size() const { return one_cell ? CellSize() : kind->size.turned(turned); }

std::vector<Cell> Standing::cells() const { return cells_from(at, size()); }


Colony::Colony(Place place, const SavedColony& saved)
    : place(place), name(saved.name()), body_id(saved.body_id()), role(saved.role()), habitable(saved.flag("habitable")),
      orders(BuildWork::all(saved.pending())) {
    occupancy.fill(FREE);
    const Record cells = saved.cells();
    built = int64_t(cells.size());
    buildings.reserve(cells.size() + orders.size());
    std::vector<Cell> parts;                           // of larger buildings
    for (auto [where, value] : cells) {
        const Record cell = value.record();
        const Cell at = Cell::of(where);
        if (cell.has("part_of")) {
            parts.push_back(at);
            continue;
        }
        const Text module = cell.text("module");
        buildings.push_back({{module, at, cell.whole("level", 1), cell.flag("rot")}, &building(module), cell.flag("legacy_fp")});
        if (mode == Mode::None) mode = named(MODES, module, Mode::None);
    }
    for (const BuildWork& order : orders) {
        if (order.raises) {
            for (Standing& building : buildings)
                if (building.at == order.at) building.task = order.task;
            continue;
        }
        buildings.push_back({order, &building(order.module), order.one_cell, true, order.task});
        ordered += buildings.back().size().cells();
    }
    for (size_t i = 0; i < buildings.size(); ++i) {
        const auto [x, y] = buildings[i].at;
        const auto [width, height] = buildings[i].size();
        for (int64_t row = y; row < y + height; ++row)
            for (int64_t column = x; column < x + width; ++column) cover({column, row}, int(i));
    }
    for (Cell part : parts)
        if (is_free(part)) cover(part, LOST);
}

void Colony::cover(Cell cell, int building) {
    if (in_grid(cell)) occupancy[size_t(cell.y * GRID + cell.x)] = building;
}

const Standing* Colony::on(Cell cell) const {
    const int building = in_grid(cell) ? occupancy[size_t(cell.y * GRID + cell.x)] : FREE;
    return building < 0 ? nullptr : &buildings[size_t(building)];
}

bool Colony::has(const Text& building) const {
    return std::any_of(buildings.begin(), buildings.end(), [&](const Standing& one) { return one.module == building; });
}

int64_t Colony::count_built(const Text& building) const {
    return std::count_if(buildings.begin(), buildings.end(), [&](const Standing& one) { return !one.rising && one.module == building; });
}

double Colony::fuel_units() const {
    return FuelLogic::colony_base_units(cc_level(place)) +
           double(std::count_if(buildings.begin(), buildings.end(), [](const Standing& one) { return one.works() && one.kind->reactor; }));
}

double Colony::neighbor_bonus(const Standing& building) const {
    if (building.kind->adjacency.empty() || !in_grid(building.at)) return 0;

    const Cell at = building.at;
    const CellSize size = building.size();
    double percent = 0;
    std::vector<const Standing*> met;
    auto meet = [&](Cell cell) {
        const Standing* other = on(cell);
        if (!other || other->rising || std::find(met.begin(), met.end(), other) != met.end()) return;

        met.push_back(other);
        for (auto& [id, bonus] : building.kind->adjacency)
            if (id == other->module) percent += bonus;
    };
    for (int64_t x = at.x; x < at.x + size.width; ++x) {
        meet({x, at.y - 1});
        meet({x, at.y + size.height});
    }
    for (int64_t y = at.y; y < at.y + size.height; ++y) {
        meet({at.x - 1, y});
        meet({at.x + size.width, y});
    }
    return percent / 100;
}


Colony colony(Place at) {
    const SavedColony saved = get_colony(at);
    return saved.empty() ? Colony() : Colony(at, saved);
}

Standing building_at(Place at, Cell cell) {
    const Colony now = colony(at);
    const Standing* found = now.on(cell);
    return found ? *found : Standing{{}, &building("")};
}

}
