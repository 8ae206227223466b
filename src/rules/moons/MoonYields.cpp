// What moons yield, use, store and lend.
#include "base/numbers.h"
#include "base/steady.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/moons/MoonLogic.h"
#include "rules/space/StationLogic.h"

#include <algorithm>
#include <map>

namespace MoonLogic {

namespace {

constexpr double BASE_RATE = 3;      // of a first terminal, by the minute
constexpr double DOME_STEP = 0.05;   // more for each further level of a dome
constexpr const char *DEPOT = "moon_depot", *DOME = "moon_cyborg_dome", *DRIVER = "moon_mass_driver";
constexpr std::array FIRST_RESOURCES = {"metal", "water", "energy", "volatiles"};

// What a moon's dome and driver add to the colony below.
Help help_of(const Moon& moon) { return {effect(DOME, moon.b_level(DOME)).all, effect(DRIVER, moon.b_level(DRIVER)).first}; }


// Everything that the moons have brought since the last settlement. The wallet is asked once for each resource, and
// each colony once for its yields, however many moons there are.
struct Harvest {
    Record amounts;
    std::map<Text, Help> help;   // by colony: shares times minutes

    void add(const Text& id, double amount) {
        if (Sim::is_resource(id)) amounts.add(id, amount);
    }
};


void mine(Place at, Harvest& harvest, double worked) {
    for (auto [id, amount] : yield_per_min(at)) harvest.add(id, amount.real() * worked);

    const Help help = help_of(get_entry(at));
    const Place colony = help.all > 0 || help.first > 0 ? parent_colony(at) : Place();
    if (colony.empty()) return;
    harvest.help[colony.key()].all += help.all * worked;
    harvest.help[colony.key()].first += help.first * worked;
}


int64_t gather(Place at, Harvest& harvest, double efficiency) {
    if (!in_use(at)) return 0;
    const int64_t minutes = settle(get_entry(at).terminal(), "last_tick_at", Clock::base_seconds());
    if (minutes > 0) mine(at, harvest, double(minutes) * efficiency);
    return minutes;
}


void add_help(Harvest& harvest) {
    for (auto& [colony, help] : harvest.help)
        for (auto [id, base] : ColonyLogic::stats(Place::of(colony)).yield_base) {
            const double first = is_one_of(id, FIRST_RESOURCES) ? help.first : 0;
            harvest.add(id, base.real() * (help.all + first));
        }
}


void bring_in(Harvest& harvest) {
    add_help(harvest);
    for (auto [id, amount] : harvest.amounts) Sim::add_resource(id, amount.real(), true);
}

}


Effect effect(const Text& id, int64_t level) {
    if (level < 1) return {};

    const Record first = building(id).record("effect");
    const double further = double(level - 1), power = StationLogic::eff(level);
    auto usual = [&](Key name, const char* building, double amount) { return first.real(name, id == building ? amount : 0); };
    return {.storage = usual("storage", DEPOT, 400) * steady::pow(StationLogic::meta("cost_growth", 1.8), further),
            .cyborgs = usual("cyborgs", DOME, 30) * power,
            .all = usual("parent_extract", DOME, 0.05) * power,
            .first = usual("parent_t1", DRIVER, 0.1) * power,
            .terminal = id == DOME ? 1 + first.real("terminal_mult", 0.25) + DOME_STEP * further : 1,
            .energy_use = first.real("energy_use") * (1 + StationLogic::meta("use_step", 0.5) * further)};
}


// Of an entry that nobody has healed: this is asked many times a second.
double Moon::energy_use() const {
    if (b_level(TERMINAL) <= 0 && buildings().empty()) return 0;   // most moons that were surveyed

    double use = 0;
    for (Text id : building_ids()) use += effect(id, b_level(id)).energy_use;
    return use;
}


Record yield_per_min(Place at, int64_t asked) {
    const Moon entry = get_entry(at);
    const int64_t level = asked > 0 ? asked : entry.b_level(TERMINAL);
    if (level <= 0) return {};

    const double rate = BASE_RATE * StationLogic::eff(level) * effect(DOME, entry.b_level(DOME)).terminal * richness_mult(at) *
                        (1 + ControlLogic::planet_bonus(at, "terminals"));

    Record yield;
    for (auto [group, percent] : entry.record("composition")) yield.set(group, rate * percent.real() / 100);
    return yield;
}


Record income_per_min() {
    Harvest harvest;
    const double efficiency = section().empty() ? 1 : EnergyLogic::eff();
    for (auto [key, entry] : section())
        if (const Place at = Place::of(key); in_use(at)) mine(at, harvest, efficiency);
    add_help(harvest);
    return harvest.amounts;
}


double total_per_min(Place at, int64_t level) {
    double sum = 0;
    for (auto [id, amount] : yield_per_min(at, level)) sum += amount.real();
    return sum;
}


EnergyLogic::Figures energy_provider() {
    double use = 0;
    for (auto [key, moon] : section()) use += Moon(moon).energy_use();
    return {0, use};
}


double storage_total() {
    double sum = 0;
    for (auto [key, moon] : section()) sum += effect(DEPOT, Moon(moon).b_level(DEPOT)).storage;
    return sum;
}


int64_t cyborgs(Place planet) {
    const Record moons = section();
    double sum = 0;
    Place at = {planet.system, 0};
    for (Body body : SystemGen::ensure(planet.system).bodies()) {
        if (body.parent() == planet.body) sum += effect(DOME, Moon(moons.record(at.key())).b_level(DOME)).cyborgs;
        ++at.body;
    }
    return nearest_whole(sum);
}


int64_t advance(Place at) {
    Harvest harvest;
    const int64_t minutes = gather(at, harvest, EnergyLogic::eff());
    if (minutes == 0) return 0;
    bring_in(harvest);
    Sim::income_came("moons");
    return minutes;
}


void advance_all() {
    Harvest harvest;
    int64_t minutes = 0;
    const double efficiency = section().empty() ? 1 : EnergyLogic::eff();
    for (auto [key, entry] : section()) minutes += gather(Place::of(key), harvest, efficiency);
    if (minutes == 0) return;
    bring_in(harvest);
    Sim::income_came("moons");
}

}
