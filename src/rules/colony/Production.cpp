#include "rules/colony/Production.h"

#include "rules/control/PlanetControl.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/mega/MegaLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/CosmologyLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace ColonyLogic {

namespace {

constexpr double NATURAL_LIFE = 40;
constexpr double EARTHLIKE_RATE = 0.6;
constexpr double NO_FUEL = 0.25;
constexpr double WORKING_SHARE = 0.8;
constexpr double MIN_CYBORG_EXTRACT = 0.1;
constexpr double MAX_CONTROL_FACTOR = 10;

struct Numbered {
    int science = number_of("science"), energy = number_of("energy"), exotic = number_of("exotic"),
        plasma = number_of("plasma"), water = number_of("water"), gems = number_of("gems"),
        diamond = number_of("diamond"), biomodule = number_of("biomodule");
};

const Numbered& known() {
    static const Numbered numbers;
    return numbers;
}

double within_control(double factor) { return clamp(factor, 0.0, MAX_CONTROL_FACTOR); }

// A fuel it burns is out of stock.
bool is_starved(const Building& kind) {
    for (const Flow& flow : kind.fuel)
        if (Sim::get_resource(resource_of(flow.resource)) <= 0) return true;
    return false;
}

}


Common::Common() {
    using ResearchLogic::effect;
    all = 1 + MegaLogic::bonus("all_mult") + effect("all_res_mult");
    materials = all + MegaLogic::bonus("materials_mult") + effect("materials_mult");
    gems = materials + effect("gems_mult");
    science = (all + MegaLogic::bonus("science_mult") * WeeklyEvents::mult("mega_science") + effect("science_mult")) *
              (1 + SurveyLogic::bio_science_bonus());

    resources.assign(size_t(resource_count()), all);
    for (Text id : {"energy", "exotic", "metal", "water", "volatiles", "he3"})
        resources[size_t(number_of(id))] += effect(id + "_mult");
    resources[size_t(known().energy)] += MegaLogic::bonus("energy_mult");
    resources[size_t(known().exotic)] += MegaLogic::bonus("exotic_mult");

    Record totals = ControlLogic::passive_totals();
    for (int i = 0; i < resource_count(); ++i)
        passive.push_back(within_control(1 + ControlLogic::passive_sum_of(totals, resource_of(i))));

    solar_week = WeeklyEvents::mult("solar_yield");
    plasma_week = WeeklyEvents::mult("plasma_yield");
    doctrine_yield = PowerLogic::mult(PowerLogic::Yield);
    doctrine_defense = PowerLogic::mult(PowerLogic::Defense);
    bio_extraction = 1 + BiocodeLogic::bonus("extraction");
    bio_science = 1 + BiocodeLogic::bonus("science");
    bio_cyborgs = 1 + 2 * BiocodeLogic::bonus("cyborg_science");
    bio_life = 1 + BiocodeLogic::bonus("life_cap");
    housing = 1 + effect("pop_cap");
    pop_growth = effect("pop_growth");
    biomodules = VessaLogic::biomodule_mult();
    fuel_rules = FuelLogic::enabled();
}

double Common::of(const Flow& flow) const {
    if (!flow.material) return size_t(flow.resource) < resources.size() ? resources[size_t(flow.resource)] : all;
    return flow.resource == known().gems || flow.resource == known().diamond ? gems : materials;
}


double Common::passive_of(int resource) const {
    return size_t(resource) < passive.size() ? passive[size_t(resource)] : 1;
}

Common common_now() {
    static Economy::OncePerTick<Common> common;
    return common.get([] { return Common(); });
}


Daylight::Daylight(const Colony& colony, const Common& common)
    : vessa(ControlLogic::bonuses_at(colony.place)),
      solar(StarInfluence::body_mult(colony.place, StarInfluence::Energy, colony.place) * common.solar_week *
            (1 + vessa.of_planet("power_plants")) * CosmologyLogic::solar_mult(colony.place.system)),
      energy_extra(CosmologyLogic::energy_bonus(colony.place.system)) {}

double Daylight::delivered(const Common& common) const {
    const int energy = known().energy;
    return common.doctrine_yield * (common.of({energy, 0}) + energy_extra) * common.passive_of(energy) *
           within_control(vessa.mult("energy"));
}

Surroundings::Surroundings(const Colony& colony, const Common& common)
    : Daylight(colony, common), world(PlanetControl::control_class(colony.place)),
      science(StarInfluence::colony_mult(colony.place.system, StarInfluence::Science, colony.place) * common.science),
      plasma(StarInfluence::body_mult(colony.place, StarInfluence::Plasma, colony.place) * common.plasma_week),
      exotic_extra(CosmologyLogic::exotic_bonus(colony.place.system)) {}

double Surroundings::of(const Flow& flow, const Common& common) const {
    if (flow.material) return common.of(flow);
    if (flow.resource == known().energy) return common.of(flow) + energy_extra;
    if (flow.resource == known().exotic) return common.of(flow) + exotic_extra;
    return flow.resource == known().plasma ? common.of(flow) * plasma : common.of(flow);
}


Ground::Ground() {
    Record layers = dep_cfg().record("layers"), upkeep = upkeep_cfg();
    taper_below = dep_cfg().real("taper_below", 0.25);
    exhaust_below = layers.real("exhaust_below", 0.01);
    dry_eff = upkeep.real("dry_eff", 0.75);
    dry_grace = upkeep.whole("dry_grace_min", 60);
}

double Ground::yield_of(const Seam& seam) const {
    double rich = seam.total * taper_below;
    return rich <= 0 || seam.left >= rich ? 1 : std::max(seam.left / rich, 0.0);
}

Picture::Picture(const Colony& colony, const Common& common)
    : site(colony),
      place(colony, common),
      miner(PlanetControl::miner_factor(colony.place)),
      fuel_power(ColonyLogic::fuel_power(colony, common)) {
    bool earthlike = is_earthlike_body(site.body_id);
    extract_mult = miner * NativesLogic::yield_factor(site.place) * common.bio_extraction *
                   SurveyLogic::richness(site.place) * (earthlike ? EARTHLIKE_RATE : 1);
    science_mult = (earthlike ? EARTHLIKE_BONUS : 1) * common.bio_science * place.science;
    if (site.mode == Mode::Cyborg) {
        science_mult *= common.bio_cyborgs;
        extract_mult *= std::max(role_def(site.body_id).real("cyborg_extract", 1), MIN_CYBORG_EXTRACT);
    }
    count_buildings(common);
    house_people(common);
    count_yields(common);
}

void Picture::count_buildings(const Common& common) {
    for (const Standing& building : site.buildings) {
        if (!building.works()) continue;

        const Level& work = building.kind->effect_at(building.level);
        extract_mult *= work.extract_mult;
        science_mult *= work.science_mult;
        storage += work.storage;
        defense += work.defense;
        growth += work.growth;
        beds += work.pop_cap;
        life += work.life_cap;
        workers_need += work.workers;
        trickle = std::max(trickle, building.kind->trickle);
        for (const Flow& flow : work.consumes) add_flow(consumes, flow);
        for (const Flow& flow : building.kind->fuel) add_flow(fuel, flow);
    }
    energy = energy_of(site, place.solar, fuel_power);
    growth += double(VessaLogic::pop_growth_bonus(site.place.system));
    growth_frac = place.vessa.of_star("pop_growth") + place.vessa.pop_growth * place.vessa.level + common.pop_growth;
    defense = (defense + NativesLogic::defense_bonus(site.place)) * common.doctrine_defense;
    cyborgs = MoonLogic::cyborgs(site.place);
}

void Picture::house_people(const Common& common) {
    pop_cap = std::floor(beds * common.housing);
    if (site.habitable && site.has_settlement())
        life += std::floor(NATURAL_LIFE * StarInfluence::colony_mult(site.place.system, StarInfluence::Life, site.place) *
                           (1 + place.vessa.of_star("life")));
    life_cap = supported(life, common);
    if (site.mode == Mode::Cyborg) life_cap = std::max(life_cap, pop_cap);
    pop_cap += double(NativesLogic::pop_cap_bonus(site.place));
}

double Picture::supported(double life, const Common& common) const {
    if (StarInfluence::is_scorched(site.place)) return 0;
    if (is_earthlike_body(site.body_id)) life = std::floor(life * EARTHLIKE_BONUS);
    return std::floor(std::floor(life * life_mult_of(site.body_id)) * common.bio_life);
}

std::vector<Flow> Picture::yields_of(const Standing& building, const Common& common) const {
    const Building& kind = *building.kind;
    std::vector<Flow> yields = kind.effect_at(building.level).yields;
    if (yields.empty()) return yields;

    double base = (1 + site.neighbor_bonus(building)) * (is_starved(kind) ? NO_FUEL : 1);
    if (kind.digs()) base *= extract_mult;
    for (Flow& flow : yields) {
        Text id = resource_of(flow.resource);
        bool science = flow.resource == known().science && !flow.material;
        flow.amount *= base * common.passive_of(flow.resource) * within_control(place.vessa.mult(id)) *
                       (science ? science_mult : common.doctrine_yield * place.of(flow, common));
        if (kind.digs()) flow.amount *= rich_rate(site.body_id, id);
        if (flow.material && flow.resource == known().biomodule) flow.amount *= common.biomodules;
    }
    return yields;
}

void Picture::count_yields(const Common& common) {
    Record ground = deposits(site.place);
    for (const Standing& building : site.buildings) {
        if (!building.works()) continue;

        for (const Flow& flow : yields_of(building, common)) {
            Record deposit = building.kind->digs() ? ground.record(resource_of(flow.resource)) : Record();
            if (deposit.empty()) {
                add_flow(made, flow);
                continue;
            }
            auto same = std::find_if(seams.begin(), seams.end(),
                                     [&](const Seam& seam) { return seam.raw.resource == flow.resource; });
            if (same != seams.end())
                same->raw.amount += flow.amount;
            else
                seams.push_back({flow, deposit.real("left"), deposit.real("total")});
        }
    }
}

double Picture::workers(double pop) const { return std::floor(pop * WORKING_SHARE) + double(cyborgs); }

double Picture::work(double pop) const { return workers_need > 0 ? clamp(workers(pop) / workers_need, 0.0, 1.0) : 1; }

double Picture::drive(double eff, double pop, double dryness) const {
    return eff * work(pop) * std::min(fuel_power, 1.0) * dryness;
}

double Picture::water_use(double pop, double per_pop) const {
    return site.mode == Mode::Cyborg ? 0 : std::max(pop, 0.0) * per_pop;
}


namespace {

struct Seen {
    int64_t tick = 0;
    std::map<Text, Picture> pictures;
} seen;

}


const Picture* seen_in_this_tick(Place at) {
    if (seen.tick == 0 || seen.tick != Economy::running_tick()) return nullptr;

    auto known = seen.pictures.find(at.key());
    return known == seen.pictures.end() ? nullptr : &known->second;
}

void show_in_this_tick(Place at, const Picture& picture) {
    int64_t tick = Economy::running_tick();
    if (tick == 0) return;
    if (seen.tick != tick) seen = {tick, {}};
    seen.pictures.insert_or_assign(at.key(), picture);
}


double fuel_power(const Colony& site, const Common& common) {
    // Asked in any case, since the first question begins the time of grace.
    const double power = common.fuel_rules ? FuelLogic::preview(FuelLogic::colony_consumer(site.place)).power : 1;
    return site.fuel_units() > 0 ? power : 1;
}

static double generated(const Building& kind, double output, double solar, double reactors) {
    return output * (kind.solar ? solar : 1) * (kind.reactor ? reactors : 1) * (is_starved(kind) ? NO_FUEL : 1);
}

Energy energy_of(const Colony& site, double solar, double reactors) {
    Energy sum;
    for (const Standing& building : site.buildings) {
        if (!building.works()) continue;

        const Level& work = building.kind->effect_at(building.level);
        sum.use += work.energy_use;
        if (work.energy_gen > 0) sum.gen += generated(*building.kind, work.energy_gen, solar, reactors);
    }
    return sum;
}

Level Prospects::effect_of(const Built& planned) const {
    const Building& kind = ColonyLogic::building(planned.module);
    const Standing* standing = picture.site.on(planned.at);
    if (standing && standing->module != kind.id) standing = nullptr;
    Standing building = standing ? *standing : Standing{planned, &kind};
    building.level = planned.level;

    Level effect = kind.effect_at(building.level);
    const double trickle = std::max(picture.trickle, kind.trickle);
    effect.yields = picture.yields_of(building, common);
    for (Flow& flow : effect.yields)
        if (kind.digs()) flow.amount *= deposit_factor(picture.site.place, resource_of(flow.resource), trickle);
    effect.energy_gen = generated(kind, effect.energy_gen, picture.place.solar, picture.fuel_power) * picture.place.delivered(common);
    // People are counted whole for the colony: a building brings what it has more than without it.
    const Level counted = standing && standing->works() ? kind.effect_at(standing->level) : Level();
    const double beds = picture.beds - counted.pop_cap, life = picture.life - counted.life_cap;
    effect.pop_cap = std::floor((beds + effect.pop_cap) * common.housing) - std::floor(beds * common.housing);
    effect.life_cap = picture.supported(life + effect.life_cap, common) - picture.supported(life, common);
    effect.storage *= StorageLogic::multiplier();
    effect.defense *= common.doctrine_defense;
    return effect;
}

void add_flow(std::vector<Flow>& flows, const Flow& flow) {
    for (Flow& known : flows) {
        if (known.resource != flow.resource || known.material != flow.material) continue;
        known.amount += flow.amount;
        return;
    }
    flows.push_back(flow);
}

}
