#include "rules/colony/ColonyLogic.h"

#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"
#include "rules/star/StarInfluence.h"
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

// Codes that only ask for patience.
const List WAITING_CODES = List::of("", "resources", "slots", "area");

Text check_center_upgrade(Place at) {
    const CoreNeeds needs = core_requirements(at);
    if (needs.empty()) return "max_level";
    if (needs.have < needs.count) return "core_need";
    return needs.tech_ok ? "" : "need_tech";
}

void place(const SavedColony& colony, const BuildWork& order, const Text& module, const std::vector<Cell>& cells) {
    Record all = colony.cells(), building{{"module", module}, {"level", 1}};
    if (order.turned) building.set("rot", true);
    all.set(order.at.key(), building);
    for (Cell cell : cells)
        if (cell != order.at) all.set(cell.key(), Record{{"module", ""}, {"level", 1}, {"part_of", order.at.key()}});
}

Record news(const SavedColony& colony, const Text& module) {
    return {{"building", module}, {"building_tr", "colony.b." + module + ".name"}, {"colony", colony.name()}};
}

void finish_build(Place at, const BuildWork& order) {
    const SavedColony colony = get_colony(at);
    const Text module = current_id(order.module);
    const bool one_cell = order.one_cell || module != order.module;
    const std::vector<Cell> cells = one_cell ? std::vector{order.at} : footprint_cells(order.at, module, order.turned);
    const Record taken = colony.cells();
    if (std::any_of(cells.begin(), cells.end(), [&](Cell cell) { return taken.has(cell.key()); })) {
        for (auto [id, amount] : building(module).effect_at(1).cost) Sim::add_resource(id, amount.real());
    } else if (!building(module).empty()) {
        advance(at);                                   // the time before belongs to the colony without it
        place(colony, order, module, cells);
        Sim::log_event("log.colony_built", news(colony, module));
        StatsLogic::note(StatsLogic::Counter::BuildingsBuilt);
    }
}

void finish_upgrade(Place at, const BuildWork& order) {
    const SavedColony colony = get_colony(at);
    Record building = colony.cells().record(order.at.key());
    if (building.missing()) return;

    advance(at);
    const int64_t level = clamp<int64_t>(order.level, 1, MAX_CC);
    building.set("level", level);
    Record told = news(colony, building.text("module"));
    told.set("level", level);
    Sim::log_event("log.colony_upgraded", told);
}

void finish(const Orders::Done& done) {
    const BuildWork order(done.order);
    (order.raises ? finish_upgrade : finish_build)(Place::of(done.at[0]), order);
    Sim::state_changed("colonies");
}

const Orders crews({KIND}, "colonies.*.pending.#", finish);

Clock::Task begin(Place at, Record order, double seconds) {
    Record payload = order.copy();
    payload.set("colony", at.key());
    order.set("task", 0);
    Clock::Task task = crews.begin({KIND, seconds, payload}, order, {at.key()});
    Sim::state_changed("colonies");
    return task;
}


// Of the buildings below a level, the one whose next level takes the least metal.
Step cheapest_upgrade(Place at, int64_t need_level) {
    Step best;
    double best_metal = INFINITY;
    for (const Standing& building : colony(at).buildings) {
        if (!building.works() || building.task > 0 || building.at == CENTER) continue;
        if (building.level >= std::min(need_level, building.kind->max_level)) continue;

        double metal = cost_at(building.module, building.level + 1).real("metal");
        if (metal >= best_metal) continue;
        best_metal = metal;
        best = {Step::Upgrade, building.module, building.at, building.level + 1};
    }
    return best;
}

Text recommended_building(Place at) {
    const int64_t command = cc_level(at);
    const Colony now = colony(at);
    // Nobody but cyborgs joins the first ten there: beds stay empty, and who takes a new post leaves another.
    const bool lonely = now.mode != Mode::Cyborg && StarInfluence::is_scorched(at);
    const Stats people = lonely ? stats(at) : Stats();
    for (Text id : RECOMMEND_ORDER) {
        const Building& kind = building(id);
        if (kind.empty() || kind.step > command || now.has(id)) continue;
        if (const Level& first = kind.levels[0];
            lonely && (first.pop_cap + first.life_cap > 0 || first.workers > double(people.workers_have - people.workers_need))) continue;
        if (WAITING_CODES.has(building_code(at, id))) return id;
    }
    return {};
}

int64_t buildings_at_level(Place at, int64_t level) {
    int64_t count = 0;
    for (const Standing& building : colony(at).buildings)
        count += !building.rising && building.module != CC_ID && building.level >= level;
    return count;
}

}


Clock::Task start_build(Place world, Cell at, const Text& id, bool turned) {
    if (!check_build(world, at, id, turned).empty() || !Sim::spend(build_cost(id))) return {};
    return begin(world, {{"cell", at.key()}, {"module", id}, {"rot", turned}}, build_seconds(id, world));
}

Text check_upgrade(Place world, Cell at) {
    const Colony now = colony(world);
    if (now.empty()) return "no_colony";

    const Standing* building = now.on(at);
    if (!building || !building->works()) return "no_building";
    if (building->level >= building->kind->max_level) return "max_level";
    if (building->task > 0) return "busy";
    if (building->module == CC_ID) {
        if (Text refusal = check_center_upgrade(world); !refusal.empty()) return refusal;
    } else if (building->level + 1 > cc_level(world)) {
        return "core_level";
    }
    if (int64_t(now.orders.size()) >= slots_total(world)) return "slots";
    return Sim::can_afford(cost_at(building->module, building->level + 1)) ? "" : "resources";
}

Clock::Task start_upgrade(Place world, Cell at) {
    if (!check_upgrade(world, at).empty()) return {};

    const Standing building = building_at(world, at);
    const int64_t level = building.level + 1;
    if (!Sim::spend(cost_at(building.module, level))) return {};
    return begin(world, {{"cell", building.at.key()}, {"module", building.module}, {"upgrade", true}, {"level", level}},
                 build_seconds(building.module, world, level));
}

UpgradePlan upgrade_preview(Place world, Cell at) {
    const Standing building = building_at(world, at);
    const int64_t from = building.level, to = from + 1;
    if (!building.works() || from >= building.kind->max_level) return {};
    return {from, to, cost_at(building.module, to), build_seconds(building.module, world, to)};
}

Record demolish(Place world, Cell at) {
    const Standing building = building_at(world, at);
    if (building.empty() || building.rising || building.module == CC_ID || building.task > 0) return {};

    advance(world);
    const Record refund = refund_at(building.module, building.level);
    Record cells = get_colony(world).cells();
    const Text anchor = building.at.key();
    cells.erase(anchor);
    for (auto [part, cell] : cells)
        if (cell.record().text("part_of") == anchor) cells.erase(part);
    for (auto [id, amount] : refund)
        if (amount.real() > 0) Sim::add_resource(id, amount.real());
    Sim::state_changed("colonies");
    return refund;
}


CoreNeeds core_requirements(Place at) {
    const int64_t next = cc_level(at) + 1;
    if (get_colony(at).empty() || next > MAX_CC) return {};

    const Level& wanted = building(CC_ID).effect_at(next);
    return {next, wanted.need_count, wanted.need_level, buildings_at_level(at, wanted.need_level), wanted.tech,
            wanted.tech.empty() || ResearchLogic::is_done(wanted.tech)};
}

Step next_step(Place at) {
    if (get_colony(at).empty()) return {};

    const CoreNeeds needs = core_requirements(at);
    if (needs.empty()) return {Step::Max};
    if (needs.have >= needs.count && !needs.tech_ok) return {.kind = Step::Tech, .level = needs.level, .tech = needs.tech};
    if (needs.have >= needs.count) return {Step::Core, CC_ID, CENTER, needs.level};
    const Step upgrade = cheapest_upgrade(at, needs.of_level);
    return upgrade.kind ? upgrade : Step{Step::Build, recommended_building(at)};
}

}
