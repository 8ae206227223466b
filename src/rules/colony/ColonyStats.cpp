#include "rules/colony/Production.h"

#include "rules/control/PlanetControl.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <array>

namespace ColonyLogic {

namespace {

constexpr double MAX_SHIP_DISCOUNT = 0.5;
constexpr double ELEVATOR_DISCOUNT = 0.25;

const Record NEUTRAL = {{"energy_gen", 0.0},
                        {"energy_use", 0.0},
                        {"eff", 1.0},
                        {"workers_have", 0},
                        {"workers_need", 0},
                        {"work", 1.0},
                        {"pop", 0},
                        {"pop_cap", 0},
                        {"life_cap", 0},
                        {"storage", 0.0},
                        {"defense", 0.0},
                        {"growth", 0},
                        {"yield", Record()},
                        {"mat_yield", Record()},
                        {"yield_base", Record()},
                        {"mat_base", Record()},
                        {"extract_raw", Record()},
                        {"deposit_factor", Record()},
                        {"deposits", Record()},
                        {"trickle", 0.0},
                        {"consumes", Record()},
                        {"fuel", Record()},
                        {"settlement", true},
                        {"has_settlement", false},
                        {"mode", ""},
                        {"control", ""},
                        {"core_level", 1},
                        {"miner", 1.0},
                        {"extract_mult", 1.0},
                        {"science_mult", 1.0},
                        {"doctrine_yield", 1.0},
                        {"doctrine_defense", 1.0}};

void add_to(Record amounts, const Flow& flow, double times = 1) {
    amounts.add(resource_of(flow.resource), flow.amount * times);
}

Record to_record(const std::vector<Flow>& flows) {
    Record amounts;
    for (const Flow& flow : flows) add_to(amounts, flow);
    return amounts;
}

void describe_yields(Record stats, const Picture& picture, double drive) {
    Record yield, materials;
    for (const Flow& flow : picture.made) add_to(flow.material ? materials : yield, flow, drive);
    stats.set("yield_base", yield.copy());
    stats.set("mat_base", materials.copy());

    Ground ground;
    Record raw, factors;
    for (const Seam& seam : picture.seams) {
        Text id = resource_of(seam.raw.resource);
        double factor = std::max(ground.yield_of(seam), picture.trickle);
        raw.set(id, seam.raw.amount * drive);
        factors.set(id, factor);
        add_to(is_material(id) ? materials : yield, seam.raw, drive * factor);
    }
    stats.set("extract_raw", raw);
    stats.set("deposit_factor", factors);
    stats.set("yield", yield);
    stats.set("mat_yield", materials);
}

void describe_people(Record stats, const Picture& picture, double pop) {
    stats.set("pop", to_whole(pop));
    stats.set("pop_cap", to_whole(picture.pop_cap));
    stats.set("life_cap", to_whole(picture.life_cap));
    stats.set("workers_have", to_whole(picture.workers(pop)));
    stats.set("workers_need", to_whole(picture.workers_need));
    stats.set("work", picture.work(pop));
    stats.set("cyborgs", picture.cyborgs);
    stats.set("growth", to_whole(picture.growth));
    stats.set("growth_frac", picture.growth_frac);

    Record consumes = to_record(picture.consumes);
    double water = picture.water_use(pop, water_per_pop());
    if (water > 0) consumes.add("water", water);
    stats.set("water_upkeep", water);
    stats.set("consumes", consumes);
}

Record describe_external(const Place& place, const Common& common) {
    Record resources;
    for (Text id : {"energy", "exotic", "metal", "water", "volatiles", "he3", "plasma"})
        resources.set(id, place.of({number_of(id), 0}, common));
    return {{"solar", place.solar},
            {"science", place.science},
            {"all", common.all},
            {"res", resources},
            {"materials", common.materials},
            {"mat", Record{{"gems", common.gems}, {"diamond", common.gems}}}};
}

Record describe(const Text& key, const Record& colony, const Common& common, double eff) {
    const Picture* seen = seen_in_this_tick(key);
    const Picture& picture = seen ? *seen : Picture(key, colony, common);
    double pop = colony.real("pop", START_POP);
    bool dry = is_dry(key);
    Record stats{{"energy_gen", picture.energy.gen * clamp(picture.place.vessa.mult("energy"), 0.0, 10.0)},
                 {"energy_use", picture.energy.use},
                 {"eff", eff},
                 {"storage", picture.storage},
                 {"defense", picture.defense},
                 {"fuel", to_record(picture.fuel)},
                 {"dry", dry},
                 {"settlement", true},
                 {"has_settlement", !picture.mode.empty()},
                 {"mode", picture.mode},
                 {"control", picture.place.control},
                 {"core_level", cc_level(key)},
                 {"miner", picture.miner},
                 {"extract_mult", picture.extract_mult},
                 {"science_mult", picture.science_mult},
                 {"doctrine_yield", common.doctrine_yield},
                 {"doctrine_defense", common.doctrine_defense},
                 {"trickle", picture.trickle},
                 {"deposits", deposits(key).copy()},
                 {"external", describe_external(picture.place, common)}};
    describe_people(stats, picture, pop);
    describe_yields(stats, picture, picture.drive(eff, pop, dry ? Ground().dry_eff : 1));
    return stats;
}

// What reaches the common stock, with doctrine and research, and what the buildings take.
Energy delivered_energy(const Text& key, const Record& colony, const Common& common) {
    auto deliver = [&](const Place& place, Energy made) {
        const Flow energy{number_of("energy"), 0};
        made.gen *= common.doctrine_yield * place.of(energy, common) * common.passive_of(energy.resource);
        return made;
    };
    if (const Picture* seen = seen_in_this_tick(key)) return deliver(seen->place, seen->energy);

    Place place(key, colony, common);
    return deliver(place, energy_of(Site(colony), place.solar, fuel_power(key, common)));
}

template <class Visit>
void each_building(int64_t system, Visit visit) {
    for (auto [key, value] : colonies()) {
        Record colony = value.record();
        if (system >= 0 && colony.whole("system") != system) continue;
        for (const Site::Place& building : Site(colony).places)
            if (building.kind) visit(building);
    }
}

double rest_storage_source() {
    return Sim::started() ? VessaLogic::stats().real("storage") + FleetLogic::transport_capacity() : 0;
}

int64_t elevator_level(int64_t system) {
    int64_t best = 0;
    each_building(system, [&](const Site::Place& building) {
        if (building.module == "space_elevator") best = std::max(best, building.level);
    });
    return best;
}

}


Record stats(const Text& key) {
    Record colony = get_colony(key);
    return colony.empty() ? NEUTRAL.copy() : describe(key, colony, common_now(), EnergyLogic::eff());
}

List all_stats() {
    List all;
    Common common = common_now();
    double eff = EnergyLogic::eff();
    for (Text key : keys()) all.append(describe(key, get_colony(key), common, eff));
    return all;
}

Record external_mults(const Text& key) {
    Record colony = get_colony(key);
    if (colony.empty())
        return {{"solar", 1.0},    {"science", 1.0},   {"all", 1.0},
                {"res", Record()}, {"materials", 1.0}, {"mat", Record()}};

    Common common = common_now();
    return describe_external(Place(key, colony, common), common);
}

Record building_yield(const Text& key, Cell at) {
    const Record colony = get_colony(key);
    const Common common = common_now();
    const Picture picture(key, colony, common);
    const int number = picture.site.on(at);
    if (number < 0 || !picture.site.places[size_t(number)].kind) return {};

    const Site::Place& building = picture.site.places[size_t(number)];
    const double drive = picture.drive(EnergyLogic::eff(), colony.real("pop", START_POP), is_dry(key) ? Ground().dry_eff : 1);
    Record yield;
    for (const Flow& flow : picture.yields_of(building, common)) {
        const Text id = resource_of(flow.resource);
        yield.add(id, flow.amount * drive * (building.kind->extraction ? deposit_factor(key, id, picture.trickle) : 1));
    }
    return yield;
}

double neighbor_bonus(const Record& colony, const Text& anchor, const Text& id) {
    const Building* kind = find_building(id);
    Record cell = colony.record("cells").record(anchor);
    return kind ? Site(colony).neighbor_bonus(*kind, parse_cell(anchor), cell.flag("rot"), cell.flag("legacy_fp")) : 0;
}

double water_per_pop() {
    Record upkeep = upkeep_cfg();
    return upkeep.real("water_per_pop") *
           std::max(1 + ResearchLogic::effect("water_upkeep"), upkeep.real("min_mult", 0.4));
}

bool is_dry(const Text& key) { return get_colony(key).whole("dry_min") >= Ground().dry_grace; }

bool is_material(const Text& id) { return !MaterialsLogic::def(id).empty(); }

Record collect(const Text&) { return {}; }

double depot_total(const Text&) { return 0; }


Record energy_provider() {
    Energy sum;
    if (Sim::started()) {
        Common common = common_now();
        for (auto [key, colony] : colonies()) {
            Energy made = delivered_energy(key, colony, common);
            sum.gen += made.gen;
            sum.use += made.use;
        }
    }
    return {{"output", sum.gen}, {"use", sum.use}, {"charge", true}};
}

double storage_total() {
    double sum = 0;
    each_building(-1, [&](const Site::Place& building) { sum += building.kind->at(building.level).storage; });
    return sum;
}

void register_providers() {
    StorageLogic::register_source("colonies", storage_total);
    StorageLogic::register_source("legacy", rest_storage_source);
    EnergyLogic::unregister_provider("legacy_colonies");
    EnergyLogic::register_provider("colonies", energy_provider);
}

double ship_discount(int64_t system) {
    double best = 0;
    each_building(system, [&](const Site::Place& building) {
        if (building.module == "landing_pad") best = std::max(best, building.kind->at(building.level).ship_discount);
    });
    return std::min(best, MAX_SHIP_DISCOUNT);
}

double space_discount(int64_t system) { return elevator_level(system) > 0 ? ELEVATOR_DISCOUNT : 0; }

}
