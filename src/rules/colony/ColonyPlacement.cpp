#include "rules/colony/ColonyLogic.h"

#include "rules/core/Sim.h"
#include "rules/fuel/FuelLogic.h"

#include <array>

namespace ColonyLogic {

namespace {

const List LOCK_CODES = List::of("core_level", "need_tech", "need_habitable", "need_settlement", "need_lifeless",
                                 "need_life", "need_resource", "exclusive", "unique");
const List PLACE_CODES = List::of("occupied", "space", "wrong_sector", "no_cell");

bool is_offered(const Record& entry) {
    return !entry.missing() && !entry.flag("hidden") && (entry.text("requires_flag") != "fuel" || FuelLogic::enabled());
}

Text check_ground(const Text& key, const std::vector<Cell>& cells) {
    for (Cell cell : cells)
        if (!in_grid(cell)) return "space";

    Record taken = occupancy(key);
    for (Cell cell : cells)
        if (taken.has(cell_key(cell.x, cell.y))) return "occupied";
    return {};
}

Text check_life(const Text& key, const Record& entry) {
    bool habitable = get_colony(key).flag("habitable");
    if (entry.flag("needs_habitable") && !habitable) return "need_habitable";
    if (entry.flag("needs_settlement") && !has_settlement(key)) return "need_settlement";
    if (entry.flag("needs_lifeless") && habitable) return "need_lifeless";
    if (entry.flag("needs_life") && !habitable && count_built(key, "life_dome") == 0) return "need_life";
    return {};
}

bool has_exclusive(const Text& key, const Record& entry) {
    for (Text other : entry.list("exclusive_with"))
        if (stands_or_rises(key, other)) return true;
    return false;
}

bool stands_elsewhere_in_system(const Text& key, const Text& id) {
    int64_t system = get_colony(key).whole("system");
    for (auto [other, colony] : colonies())
        if (other != key && colony.record().whole("system") == system && stands_or_rises(other, id)) return true;
    return false;
}

bool breaks_uniqueness(const Text& key, const Record& entry) {
    Text id = entry.text("id");
    bool one_a_system = entry.flag("unique_system");
    if ((entry.flag("unique") || one_a_system) && stands_or_rises(key, id)) return true;
    return one_a_system && stands_elsewhere_in_system(key, id);
}

bool in_sector(const std::vector<Cell>& cells, const Text& sector) {
    for (Cell cell : cells)
        if (sector_of_cell(cell.x, cell.y) != sector) return false;
    return true;
}

bool is_free(const Record& taken, const std::vector<Cell>& cells) {
    for (Cell cell : cells)
        if (!in_grid(cell) || taken.has(cell_key(cell.x, cell.y))) return false;
    return true;
}

}


bool stands_or_rises(const Text& key, const Text& id) {
    for (auto [task, order] : get_colony(key).record("pending"))
        if (!order.record().flag("upgrade") && order.record().text("module") == id) return true;
    return count_built(key, id) > 0;
}

Text check_build(const Text& key, int64_t x, int64_t y, const Text& id, bool rot) {
    if (get_colony(key).empty()) return "no_colony";

    Record entry = building(id);
    if (!is_offered(entry)) return "unknown";
    if (building_step(id) > cc_level(key)) return "core_level";
    if (!building_unlocked(id)) return "need_tech";

    std::vector<Cell> cells = footprint_cells(x, y, id, rot);
    if (Text refusal = check_ground(key, cells); !refusal.empty()) return refusal;
    if (Text refusal = check_life(key, entry); !refusal.empty()) return refusal;
    if (has_exclusive(key, entry)) return "exclusive";

    Text group = entry.text("needs_group");
    if (!group.empty() && !colony_groups(key).has(group)) return "need_resource";
    if (Sim::research_level("resources") < tech_needed(id)) return "need_tech";
    if (breaks_uniqueness(key, entry)) return "unique";
    if (sector_rule(key) && !in_sector(cells, sector_for_building(id))) return "wrong_sector";
    if (area_used(key) + int64_t(cells.size()) > area_total(key)) return "area";
    if (slots_used(key) >= slots_total(key)) return "slots";
    return Sim::can_afford(build_cost(id)) ? "" : "resources";
}

bool is_lock_code(const Text& code) { return LOCK_CODES.has(code); }

bool is_place_code(const Text& code) { return PLACE_CODES.has(code); }


Spot find_placement(const Text& key, int64_t x, int64_t y, const Text& id, bool rot) {
    auto look_at = [&](int64_t x, int64_t y, bool turned) { return Spot{{x, y}, turned, check_build(key, x, y, id, turned)}; };
    Spot found = look_at(x, y, rot);
    if (cells_of(id) < 2 || !is_place_code(found.code)) return found;

    // What can't be paid yet still wants a place where it fits.
    const std::pair<Cell, bool> others[] = {{{x, y}, !rot}, {{x - 1, y}, false}, {{x, y - 1}, true}, {{x - 1, y}, true}, {{x, y - 1}, false}};
    for (auto& [at, turned] : others) {
        const Spot spot = look_at(at.x, at.y, turned);
        if (spot.code.empty()) return spot;
        if (is_place_code(found.code) && !is_place_code(spot.code)) found = spot;
    }
    return found;
}

Spot auto_place(const Text& key, const Text& id, Cell hint) {
    if (in_grid(hint)) {
        const Spot wanted = find_placement(key, hint.x, hint.y, id);
        if (!is_place_code(wanted.code)) return wanted;
    }
    Record taken = occupancy(key);
    bool by_sector = sector_rule(key), turns = cells_of(id) > 1;
    Text sector = sector_for_building(id);
    for (int64_t y = 0; y < GRID; ++y)
        for (int64_t x = 0; x < GRID; ++x)
            for (bool rot : {false, true}) {
                if (rot && !turns) continue;
                std::vector<Cell> cells = footprint_cells(x, y, id, rot);
                if (is_free(taken, cells) && (!by_sector || in_sector(cells, sector)))
                    return {{x, y}, rot, check_build(key, x, y, id, rot)};
            }
    return {};
}

Cell probe_cell(const Text& key, const Text& id) { return auto_place(key, id).at; }

Text building_code(const Text& key, const Text& id) { return auto_place(key, id).code; }

}
