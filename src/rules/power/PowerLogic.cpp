#include "rules/power/PowerLogic.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/moons/MoonLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <vector>

namespace PowerLogic {

const List DOCTRINES = List::of("economy", "balanced", "military");
const Record SWITCH_COST = {{"energy", 300}};

const List RANKS = List::of(Record{{"id", "drifter"}, {"from", 0}}, Record{{"id", "settler"}, {"from", 150}},
                            Record{{"id", "pioneer"}, {"from", 400}}, Record{{"id", "colonist"}, {"from", 900}},
                            Record{{"id", "governor"}, {"from", 1800}}, Record{{"id", "magnate"}, {"from", 3500}},
                            Record{{"id", "regent"}, {"from", 6500}}, Record{{"id", "archon"}, {"from", 12000}},
                            Record{{"id", "sovereign"}, {"from", 22000}}, Record{{"id", "ascendant"}, {"from", 40000}});

namespace {

constexpr const char* BALANCED = "balanced";
constexpr double COOLDOWN = 6 * 3600;

// "build" multiplies times, the others amounts.
const Record MULTS = {{"economy", Record{{"yield", 1.25}, {"build", 0.9}, {"defense", 0.75}, {"attack", 0.75}}},
                      {"military", Record{{"yield", 0.85}, {"build", 1.0}, {"defense", 1.2}, {"attack", 1.25}}}};

// What one unit of strength is worth.
constexpr double RESEARCH = 100, BIOCODE = 80, CONTROL = 50, YIELD = 10, STOCK = 0.01, DEFENSE = 2;

struct Factors {
    List all;

    void add(const char* kind, const Text& id, double value) {
        if (value > 0) all.append(Record{{"kind", kind}, {"id", id}, {"value", value}});
    }
};

double positive(const Record& amounts, Key except = "") {
    double sum = 0;
    for (auto [id, amount] : amounts)
        if (id != except.view()) sum += std::max(amount.real(), 0.0);
    return sum;
}

void add_tech(Factors& factors) {
    for (Text direction : Sim::DIRECTIONS)
        factors.add("tech", "research_" + direction, RESEARCH * double(Sim::research_level(direction)));
    factors.add("tech", "biocode", BIOCODE * double(BiocodeLogic::level()));

    int64_t levels = 0;
    for (Record vessa : VessaFleetLogic::vessas()) levels += vessa.whole("level", 1) - 1;
    factors.add("tech", "control", CONTROL * double(levels));
}

void add_economy(Factors& factors, const List& colonies, const Record& deck) {
    double made = 0, moons = 0, on_deck = 0;
    for (Record colony : colonies)
        made += positive(colony.record("yield"), "science") + positive(colony.record("mat_yield"));
    for (auto [id, amount] : deck.record("yield"))
        if (id != "science") on_deck += amount.real();
    for (auto [key, moon] : MoonLogic::section()) moons += MoonLogic::total_per_min(key);

    factors.add("economy", "colonies", YIELD * made);
    factors.add("economy", "vessa_deck", YIELD * on_deck);
    factors.add("economy", "moon_terminals", YIELD * moons);
    factors.add("economy", "stock", STOCK * positive(Sim::state().record("resources")));
}

void add_military(Factors& factors, const List& colonies, const Record& deck) {
    double in_battle = (FleetLogic::attack_space() + FleetLogic::attack_siege()) / 2, on_planets = 0;
    for (Record colony : colonies) on_planets += colony.real("defense");

    factors.add("military", "fleet", std::max(FleetLogic::power() * mult("attack"), in_battle));
    factors.add("military", "fleet_defense", FleetLogic::defense());
    factors.add("military", "colony_defense", DEFENSE * on_planets);
    factors.add("military", "vessa_defense", DEFENSE * deck.real("defense") * mult("defense"));
}

double sum_of(const List& factors, Key kind) {
    double sum = 0;
    for (Record factor : factors)
        if (kind.view().empty() || factor.text("kind") == kind.view()) sum += factor.real("value");
    return sum;
}

double value_or_total(double value) { return value < 0 ? total() : value; }

double from(int64_t rank) { return RANKS.at(rank).record().real("from"); }

}


Record section() {
    Record state = Sim::state();
    if (state.empty()) return {};

    if (state.record("power").missing()) state.set("power", Record{{"doctrine", BALANCED}, {"changed_at", -1.0}});
    Record section = state.record("power");
    if (!DOCTRINES.has(section.text("doctrine"))) section.set("doctrine", BALANCED);
    return section;
}

Text doctrine() { return section().text("doctrine", BALANCED); }

double mult(Key what) { return mult_of(doctrine(), what); }

double mult_of(const Text& doctrine, Key what) { return MULTS.record(doctrine).real(what, 1); }

double cooldown_left() {
    double changed = section().real("changed_at", -1);
    return changed < 0 ? 0 : std::max(changed + COOLDOWN - Clock::base_seconds(), 0.0);
}

Text check_doctrine(const Text& id) {
    if (!Sim::started()) return "no_game";
    if (!DOCTRINES.has(id)) return "unknown";
    if (id == doctrine()) return "same";
    if (cooldown_left() > 0) return "cooldown";
    return Sim::can_afford(SWITCH_COST) ? "" : "resources";
}

bool set_doctrine(const Text& id) {
    if (!check_doctrine(id).empty()) return false;

    ColonyLogic::advance_all();   // the time before was worked under the old doctrine
    if (!Sim::spend(SWITCH_COST)) return false;

    section().set("doctrine", id);
    section().set("changed_at", Clock::base_seconds());
    Sim::log_event("log.power_doctrine_" + id);
    Sim::state_changed("power");
    return true;
}


List factors() {
    Factors factors;
    if (!Sim::started()) return factors.all;

    List colonies = ColonyLogic::all_stats();
    Record deck = VessaLogic::stats();
    add_tech(factors);
    add_economy(factors, colonies, deck);
    add_military(factors, colonies, deck);
    return factors.all;
}

double tech() { return sum_of(factors(), "tech"); }

double economy() { return sum_of(factors(), "economy"); }

double military() { return sum_of(factors(), "military"); }

double total() { return sum_of(factors(), ""); }

List top_factors(int64_t n) {
    std::vector<Record> sorted;
    for (Record factor : factors()) sorted.push_back(factor);
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const Record& a, const Record& b) { return a.real("value") > b.real("value"); });

    List top;
    for (const Record& factor : sorted)
        if (int64_t(top.size()) < n) top.append(factor);
    return top;
}


int64_t rank_index(double value) {
    value = value_or_total(value);
    int64_t rank = 0;
    while (rank + 1 < int64_t(RANKS.size()) && value >= from(rank + 1)) ++rank;
    return rank;
}

Text rank_id(double value) { return RANKS.at(rank_index(value)).record().text("id"); }

double rank_progress(double value) {
    value = value_or_total(value);
    int64_t rank = rank_index(value);
    if (rank + 1 >= int64_t(RANKS.size())) return 1;
    return clamp((value - from(rank)) / (from(rank + 1) - from(rank)), 0.0, 1.0);
}

Record scores() {
    List all = factors();
    double sum = sum_of(all, "");
    return {{"tech", nearest_whole(sum_of(all, "tech"))},
            {"economy", nearest_whole(sum_of(all, "economy"))},
            {"military", nearest_whole(sum_of(all, "military"))},
            {"total", nearest_whole(sum)},
            {"rank", rank_id(sum)},
            {"rank_index", rank_index(sum)},
            {"doctrine", doctrine()}};
}

}
