#include "rules/colony/ColonyLogic.h"

#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"
#include "rules/stats/StatsLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>

namespace ColonyLogic {

const List RECOMMEND_ORDER = List::of(
    "power_solar", "mine", "depot", "water_intake", "habitat_module", "observatory", "colony_settlement",
    "research_complex", "hydroponics", "titanium_mine", "power_geothermal", "plasma_condenser", "water_recycler",
    "alloy_smelter", "tungsten_mine", "atmo_processor", "bio_lab", "iridium_mine", "power_fusion", "kepler_scope");

namespace {

constexpr const char* KIND = "colony_build";
constexpr double REFUND = 0.5;

// Codes that only ask for patience.
const List WAITING_CODES = List::of("", "resources", "slots", "area");

bool is_center(Cell at) { return at == CENTER; }

Text check_center_upgrade(const Text& key) {
    const CoreNeeds needs = core_requirements(key);
    if (needs.empty()) return "max_level";
    if (needs.have < needs.count) return "core_need";
    return needs.tech_ok ? "" : "need_tech";
}

void place(const Record& colony, const Text& module, Cell at, const std::vector<Cell>& cells, bool rot) {
    Text anchor = cell_key(at.x, at.y);
    Record all = colony.record("cells"), building{{"module", module}, {"level", 1}};
    if (rot) building.set("rot", true);
    all.set(anchor, building);
    for (Cell cell : cells)
        if (cell != at) all.set(cell_key(cell.x, cell.y), Record{{"module", ""}, {"level", 1}, {"part_of", anchor}});
}

void refund_blocked(const Text& module) {
    for (auto [id, amount] : building(module).record("cost")) Sim::add_resource(id, amount.real());
    Sim::state_changed("colonies");
}

void finish_build(const Text& key, const Record& order) {
    Record colony = get_colony(key);
    Text module = current_id(order.text("module"));
    if (building(module).missing()) {
        Sim::state_changed("colonies");
        return;
    }

    Cell at = parse_cell(order.text("cell"));
    bool rot = order.flag("rot"), one_cell = order.flag("legacy") || module != order.text("module");
    std::vector<Cell> cells = one_cell ? std::vector{at} : footprint_cells(at.x, at.y, module, rot);
    for (Cell part : cells)
        if (colony.record("cells").has(cell_key(part.x, part.y))) return refund_blocked(module);

    advance(key);   // the time before belongs to the colony without it
    place(colony, module, at, cells, rot);
    Sim::log_event(
        "log.colony_built",
        {{"building", module}, {"building_tr", "colony.b." + module + ".name"}, {"colony", colony.text("name")}});
    StatsLogic::note("buildings_built");
    Sim::state_changed("colonies");
}

void finish_upgrade(const Text& key, const Record& order) {
    Record colony = get_colony(key), building = colony.record("cells").record(order.text("cell"));
    if (building.missing()) return;

    advance(key);
    int64_t level = clamp<int64_t>(order.whole("level", 2), 1, MAX_CC);
    building.set("level", level);
    Text module = building.text("module");
    Sim::log_event("log.colony_upgraded", {{"building", module},
                                           {"building_tr", "colony.b." + module + ".name"},
                                           {"colony", colony.text("name")},
                                           {"level", level}});
    Sim::state_changed("colonies");
}

void finish(const Orders::Done& done) {
    Record order = done.order;
    (order.flag("upgrade") ? finish_upgrade : finish_build)(done.at[0], order);
}

const Orders crews({KIND}, "colonies.*.pending.#", finish);

Record begin(const Text& key, Record order, double seconds) {
    Record payload = order.copy();
    payload.set("colony", key);
    order.set("task", 0);
    Record task = crews.begin({KIND, seconds, payload}, order, {key});
    Sim::state_changed("colonies");
    return task;
}


// Of the buildings below a level, the one whose next level takes the least metal.
Step cheapest_upgrade(const Text& key, int64_t need_level) {
    Step best;
    double best_metal = INFINITY;
    for (auto [at, value] : get_colony(key).record("cells")) {
        Record cell = value.record();
        Text module = cell.text("module");
        int64_t level = cell.whole("level", 1);
        Cell place = parse_cell(at);
        if (module.empty() || is_center(place) || level >= std::min(need_level, max_level(module))) continue;
        if (!upgrading(key, place.x, place.y).empty()) continue;

        double metal = cost_at(module, level + 1).real("metal");
        if (metal >= best_metal) continue;
        best_metal = metal;
        best = {Step::Upgrade, module, place, level + 1};
    }
    return best;
}

Text recommended_building(const Text& key) {
    int64_t command = cc_level(key);
    for (Text id : RECOMMEND_ORDER) {
        if (building(id).missing() || building_step(id) > command || stands_or_rises(key, id)) continue;
        if (WAITING_CODES.has(building_code(key, id))) return id;
    }
    return {};
}

int64_t buildings_at_level(const Text& key, int64_t level) {
    int64_t count = 0;
    for (auto [at, value] : get_colony(key).record("cells")) {
        Record cell = value.record();
        Text module = cell.text("module");
        count += !module.empty() && module != CC_ID && cell.whole("level", 1) >= level;
    }
    return count;
}

}


Record start_build(const Text& key, int64_t x, int64_t y, const Text& id, bool rot) {
    if (!check_build(key, x, y, id, rot).empty() || !Sim::spend(build_cost(id))) return {};
    return begin(key, {{"cell", cell_key(x, y)}, {"module", id}, {"rot", rot}}, build_seconds(id, key));
}

Text check_upgrade(const Text& key, int64_t x, int64_t y) {
    Record colony = get_colony(key);
    if (colony.empty()) return "no_colony";

    Text module = colony.record("cells").record(anchor_of(key, x, y)).text("module");
    if (building(module).missing()) return "no_building";

    int64_t level = level_at(key, x, y);
    if (level >= max_level(module)) return "max_level";
    if (!upgrading(key, x, y).empty()) return "busy";
    if (module == CC_ID) {
        if (Text refusal = check_center_upgrade(key); !refusal.empty()) return refusal;
    } else if (level + 1 > cc_level(key)) {
        return "core_level";
    }
    if (slots_used(key) >= slots_total(key)) return "slots";
    return Sim::can_afford(cost_at(module, level + 1)) ? "" : "resources";
}

Record start_upgrade(const Text& key, int64_t x, int64_t y) {
    if (!check_upgrade(key, x, y).empty()) return {};

    Text anchor = anchor_of(key, x, y), module = get_colony(key).record("cells").record(anchor).text("module");
    int64_t level = level_at(key, x, y) + 1;
    if (!Sim::spend(cost_at(module, level))) return {};
    return begin(key, {{"cell", anchor}, {"module", module}, {"upgrade", true}, {"level", level}},
                 build_seconds(module, key, level));
}

UpgradePlan upgrade_preview(const Text& key, int64_t x, int64_t y) {
    Text module = get_colony(key).record("cells").record(anchor_of(key, x, y)).text("module");
    int64_t level = level_at(key, x, y);
    if (module.empty() || level >= max_level(module)) return {};
    return {level, level + 1, cost_at(module, level + 1), build_seconds(module, key, level + 1)};
}

Record upgrading(const Text& key, int64_t x, int64_t y) {
    Text anchor = anchor_of(key, x, y);
    if (anchor.empty()) return {};
    for (auto [task, value] : get_colony(key).record("pending")) {
        Record order = value.record();
        if (order.flag("upgrade") && order.text("cell") == anchor) return order;
    }
    return {};
}

Record demolish(const Text& key, int64_t x, int64_t y) {
    Text anchor = anchor_of(key, x, y);
    Record cells = get_colony(key).record("cells");
    Text module = cells.record(anchor).text("module");
    if (module.empty() || module == CC_ID || !upgrading(key, x, y).empty()) return {};

    advance(key);
    Record refund;
    for (auto [id, amount] : cost_at(module, level_at(key, x, y))) refund.set(id, std::floor(amount.real() * REFUND));
    cells.erase(anchor);
    for (auto [at, cell] : cells)
        if (cell.record().text("part_of") == anchor) cells.erase(at);
    for (auto [id, amount] : refund)
        if (amount.real() > 0) Sim::add_resource(id, amount.real());
    Sim::state_changed("colonies");
    return refund;
}


CoreNeeds core_requirements(const Text& key) {
    int64_t level = cc_level(key);
    if (get_colony(key).empty() || level >= MAX_CC) return {};

    Record row = building(CC_ID).list("levels").at(level).record();
    int64_t need_level = row.whole("need_level", level);
    Text tech = row.text("tech");
    return {level + 1, row.whole("need_count", 3), need_level, buildings_at_level(key, need_level), tech, tech.empty() || ResearchLogic::is_done(tech)};
}

Step next_step(const Text& key) {
    if (get_colony(key).empty()) return {};

    const CoreNeeds needs = core_requirements(key);
    if (needs.empty()) return {Step::Max};
    if (needs.have >= needs.count && !needs.tech_ok) return {.kind = Step::Tech, .level = needs.level, .tech = needs.tech};
    if (needs.have >= needs.count) return {Step::Core, CC_ID, CENTER, needs.level};
    const Step upgrade = cheapest_upgrade(key, needs.of_level);
    return upgrade.kind ? upgrade : Step{Step::Build, recommended_building(key)};
}

}
