#include "rules/colony/ColonyLogic.h"

#include "rules/core/Sim.h"
#include "rules/fuel/FuelLogic.h"

#include <algorithm>

namespace ColonyLogic {

namespace {

const List LOCK_CODES = List::of("core_level", "need_tech", "need_habitable", "need_settlement", "need_lifeless",
                                 "need_life", "need_resource", "exclusive", "unique");
const List PLACE_CODES = List::of("occupied", "space", "wrong_sector", "no_cell");

bool is_offered(const Building& kind) { return !kind.empty() && !kind.hidden && (!kind.by_fuel_rules || FuelLogic::enabled()); }

Text check_ground(const Colony& colony, const std::vector<Cell>& cells) {
    for (Cell cell : cells)
        if (!in_grid(cell)) return "space";
    for (Cell cell : cells)
        if (!colony.is_free(cell)) return "occupied";
    return {};
}

bool provides(const Colony& colony, Need need) {
    switch (need) {
        case Need::Habitable: return colony.habitable;
        case Need::Settlement: return colony.has_settlement();
        case Need::Lifeless: return !colony.habitable;
        case Need::Life: return colony.habitable || colony.count_built("life_dome") > 0;
    }
    return true;
}

bool lacks_ground(const Colony& colony, const Building& kind) {
    return !kind.needs_group.empty() && !colony_groups(colony.place).has(kind.needs_group);
}

// What this world will never offer.
Text check_world(const Colony& colony, const Building& kind) {
    for (Need need : kind.needs)
        if ((need == Need::Habitable || need == Need::Lifeless) && !provides(colony, need)) return word_of(need);
    return lacks_ground(colony, kind) ? "need_resource" : "";
}

bool breaks_uniqueness(const Colony& colony, const Building& kind) {
    if ((kind.unique || kind.unique_system) && colony.has(kind.id)) return true;
    return kind.unique_system && !neighbour_with(colony.place, kind.id).empty();
}

bool in_sector(const std::vector<Cell>& cells, const Text& sector) {
    return std::all_of(cells.begin(), cells.end(), [&](Cell cell) { return sector_of_cell(cell) == sector; });
}

}


Text check_build(Place world, Cell at, const Text& id, bool turned) {
    const Colony now = colony(world);
    if (now.empty()) return "no_colony";

    const Building& kind = building(id);
    if (!is_offered(kind)) return "unknown";
    if (const Text never = check_world(now, kind); !never.empty()) return never;
    if (kind.step > cc_level(world)) return "core_level";
    if (!building_unlocked(id)) return "need_tech";

    const std::vector<Cell> cells = footprint_cells(at, id, turned);
    if (Text refusal = check_ground(now, cells); !refusal.empty()) return refusal;
    for (Need need : kind.needs)
        if (!provides(now, need)) return word_of(need);
    for (Text rival : kind.exclusive_with)
        if (now.has(rival)) return "exclusive";

    if (Sim::research_level("resources") < tech_needed(id)) return "need_tech";
    if (breaks_uniqueness(now, kind)) return "unique";
    if (sector_rule(world) && !in_sector(cells, sector_for_building(id))) return "wrong_sector";
    if (now.area_used() + int64_t(cells.size()) > area_total(world)) return "area";
    if (int64_t(now.orders.size()) >= slots_total(world)) return "slots";
    return Sim::can_afford(build_cost(id)) ? "" : "resources";
}

Place neighbour_with(Place colony, const Text& id) {
    for (auto [key, saved] : colonies())
        if (key != colony.key() && Place::of(key).system == colony.system && Colony(Place::of(key), saved).has(id)) return Place::of(key);
    return {};
}

List unmet(Place at, const Text& id) {
    const Colony now = colony(at);
    const Building& kind = building(id);
    List codes;
    for (Need need : kind.needs)
        if (!provides(now, need)) codes.append(word_of(need));
    if (lacks_ground(now, kind)) codes.append("need_resource");
    if (breaks_uniqueness(now, kind)) codes.append("unique");
    return codes;
}

bool is_lock_code(const Text& code) { return LOCK_CODES.has(code); }

bool is_place_code(const Text& code) { return PLACE_CODES.has(code); }


Spot find_placement(Place world, Cell at, const Text& id, bool turned) {
    auto look = [&](Cell cell, bool across) { return Spot{cell, across, check_build(world, cell, id, across)}; };
    Spot found = look(at, turned);
    if (building(id).size.cells() < 2 || !is_place_code(found.code)) return found;

    // What can't be paid yet still wants a place where it fits.
    const Cell left = {at.x - 1, at.y}, above = {at.x, at.y - 1};
    const std::pair<Cell, bool> others[] = {{at, !turned}, {left, false}, {above, true}, {left, true}, {above, false}};
    for (auto& [cell, other_way] : others) {
        const Spot spot = look(cell, other_way);
        if (spot.code.empty()) return spot;
        if (is_place_code(found.code) && !is_place_code(spot.code)) found = spot;
    }
    return found;
}

Spot auto_place(Place world, const Text& id, Cell hint) {
    if (in_grid(hint)) {
        const Spot wanted = find_placement(world, hint, id);
        if (!is_place_code(wanted.code)) return wanted;
    }
    const Colony now = colony(world);
    const bool by_sector = sector_rule(world), turns = building(id).size.cells() > 1;
    const Text sector = sector_for_building(id);
    for (Cell at : grid())
        for (bool turned : {false, true}) {
            if (turned && !turns) continue;
            const std::vector<Cell> cells = footprint_cells(at, id, turned);
            if (check_ground(now, cells).empty() && (!by_sector || in_sector(cells, sector)))
                return {at, turned, check_build(world, at, id, turned)};
        }
    const Text never = check_world(now, building(id));
    return never.empty() ? Spot() : Spot{{}, false, never};
}

Text building_code(Place at, const Text& id) { return auto_place(at, id).code; }

}
