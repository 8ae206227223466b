// What relations bring, minute by minute, and the uprisings of those who were annexed.
#include "rules/natives/NativesEntries.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/shop/ShopLogic.h"

#include "base/text.h"
#include "rules/galaxy/SystemGen.h"

#include <algorithm>
#include <cmath>

namespace NativesLogic {

int64_t uprising_override = -1;

namespace {

constexpr double SHORTEST_PERIOD = 60;

Record uprising() { return policy_def("annexation").record("uprising"); }

double per_minute(const Record& def, const char* what, double strength) {
    return def.real(fmt("%s_per_min_base", what)) + def.real(fmt("%s_per_min_per_strength", what)) * strength;
}

void receive(const Record& income, double minutes) {
    for (auto [resource, amount] : income) {
        double change = amount.real() * minutes;
        Sim::add_resource(resource, std::max(change, -Sim::get_resource(resource)));
    }
}


void rise_up(const Text& key, Record entry, double at) {
    entry.set("uprising_until", at + uprising().real("duration_seconds", 7200));
    entry.add("uprisings", 1);
    double lost = Sim::get_resource("metal") * uprising().real("metal_loss", 0.1);
    if (lost > 0) Sim::add_resource("metal", -lost);
    Sim::log_event("log.natives_uprising", {{"name", SystemGen::body(Place::of(key)).text("name")}});
}

bool uprising_roll(const Text& key, int64_t number) {
    if (ShopLogic::shield_active()) return false;
    if (uprising_override >= 0) return uprising_override == 1;
    Random rng(fmt("natives:uprising:%d:%s:%d", Sim::seed(), key, number));
    return rng.chance(uprising_chance(key));
}

// One roll for each period that has passed; a body that is up already cannot rise again.
void roll_uprisings(const Text& key, Record entry) {
    double period = std::max(uprising().real("period_seconds", 21600), SHORTEST_PERIOD);
    double last = entry.real("uprising_check_at", Clock::base_seconds());
    int64_t periods = settle(entry, "uprising_check_at", Clock::base_seconds(), period, uprising().whole("max_periods", 28));
    if (periods == 0) return;

    for (int64_t i = 1; i <= periods; ++i) {
        double at = last + double(i) * period;
        int64_t number = entry.whole("uprising_rolls");
        entry.set("uprising_rolls", number + 1);
        if (at >= entry.real("uprising_until") && uprising_roll(key, number)) rise_up(key, entry, at);
    }
    Sim::state_changed("natives");
}

Record with_status(const char* status) {
    Record found;
    for (auto [key, entry] : section())
        if (entry.record().text("status") == status) found.set(key, entry);
    return found;
}

}


int64_t advance() {
    int64_t paid = 0;
    for (auto [key, value] : section()) {
        Record entry = value;
        Text now = entry.text("status");
        if (now == "annexed") roll_uprisings(key, entry);
        if (now != "collaboration" && now != "protectorate" && now != "alliance") continue;

        int64_t minutes = settle(entry, "last_tick_at", Clock::base_seconds());
        if (minutes > 0) receive(policy_income(Place::of(key), now), double(minutes));
        paid += minutes;
    }
    return paid;
}

Record income_per_min() {
    Record sum;
    for (auto [key, entry] : section())
        for (auto [id, rate] : policy_income(Place::of(key), entry.record().text("status"))) sum.add(id, rate.real());
    return sum;
}

Record policy_income(Place at, const Text& policy) {
    Record def = policy_def(policy);
    double power = double(strength(at));
    if (policy == "collaboration") return {{income_resource(at), per_minute(def, "income", power)}};
    if (policy != "protectorate" && policy != "alliance") return {};

    Record income{{"science", per_minute(def, "science", power) * special_of(at).real("science_mult", 1)}};
    if (policy == "protectorate") income.set("energy", -per_minute(def, "upkeep_energy", power));
    return income;
}

Text income_resource(Place at) {
    return policy_def("collaboration").record("focus_resource").text(archetype(at).text("focus"), "metal");
}


double yield_factor(const Text& key) {
    Text now = status(key);
    if (now == "annexed") {
        double full = policy_def("annexation").real("yield", 1.5);
        return uprising_active(key) ? 1 + (full - 1) / 2 : full;
    }
    if (now == "assimilated") return policy_def("assimilation").real("yield", 1.25);
    return is_peaceful_status(now) ? policy_def(now).real("yield", 1) : 1;
}

int64_t pop_cap_bonus(const Text& key) {
    return status(key) == "assimilated" ? policy_def("assimilation").whole("pop_cap_bonus") : 0;
}

double defense_bonus(const Text& key) {
    return status(key) == "protectorate" ? policy_def("protectorate").real("defense_bonus") : 0;
}

double ally_power() {
    double power = 0, each = policy_def("alliance").real("ally_power_per_strength", 10);
    for (auto [key, entry] : with_status("alliance")) power += each * double(strength(Place::of(key)));
    return power;
}

double research_discount() {
    Record ruins = data().record("ruins");
    double studied = double(with_status("studied").size());
    return std::min(studied * ruins.real("discount_per", 0.05), ruins.real("discount_cap", 0.3));
}


double uprising_chance(const Text& key) {
    double defense = ColonyLogic::stats(key).defense;
    double chance = uprising().real("chance", 0.3) - defense * uprising().real("defense_factor", 0.01);
    return std::max(chance, uprising().real("chance_min", 0.05));
}

bool uprising_active(const Text& key) { return uprising_remaining(key) > 0; }

double uprising_remaining(const Text& key) {
    if (status(key) != "annexed") return 0;
    return std::max(get_entry(key).real("uprising_until") - Clock::base_seconds(), 0.0);
}

Record suppress_cost() {
    if (!uprising().has("suppress_cost")) return {{"energy", 150}};
    Record cost = uprising().record("suppress_cost");
    return cost.missing() ? Record() : cost;
}

Text check_suppress(const Text& key) {
    if (!uprising_active(key)) return "not_active";
    return Sim::can_afford(suppress_cost()) ? "" : "resources";
}

bool suppress(const Text& key) {
    if (!check_suppress(key).empty() || !Sim::spend(suppress_cost())) return false;
    make_entry(key).set("uprising_until", Clock::base_seconds());
    Sim::state_changed("natives");
    return true;
}

}
