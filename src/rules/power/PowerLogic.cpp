#include "rules/power/PowerLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>

namespace PowerLogic {

const Record SWITCH_COST = {{"energy", 300}};

namespace {

constexpr double MULTS[][4] = {{1.25, 0.9, 0.75, 0.75}, {1, 1, 1, 1}, {0.85, 1.0, 1.2, 1.25}};         // by doctrine and gain

// What one unit of strength is worth.
constexpr double RESEARCH = 100, BIOCODE = 80, CONTROL = 50, YIELD = 10, STOCK = 0.01, DEFENSE = 2;

void add(Factors& factors, Side side, const Text& id, double value) {
    if (value > 0) factors.push_back({side, id, value});
}

void add_tech(Factors& factors) {
    for (Text direction : Sim::DIRECTIONS)
        add(factors, Side::Tech, "research_" + direction, RESEARCH * double(Sim::research_level(direction)));
    add(factors, Side::Tech, "biocode", BIOCODE * double(BiocodeLogic::level()));

    int64_t levels = 0;
    for (const VessaFleetLogic::Vessa& vessa : VessaFleetLogic::vessas()) levels += vessa.level - 1;
    add(factors, Side::Tech, "control", CONTROL * double(levels));
}

void add_economy(Factors& factors, const std::vector<ColonyLogic::Stats>& colonies, const VessaLogic::Stats& deck) {
    double made = 0, moons = 0, on_deck = 0;
    for (const ColonyLogic::Stats& colony : colonies) made += positive(colony.yield, "science") + positive(colony.mat_yield);
    for (auto [id, amount] : deck.yield)
        if (id != "science") on_deck += amount.real();
    for (auto [key, moon] : MoonLogic::section()) moons += MoonLogic::total_per_min(Place::of(key));

    add(factors, Side::Economy, "colonies", YIELD * made);
    add(factors, Side::Economy, "vessa_deck", YIELD * on_deck);
    add(factors, Side::Economy, "moon_terminals", YIELD * moons);
    add(factors, Side::Economy, "stock", STOCK * positive(Sim::state().record("resources")));
}

void add_military(Factors& factors, const std::vector<ColonyLogic::Stats>& colonies, const VessaLogic::Stats& deck) {
    double in_battle = (FleetLogic::attack_space() + FleetLogic::attack_siege()) / 2, on_planets = 0;
    for (const ColonyLogic::Stats& colony : colonies) on_planets += colony.defense;

    add(factors, Side::Military, "fleet", std::max(FleetLogic::power() * mult(Attack), in_battle));
    add(factors, Side::Military, "fleet_defense", FleetLogic::defense());
    add(factors, Side::Military, "colony_defense", DEFENSE * on_planets);
    add(factors, Side::Military, "vessa_defense", DEFENSE * deck.defense * mult(Defense));
}

double value_or_total(double value) { return value < 0 ? total() : value; }

double from(int64_t rank) { return RANKS[size_t(rank)].from; }

}


Record section() {
    Record state = Sim::state();
    if (state.empty()) return {};

    if (state.record("power").missing()) state.set("power", Record{{"doctrine", word_of(Doctrine::Balanced)}, {"changed_at", -1.0}});
    Record section = state.record("power");
    const Text known = word_of(named(section.text("doctrine"), Doctrine::Balanced));
    if (section.text("doctrine") != known) section.set("doctrine", known);
    return section;
}

Doctrine doctrine() { return named(section().text("doctrine"), Doctrine::Balanced); }

double mult(Gain gain) { return mult_of(doctrine(), gain); }

double mult_of(Doctrine doctrine, Gain gain) { return MULTS[size_t(doctrine)][gain]; }

double cooldown_left() {
    double changed = section().real("changed_at", -1);
    return changed < 0 ? 0 : std::max(changed + COOLDOWN - Clock::base_seconds(), 0.0);
}

Text check_doctrine(Doctrine wanted) {
    if (!Sim::started()) return "no_game";
    if (wanted == doctrine()) return "same";
    if (cooldown_left() > 0) return "cooldown";
    return Sim::can_afford(SWITCH_COST) ? "" : "resources";
}

bool set_doctrine(Doctrine wanted) {
    if (!check_doctrine(wanted).empty()) return false;

    ColonyLogic::advance_all();   // the time before was worked under the old doctrine
    if (!Sim::spend(SWITCH_COST)) return false;

    section().set("doctrine", word_of(wanted));
    section().set("changed_at", Clock::base_seconds());
    Sim::log_event("log.power_doctrine_" + word_of(wanted));
    Sim::state_changed("power");
    return true;
}


Factors factors() {
    Factors factors;
    if (!Sim::started()) return factors;

    const std::vector<ColonyLogic::Stats> colonies = ColonyLogic::all_stats();
    const VessaLogic::Stats deck = VessaLogic::stats();
    add_tech(factors);
    add_economy(factors, colonies, deck);
    add_military(factors, colonies, deck);
    return factors;
}

Factors top_factors(size_t n) {
    Factors top = factors();
    std::stable_sort(top.begin(), top.end(), [](const Factor& a, const Factor& b) { return a.value > b.value; });
    top.resize(std::min(top.size(), n));
    return top;
}

double sum_of(const Factors& factors) {
    double sum = 0;
    for (const Factor& factor : factors) sum += factor.value;
    return sum;
}

double sum_of(const Factors& factors, Side side) {
    double sum = 0;
    for (const Factor& factor : factors)
        if (factor.side == side) sum += factor.value;
    return sum;
}

double tech() { return sum_of(factors(), Side::Tech); }

double economy() { return sum_of(factors(), Side::Economy); }

double military() { return sum_of(factors(), Side::Military); }

double total() { return sum_of(factors()); }


int64_t rank_index(double value) {
    value = value_or_total(value);
    int64_t rank = 0;
    while (rank + 1 < int64_t(RANKS.size()) && value >= from(rank + 1)) ++rank;
    return rank;
}

Text rank_id(double value) { return RANKS[size_t(rank_index(value))].id; }

double rank_progress(double value) {
    value = value_or_total(value);
    int64_t rank = rank_index(value);
    if (rank + 1 >= int64_t(RANKS.size())) return 1;
    return clamp((value - from(rank)) / (from(rank + 1) - from(rank)), 0.0, 1.0);
}

}
