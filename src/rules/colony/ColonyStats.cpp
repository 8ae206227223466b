#include "rules/colony/Production.h"

#include "base/numbers.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/economy/StorageLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>
#include <optional>

namespace ColonyLogic {

namespace {

constexpr double MAX_SHIP_DISCOUNT = 0.5;
constexpr double ELEVATOR_DISCOUNT = 0.25;

void add_to(Record amounts, const Flow& flow, double times = 1) {
    amounts.add(resource_of(flow.resource), flow.amount * times);
}

Record to_record(const std::vector<Flow>& flows) {
    Record amounts;
    for (const Flow& flow : flows) add_to(amounts, flow);
    return amounts;
}

void describe_yields(Stats& stats, const Picture& picture, double drive) {
    for (const Flow& flow : picture.made) add_to(flow.material ? stats.mat_yield : stats.yield, flow, drive);
    stats.yield_base = stats.yield.copy();

    Ground ground;
    for (const Seam& seam : picture.seams) {
        Text id = resource_of(seam.raw.resource);
        double factor = std::max(ground.yield_of(seam), picture.trickle);
        stats.extract_raw.set(id, seam.raw.amount * drive);
        stats.deposit_factor.set(id, factor);
        add_to(is_material(id) ? stats.mat_yield : stats.yield, seam.raw, drive * factor);
    }
}

void describe_people(Stats& stats, const Picture& picture, double pop) {
    stats.pop = to_whole(pop);
    stats.pop_cap = to_whole(picture.pop_cap);
    stats.life_cap = to_whole(picture.life_cap);
    stats.workers_have = to_whole(picture.workers(pop));
    stats.workers_need = to_whole(picture.workers_need);
    stats.work = picture.work(pop);
    stats.consumes = to_record(picture.consumes);
    if (double water = picture.water_use(pop, water_per_pop()); water > 0) stats.consumes.add("water", water);
}

Stats describe(Place at, const Common& common, double eff) {
    const Picture* seen = seen_in_this_tick(at);
    std::optional<Picture> own;
    const Picture& picture = seen ? *seen : own.emplace(colony(at), common);
    if (!seen && Economy::running_look() != 0) show_in_this_tick(at, picture);
    const double pop = double(get_colony(at).pop());
    Stats stats;
    stats.energy_gen = picture.energy.gen * picture.place.delivered(common);
    stats.energy_use = picture.energy.use;
    stats.eff = eff;
    stats.storage = picture.storage;
    stats.defense = picture.defense;
    stats.fuel = to_record(picture.fuel);
    stats.miner = picture.miner;
    stats.extract_mult = picture.extract_mult;
    stats.science_mult = picture.science_mult;
    describe_people(stats, picture, pop);
    describe_yields(stats, picture, picture.drive(eff, pop, is_dry(at) ? Ground().dry_eff : 1));
    return stats;
}

// What reaches the common stock, with doctrine and research, and what the buildings take.
Energy delivered_energy(Place at, const Record& saved, const Common& common) {
    auto deliver = [&](const Daylight& place, Energy made) {
        made.gen *= place.delivered(common);
        return made;
    };
    if (const Picture* seen = seen_in_this_tick(at)) return deliver(seen->place, seen->energy);

    const Colony colony(at, saved);
    const Daylight place(colony, common);
    return deliver(place, energy_of(colony, place.solar, fuel_power(colony, common)));
}

template <class Visit>
void each_building(int64_t system, Visit visit) {
    for (auto [key, saved] : colonies()) {
        if (system >= 0 && Place::of(key).system != system) continue;
        for (const Standing& building : Colony(Place::of(key), saved).buildings)
            if (building.works()) visit(building);
    }
}

double rest_storage_source() {
    return Sim::started() ? VessaLogic::stats().storage + FleetLogic::transport_capacity() : 0;
}

}


Stats stats(Place at) { return get_colony(at).empty() ? Stats() : describe(at, common_now(), EnergyLogic::eff()); }

std::vector<Stats> all_stats() {
    static Economy::OncePerLook<std::vector<Stats>> known;
    return known.get([] {
        std::vector<Stats> all;
        const Common common = common_now();
        const double eff = EnergyLogic::eff();
        for (Place at : keys()) all.push_back(describe(at, common, eff));
        return all;
    });
}

Record building_yield(Place world, Cell at) {
    const Prospects here(world);
    const Standing* building = here.picture.site.on(at);
    if (!building || !building->works()) return {};

    const double drive = here.picture.drive(EnergyLogic::eff(), double(get_colony(world).pop()), is_dry(world) ? Ground().dry_eff : 1);
    Record yield;
    for (const Flow& flow : here.effect_of(*building).yields) add_to(yield, flow, drive);
    return yield;
}

double water_per_pop() {
    Record upkeep = upkeep_cfg();
    return upkeep.real("water_per_pop") *
           std::max(1 + ResearchLogic::effect("water_upkeep"), upkeep.real("min_mult", 0.4));
}

bool is_dry(Place at) { return get_colony(at).dry_minutes() >= Ground().dry_grace; }

bool is_material(const Text& id) { return !MaterialsLogic::def(id).empty(); }


EnergyLogic::Figures energy_provider() {
    if (!Sim::started()) return {};

    EnergyLogic::Figures sum;
    const Common common = common_now();
    for (auto [key, colony] : colonies()) {
        const Energy made = delivered_energy(Place::of(key), colony, common);
        sum.output += made.gen;
        sum.use += made.use;
    }
    return sum;
}

double storage_total() {
    double sum = 0;
    each_building(-1, [&](const Standing& building) { sum += building.kind->effect_at(building.level).storage; });
    return sum;
}

void register_providers() {
    StorageLogic::register_source("colonies", storage_total);
    StorageLogic::register_source("legacy", rest_storage_source);
    EnergyLogic::register_provider("colonies", energy_provider);
}

double ship_discount(int64_t system) {
    double best = 0;
    each_building(system, [&](const Standing& building) {
        if (building.module == "landing_pad") best = std::max(best, building.kind->effect_at(building.level).ship_discount);
    });
    return std::min(best, MAX_SHIP_DISCOUNT);
}

double space_discount(int64_t system) {
    bool has_elevator = false;
    each_building(system, [&](const Standing& building) { has_elevator |= building.module == "space_elevator"; });
    return has_elevator ? ELEVATOR_DISCOUNT : 0;
}

}
