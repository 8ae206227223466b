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
template <class Test> Step cheapest_upgrade(const Text& key, int64_t need_level, Test suits) {
    Step best;
    double best_metal = INFINITY;
    for (auto [at, value] : get_colony(key).record("cells")) {
        Record cell = value.record();
        Text module = cell.text("module");
        int64_t level = cell.whole("level", 1);
        Cell place = parse_cell(at);
        if (module.empty() || is_center(place) || level >= std::min(need_level, max_level(module))) continue;
        if (!upgrading(key, place.x, place.y).empty() || !suits(place)) continue;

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


Record step_cost(const Step& step) { return step.building.empty() ? Record() : cost_at(step.building, step.level); }

// Whoever saves up for something doesn't spend on the way what it takes.
bool leaves_enough(const Record& cost, const Record& goal) {
    for (auto [id, amount] : cost)
        if (goal.has(id) && Sim::get_resource(id) - amount.real() < goal.real(id)) return false;
    return true;
}

bool carry_out(const Text& key, const Step& step) {
    if (step.kind == Step::Scan) return !start_scan(key).empty();
    if (step.raises()) return !start_upgrade(key, step.at.x, step.at.y).empty();
    const Spot spot = auto_place(key, step.building);
    return !start_build(key, spot.at.x, spot.at.y, step.building, spot.turned).empty();
}

// Something worth doing while the goal has to wait.
Step meanwhile(const Text& key, const Record& goal) {
    if (slots_used(key) >= slots_total(key)) return {};
    for (Text id : RECOMMEND_ORDER) {
        const bool wanted = !building(id).missing() && !stands_or_rises(key, id) && building_code(key, id).empty();
        if (wanted && leaves_enough(build_cost(id), goal)) return {Step::Build, id};
    }
    return cheapest_upgrade(key, cc_level(key), [&](Cell at) {
        const Text module = get_colony(key).record("cells").record(cell_key(at.x, at.y)).text("module");
        return check_upgrade(key, at.x, at.y).empty() && leaves_enough(cost_at(module, level_at(key, at.x, at.y) + 1), goal);
    });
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
    const Step upgrade = cheapest_upgrade(key, needs.of_level, [](Cell) { return true; });
    return upgrade.kind ? upgrade : Step{Step::Build, recommended_building(key)};
}

Step advised_step(const Text& key) {
    if (is_dry(key)) {
        if (!stands_or_rises(key, WELL) && WAITING_CODES.has(building_code(key, WELL))) return {Step::Build, WELL};
        for (auto [at, cell] : get_colony(key).record("cells")) {
            Cell place = parse_cell(at);
            if (cell.record().text("module") == WELL && WAITING_CODES.has(check_upgrade(key, place.x, place.y)))
                return {Step::Upgrade, WELL, place, cell.record().whole("level", 1) + 1};
        }
    }
    if (check_scan(key).empty()) return {.kind = Step::Scan, .level = layer_of(key) + 1};

    const Step goal = next_step(key);
    if (!goal.kind || can_begin(key, goal)) return goal;
    const bool running = goal.raises() && !upgrading(key, goal.at.x, goal.at.y).empty();
    const Step step = meanwhile(key, running ? Record() : step_cost(goal));
    return step.kind || running ? step : goal;         // what is being done already needs no advice
}

bool can_begin(const Text& key, const Step& step) {
    if (step.kind == Step::Scan) return check_scan(key).empty();
    if (slots_used(key) >= slots_total(key)) return false;
    if (step.raises()) return check_upgrade(key, step.at.x, step.at.y).empty();
    return step.builds() && building_code(key, step.building).empty();
}

// In turns, so that no colony takes everything.
int64_t put_crews_to_work() {
    int64_t begun = 0;
    for (int64_t before = -1; before != begun;) {
        before = begun;
        for (Text key : keys())
            if (const Step step = advised_step(key); can_begin(key, step)) begun += carry_out(key, step);
    }
    return begun;
}

Record lacking(const Step& step) {
    Record missing;
    for (auto [id, amount] : step_cost(step))
        if (const double more = amount.real() - Sim::get_resource(id); more > 0) missing.set(id, std::ceil(more));
    return missing;
}

Text awaited_tech(const Text& key) {
    for (Text id : RECOMMEND_ORDER)
        if (building_step(id) <= cc_level(key) && !building_unlocked(id) && building_code(key, id) == "need_tech") return tech_of(id);
    return {};
}

}
