#include "rules/colony/ColonyLogic.h"

#include "rules/materials/MaterialsLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <array>

namespace ColonyLogic {

const List SECTORS = List::of("industrial", "residential", "port", "energy");

namespace {

// By command level.
constexpr std::array<int64_t, MAX_CC> AREA_BY_LEVEL = {9, 16, 24, 30, 36};
constexpr std::array<int64_t, MAX_CC> SLOTS_BY_LEVEL = {2, 2, 3, 3, 4};

const Record SECTOR_BY_ID = {{CC_ID, "industrial"}, {"alloy_smelter", "industrial"}};
const Record SECTOR_BY_CATEGORY = {
    {"extraction", "industrial"}, {"settlement", "residential"}, {"life_support", "residential"},
    {"research", "residential"},  {"infrastructure", "port"},    {"defense", "port"},
    {"energy", "energy"}};
const List SECTOR_CLASSES = List::of("ore", "moon");
const Record RESEARCH_BY_GROUP = {{"he3", 1}, {"exotic", 2}};

int64_t by_level(const std::array<int64_t, MAX_CC>& table, int64_t level) {
    return table[size_t(clamp<int64_t>(level, 1, MAX_CC) - 1)];
}

Record cell_at(const Text& key, int64_t x, int64_t y) { return get_colony(key).record("cells").record(cell_key(x, y)); }

void add_pending(const Record& map, const Record& order) {
    Text anchor = order.text("cell"), module = order.text("module");
    Cell at = parse_cell(anchor);
    std::vector<Cell> cells =
        order.flag("legacy") ? std::vector{at} : footprint_cells(at.x, at.y, module, order.flag("rot"));
    for (Cell cell : cells) {
        Record entry{{"state", "building"}, {"module", module}, {"task", order.whole("task")}};
        if (cell != at) entry.set("part_of", anchor);
        Record(map).set(cell_key(cell.x, cell.y), entry);
    }
}

}


Text cell_key(int64_t x, int64_t y) {
    if (!in_grid({x, y})) return fmt("%d,%d", x, y);

    const char key[] = {char('0' + x), ',', char('0' + y)};   // searches for a free place ask for thousands
    return std::string_view(key, sizeof key);
}

Cell parse_cell(const Text& cell) {
    std::string_view all = cell;
    size_t comma = all.find(',');
    Cell at;
    if (comma == all.npos || all.find(',', comma + 1) != all.npos) return {};
    if (!text::read_whole(all.substr(0, comma), at.x) || !text::read_whole(all.substr(comma + 1), at.y)) return {};
    return at;
}

bool in_grid(Cell cell) { return cell.x >= 0 && cell.y >= 0 && cell.x < GRID && cell.y < GRID; }

Size footprint(const Text& id, bool rot) {
    List size = building(id).list("size");
    Size cells{size.at(0).whole(1), size.at(1).whole(1)};
    if (rot) std::swap(cells.width, cells.height);
    return cells;
}

std::vector<Cell> footprint_cells(int64_t x, int64_t y, const Text& id, bool rot) {
    Size size = footprint(id, rot);
    std::vector<Cell> cells;
    for (int64_t dy = 0; dy < size.height; ++dy)
        for (int64_t dx = 0; dx < size.width; ++dx) cells.push_back({x + dx, y + dy});
    return cells;
}

int64_t cells_of(const Text& id) {
    Size size = footprint(id);
    return size.width * size.height;
}

Text anchor_of(const Text& key, int64_t x, int64_t y) {
    Record cell = cell_at(key, x, y);
    return cell.missing() ? Text() : cell.text("part_of", cell_key(x, y));
}

int64_t level_at(const Text& key, int64_t x, int64_t y) {
    Text anchor = anchor_of(key, x, y);
    return anchor.empty() ? 0 : get_colony(key).record("cells").record(anchor).whole("level", 1);
}

int64_t count_built(const Text& key, const Text& id) {
    int64_t count = 0;
    for (auto [at, cell] : get_colony(key).record("cells")) count += cell.record().text("module") == id;
    return count;
}


int64_t cc_level(const Text& key) {
    return clamp<int64_t>(cell_at(key, CENTER.x, CENTER.y).whole("level", 1), 1, MAX_CC);
}

int64_t area_for(int64_t level) { return by_level(AREA_BY_LEVEL, level); }

int64_t area_total(const Text& key) { return area_for(cc_level(key)); }

int64_t area_used(const Text& key) {
    Record colony = get_colony(key);
    int64_t used = int64_t(colony.record("cells").size());
    for (auto [task, value] : colony.record("pending")) {
        Record order = value.record();
        if (!order.flag("upgrade")) used += order.flag("legacy") ? 1 : cells_of(order.text("module"));
    }
    return used;
}

int64_t slots_for(int64_t level) { return by_level(SLOTS_BY_LEVEL, level); }

int64_t slots_total(const Text& key) { return slots_for(cc_level(key)) + ShopLogic::colony_slots_bonus(); }

int64_t slots_used(const Text& key) { return int64_t(get_colony(key).record("pending").size()); }

Text step_key(int64_t level) { return fmt("col.step.%d", clamp<int64_t>(level, 1, MAX_CC)); }

int64_t building_step(const Text& id) { return building(id).whole("step", 1); }

int64_t max_level(const Text& id) { return building(id).whole("max_level", MAX_CC); }


Text sector_of_cell(int64_t x, int64_t y) { return SECTORS.at((x < GRID / 2 ? 0 : 1) + (y < GRID / 2 ? 0 : 2)).text(); }

Text sector_for_building(const Text& id) {
    if (SECTOR_BY_ID.has(id)) return SECTOR_BY_ID.text(id);
    return SECTOR_BY_CATEGORY.text(building(id).text("category"), "port");
}

bool sector_rule(const Text& key) { return SECTOR_CLASSES.has(control_class(key)); }

int64_t tech_needed(const Text& id) {
    Record entry = building(id), effect = entry.record("effect");
    if (entry.text("category") != "extraction") return 0;

    int64_t level = RESEARCH_BY_GROUP.whole(entry.text("needs_group"));
    if (effect.has("deposit_trickle") || !effect.record("produces").empty()) return level;

    for (auto [material, amount] : effect.record("mat_produces"))
        level = std::max(level, MaterialsLogic::def(material).whole("need_resources_level"));
    return level;
}


Record occupancy(const Text& key) {
    Record map, colony = get_colony(key), cells = colony.record("cells");
    for (auto [at, value] : cells) {
        Record cell = value.record(), entry{{"state", "built"}, {"module", cell.text("module")}};
        if (Text anchor = cell.text("part_of"); !anchor.empty()) {
            entry.set("part_of", anchor);
            entry.set("module", cells.record(anchor).text("module"));
        }
        map.set(at, entry);
    }
    for (auto [task, value] : colony.record("pending")) {
        Record order = value.record();
        if (!order.flag("upgrade")) {
            add_pending(map, order);
        } else if (Record entry = map.record(order.text("cell")); !entry.missing()) {
            entry.set("upgrading", true);
            entry.set("task", order.whole("task"));
        }
    }
    return map;
}

}
