// Districts and modules together: what the Vessa yields, houses and speeds up.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/CaptureLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/power/PowerLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include <algorithm>

namespace VessaLogic {

namespace {

constexpr const char* KIND = "district";
constexpr double SLACK = 0.0001, LANDING_MINUTES = 20;

Record districts() { return Sim::state().record("ship").record("districts"); }

// Where the catalogue is silent.
const Record DISTRICTS{{"habitat", Record{{"pop", 0.1}, {"growth_levels", List::of(2, 4)}}},
                       {"industry", Record{{"deck_build", 0.05}, {"colony_build", 0.03}}},
                       {"science", Record{{"science", 0.05}}},
                       {"power", Record{{"energy", 0.1}}},
                       {"drive", Record{{"plasma", 0.04}}},
                       {"defense", Record{{"defense", 0.1}}},
                       {"command", Record{{"cp", 4}}},
                       {"biosphere", Record{{"life", 0.1}, {"biomodule", 0.1}}},
                       {"digital", Record{{"research_time", 0.03}}},
                       {"cost", Record{{"metal", 400}, {"energy", 200}, {"growth", 3}}}};

Record district_cfg(const Text& id) { return catalogue()().record("districts").record(id); }

double setting(const char* district, const char* name) {
    return district_cfg(district).real(name, DISTRICTS.record(district).real(name));
}

// A district's effect at its present level.
double effect_of(const char* district, const char* name) { return district_effect(district, name, district_level(district)); }


// Resources of the body below, while she is in orbit.
List groups_below() {
    int64_t here = GalaxyLogic::current_index(), body = VessaOrbit::body_in(here);
    return body < 0 ? List() : ColonyLogic::body_groups(SystemGen::body({here, body}).text("id"));
}

// What the first colony takes, where she is.
Record first_landing() {
    if (!ColonyLogic::colonies().empty()) return {};
    const int64_t here = GalaxyLogic::current_index();
    return CaptureLogic::capture_cost(CaptureLogic::is_hostile({here, VessaOrbit::body_in(here)}));
}

// Nothing else brings metal or plasma before it, and who has spent them must be able to land all the same, also when deck and
// ships use more energy than there is.
double saved_for_landing(const Text& id, double price, double minutes) {
    const double eaten = id == "energy" ? std::max(-EnergyLogic::balance_per_min(), 0.0) * minutes : 0;
    return Sim::get_resource(id) < price + eaten ? price * std::min(minutes / LANDING_MINUTES, 1.0) + eaten : 0;
}

void add_module(Stats& sum, const Module& module, int64_t level, const List& below) {
    const double mult = effect_mult(level);
    ++sum.count;
    sum.energy_use += module.energy_use * use_mult(level);
    sum.storage += module.storage_levels.at(level - 1).real(module.storage * mult);
    sum.add(module.gains, mult);
    for (const Module::Scoop& scoop : module.scoops)
        if (below.has(scoop.group)) sum.yield.add(scoop.resource, scoop.amount * mult);
}

double star_energy() {
    const VessaFleetLogic::Vessa main = VessaFleetLogic::main();
    const int64_t home = main.home();
    return home < 0 ? 0 : main.star_bonus(home, "energy");
}

void add_districts(Stats& sum) {
    sum.pop_cap *= 1 + effect_of("habitat", "pop");
    sum.life_cap *= 1 + effect_of("biosphere", "life");
    sum.defense *= 1 + effect_of("defense", "defense");
    sum.build_speed += effect_of("industry", "deck_build");

    Record& yield = sum.yield;
    if (yield.has("energy")) yield.set("energy", yield.real("energy") * ((1 + effect_of("power", "energy")) * (1 + star_energy())));
    if (yield.has("biomodule")) yield.set("biomodule", yield.real("biomodule") * biomodule_mult());
    if (sum.science > 0) yield.set("science", sum.science * science_mult());
}

void raise_district(const Orders::Done& done) {
    Record order = done.order, levels = districts();
    Text district = order.text("district");
    if (levels.has(district)) levels.set(district, std::min(order.whole("level", 1), MAX_DISTRICT));
    Sim::log_event("log.district_done", {{"district", district}, {"district_tr", "district." + district}});
    Sim::state_changed("ship");
}

const Orders crews({KIND}, "", raise_district);

// One more colonist a minute for each of these levels.
double growth_at(int64_t level) {
    int64_t reached = 0;
    const List steps = district_cfg("habitat").list("growth_levels");
    for (const Value& step : steps.missing() ? DISTRICTS.record("habitat").list("growth_levels") : steps) reached += level >= step.whole();
    return double(reached);
}

bool controls(int64_t system) { return VessaFleetLogic::main_controls(system); }

int64_t district_max() { return std::min(level_def(vessa_level()).district_max, MAX_DISTRICT); }

}


int64_t district_level(const Text& id) { return districts().whole(id); }

// Every Vessa has engines: only what they are raised by counts.
double district_effect(const char* district, const char* name, int64_t level) {
    if (Text(name) == "growth") return growth_at(level);
    return setting(district, name) * double(std::max<int64_t>(level - (Text(district) == "drive"), 0));
}

Record district_cost(int64_t target, const Text& id) {
    double growth = 1;
    for (int64_t level = 1; level < target; ++level) growth *= setting("cost", "growth");
    Record price{{"metal", setting("cost", "metal") * growth}, {"energy", setting("cost", "energy") * growth}};
    Text step = std::to_string(target);
    for (auto [resource, amount] : district_cfg("cost").record("extra").record(step)) price.set(resource, amount);
    Record xenon = district_cfg(id).record("xenon");
    if (xenon.has(step)) price.set("xenon", xenon.get(step));
    return price;
}

double district_seconds(int64_t target) {
    return Clock::tier_duration(target) * PowerLogic::mult(PowerLogic::Build) * FleetLogic::speed_factor(KIND);
}

Text check_district(const Text& id) {
    if (!Sim::started()) return "no_game";
    if (!districts().has(id)) return "unknown";
    int64_t next = district_level(id) + 1;
    if (next > MAX_DISTRICT) return "max";
    if (next > district_max()) return "vessa_level";
    if (!Sim::district_task(id).empty()) return "busy";
    return Sim::can_afford(district_cost(next, id)) ? "" : "resources";
}

Clock::Task upgrade_district(const Text& id) {
    if (!check_district(id).empty()) return {};

    int64_t next = district_level(id) + 1;
    if (!Sim::spend(district_cost(next, id))) return {};
    Clock::Task task = crews.begin({KIND, district_seconds(next), {{"district", id}, {"level", next}}, "ship"});
    Sim::state_changed("ship");
    return task;
}


static Stats count_up() {
    Stats sum;
    if (deck().empty()) return sum;

    const List below = groups_below();
    for (const Built& module : modules_on_deck()) add_module(sum, module_def(module.module), module.level, below);
    sum.expedition_targets = std::floor(sum.expedition_targets + SLACK);
    sum.build_slots = std::floor(sum.build_slots + SLACK);
    add_districts(sum);
    return sum;
}

const Stats& total() {
    static Economy::OncePerTick<Stats> known;
    return known.get(count_up);
}

Stats stats() {
    Stats sum = total();
    sum.yield = sum.yield.shallow_copy();
    for (double* amount : {&sum.pop_cap, &sum.life_cap, &sum.defense, &sum.hangar, &sum.storage}) *amount = nearest(*amount);
    const double eff = EnergyLogic::eff();
    for (auto [resource, amount] : sum.yield)
        if (resource != "energy") sum.yield.set(resource, amount.real() * eff);
    return sum;
}

EnergyLogic::Figures energy_provider() { return {total().yield.real("energy"), total().energy_use}; }

void register_providers() { EnergyLogic::register_provider("vessa", energy_provider); }

int64_t advance() {
    Record own = deck();
    if (own.empty()) return 0;

    int64_t minutes = settle(own, "last_tick_at", Clock::base_seconds());
    if (minutes == 0) return 0;
    for (auto [resource, amount] : stats().yield)
        if (resource != "energy") Sim::add_resource(resource, amount.real() * double(minutes), true);
    for (auto [id, price] : first_landing()) Sim::add_resource(id, saved_for_landing(id, price.real(), double(minutes)));
    return minutes;
}

double landing_savings(const Text& resource, double need) {
    const double price = first_landing().real(resource);
    return price > 0 && need <= price ? saved_for_landing(resource, price, 1) : 0;
}


double fleet_cp_bonus() {
    if (!Sim::started()) return 0;

    int64_t sisters = 0;
    for (const VessaFleetLogic::Vessa& vessa : VessaFleetLogic::vessas())
        sisters += !vessa.main && vessa.state != VessaFleetLogic::State::Building;
    return nearest(total().hangar) + effect_of("command", "cp") + catalogue()().real("cp_per_other_vessa", 10) * double(sisters);
}

double research_time_mult() {
    const double cut = total().research_cut + effect_of("digital", "research_time") - VessaFleetLogic::global_bonus("research_time");
    return 1 - clamp(cut, 0.0, catalogue()().real("research_cut_max", 0.3));
}

double travel_plasma_mult() { return clamp(1 - effect_of("drive", "plasma") - total().travel_plasma_cut, 0.4, 1.0); }

double science_mult() { return 1 + effect_of("science", "science") + VessaFleetLogic::global_bonus("science"); }

double capture_time_mult() { return clamp(1 - total().capture_cut, 0.3, 1.0); }

double colony_build_mult(int64_t system) {
    return controls(system) ? clamp(1 - effect_of("industry", "colony_build") - total().colony_build, 0.5, 1.0) : 1;
}

int64_t pop_growth_bonus(int64_t system) { return controls(system) ? to_whole(effect_of("habitat", "growth")) : 0; }

double defense_mult(int64_t system) { return controls(system) ? 1 + effect_of("defense", "defense") : 1; }

double biomodule_mult() { return 1 + effect_of("biosphere", "biomodule"); }

int64_t expedition_targets_bonus() { return to_whole(total().expedition_targets); }

double repair_mult() { return 1 + total().repair_mult; }

double storage_protect() { return total().storage_protect; }

double ship_build_mult() { return clamp(1 - total().ship_build, 0.5, 1.0); }

}
