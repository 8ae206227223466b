// What moons yield, use, store and lend.
#include "base/numbers.h"
#include "base/steady.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/economy/EnergyLogic.h"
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

double effect(const Text& id, Key name, double otherwise) {
    return building(id).record("effect").real(name, otherwise);
}


// Without healing the entry: these are asked many times a second.
int64_t built(const Record& entry, Key id) { return entry.record("b").record(id).whole("level"); }


double use_in(const Record& entry) {
    const int64_t terminal = entry.record("terminal").whole("level");
    if (terminal <= 0 && entry.record("b").empty()) return 0;   // most moons that were surveyed

    double use = 0;
    const double step = StationLogic::meta("use_step", 0.5);
    for (Record building : buildings()) {
        const Text id = building.text("id");
        const int64_t level = id == TERMINAL ? terminal : built(entry, id);
        if (level > 0) use += building.record("effect").real("energy_use") * (1 + step * double(level - 1));
    }
    return use;
}


// What a moon's dome and driver add to the colony below, as shares of its base yields.
struct Help {
    double all = 0, first = 0;
};

Help help_of(const Record& entry) {
    Help help;
    if (const int64_t dome = built(entry, DOME); dome > 0) help.all = effect(DOME, "parent_extract", 0.05) * eff(dome);
    if (const int64_t driver = built(entry, DRIVER); driver > 0)
        help.first = effect(DRIVER, "parent_t1", 0.1) * eff(driver);
    return help;
}


double storage_in(const Record& entry) {
    const int64_t level = built(entry, DEPOT);
    if (level <= 0) return 0;
    return effect(DEPOT, "storage", 400) * steady::pow(StationLogic::meta("cost_growth", 1.8), double(level - 1));
}


// Everything that the moons have brought since the last settlement. The wallet is asked once for each resource, and
// each colony once for its yields, however many moons there are.
struct Harvest {
    Record amounts;
    std::map<Text, Help> help;   // by colony: shares times minutes

    void add(const Text& id, double amount) {
        if (Sim::is_resource(id)) amounts.add(id, amount);
    }
};


void mine(const Text& key, Harvest& harvest, double worked) {
    for (auto [id, amount] : yield_per_min(key)) harvest.add(id, amount.real() * worked);

    const Help help = help_of(get_entry(key));
    const Text colony = help.all > 0 || help.first > 0 ? parent_colony(Place::of(key)) : Text();
    if (colony.empty()) return;
    harvest.help[colony].all += help.all * worked;
    harvest.help[colony].first += help.first * worked;
}


int64_t gather(const Text& key, Harvest& harvest, double efficiency) {
    if (!in_use(key)) return 0;
    const int64_t minutes = settle(get_entry(key).record("terminal"), "last_tick_at", Clock::base_seconds());
    if (minutes > 0) mine(key, harvest, double(minutes) * efficiency);
    return minutes;
}


void add_help(Harvest& harvest) {
    for (auto& [colony, help] : harvest.help)
        for (auto [id, base] : ColonyLogic::stats(colony).yield_base) {
            const bool is_first = std::find(FIRST_RESOURCES.begin(), FIRST_RESOURCES.end(), id.view()) != FIRST_RESOURCES.end();
            harvest.add(id, base.real() * (help.all + (is_first ? help.first : 0)));
        }
}


void bring_in(Harvest& harvest) {
    add_help(harvest);
    for (auto [id, amount] : harvest.amounts) Sim::add_resource(id, amount.real(), true);
}


template <class Each>
void for_moons_of(Place planet, Each each) {
    for (auto [key, entry] : section()) {
        if (entry.record().record("b").empty()) continue;
        const Place at = Place::of(key);
        if (at.system == planet.system && parent_of(at) == planet.body) each(entry.record());
    }
}

double terminal_mult(const Text& key) {
    const int64_t dome = b_level(key, DOME);
    return dome > 0 ? 1 + effect(DOME, "terminal_mult", 0.25) + DOME_STEP * double(dome - 1) : 1;
}

}


double eff(int64_t level) { return StationLogic::eff(level); }


Record yield_per_min(const Text& key, int64_t asked) {
    Record entry = get_entry(key);
    const int64_t level = asked > 0 ? asked : entry.record("terminal").whole("level");
    if (level <= 0) return {};

    const Place at = Place::of(key);
    const double rate = BASE_RATE * eff(level) * terminal_mult(key) * richness_mult(at) *
                        (1 + ControlLogic::planet_bonus(at, "terminals"));

    Record yield;
    for (auto [group, percent] : entry.record("composition")) yield.set(group, rate * percent.real() / 100);
    return yield;
}


Record income_per_min() {
    Harvest harvest;
    const double efficiency = section().empty() ? 1 : EnergyLogic::eff();
    for (auto [key, entry] : section())
        if (in_use(key)) mine(key, harvest, efficiency);
    add_help(harvest);
    return harvest.amounts;
}


double total_per_min(const Text& key, int64_t level) {
    double sum = 0;
    for (auto [id, amount] : yield_per_min(key, level)) sum += amount.real();
    return sum;
}


double energy_use(const Text& key) { return use_in(section().record(key)); }


Record energy_provider() {
    double use = 0;
    for (auto [key, entry] : section()) use += use_in(entry);
    return {{"output", 0.0}, {"use", use}, {"charge", true}};
}


double storage_total() {
    double sum = 0;
    for (auto [key, entry] : section()) sum += storage_in(entry);
    return sum;
}


int64_t cyborgs(Place planet) {
    double sum = 0;
    for_moons_of(planet, [&](const Record& entry) {
        if (const int64_t dome = built(entry, DOME); dome > 0) sum += effect(DOME, "cyborgs", 30) * eff(dome);
    });
    return nearest_whole(sum);
}


Record parent_bonus(Place planet) {
    Help sum;
    for_moons_of(planet, [&](const Record& entry) {
        const Help help = help_of(entry);
        sum.all += help.all;
        sum.first += help.first;
    });
    return {{"all", sum.all}, {"t1", sum.first}};
}


int64_t advance(const Text& key) {
    Harvest harvest;
    const int64_t minutes = gather(key, harvest, EnergyLogic::eff());
    if (minutes == 0) return 0;
    bring_in(harvest);
    Sim::state_changed("moons");
    return minutes;
}


void advance_all() {
    Harvest harvest;
    int64_t minutes = 0;
    const double efficiency = section().empty() ? 1 : EnergyLogic::eff();
    for (auto [key, entry] : section()) minutes += gather(key, harvest, efficiency);
    if (minutes == 0) return;
    bring_in(harvest);
    Sim::state_changed("moons");
}


}
