// What relations bring, minute by minute, and the uprisings of those who were annexed.
#include "rules/natives/NativesEntries.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"
#include "base/text.h"
#include "rules/galaxy/SystemGen.h"

#include <algorithm>

namespace NativesLogic {

int64_t uprising_override = -1;

namespace {

Record uprising() { return policy_def(Policy::Annexation).uprising(); }

double per_minute(const PolicyRule& rule, const char* what, double strength) {
    return rule.real(fmt("%s_per_min_base", what)) + rule.real(fmt("%s_per_min_per_strength", what)) * strength;
}

void receive(const Record& income, double minutes) {
    for (auto [resource, amount] : income) {
        double change = amount.real() * minutes;
        Sim::add_resource(resource, std::max(change, -Sim::get_resource(resource)));
    }
}


void rise_up(Place world, Record entry, double at) {
    entry.set("uprising_until", at + uprising().real("duration_seconds", 7200));
    entry.add("uprisings", 1);
    double lost = Sim::get_resource("metal") * uprising().real("metal_loss", 0.1);
    if (lost > 0) Sim::add_resource("metal", -lost);
    Sim::log_event("log.natives_uprising", {{"name", SystemGen::body(world).text("name")}, {"n", nearest_whole(lost)}});
}

bool uprising_roll(Place at, int64_t number) {
    if (ShopLogic::shield_active() || !has_living_civ(at)) return false;   // a comet may have made another world of theirs
    if (uprising_override >= 0) return uprising_override == 1;
    Random rng(fmt("natives:uprising:%d:%s:%d", Sim::seed(), at.key(), number));
    return rng.chance(uprising_chance(at));
}

// One roll for each period that has passed; a body that is up already cannot rise again.
void roll_uprisings(Place world, Record entry) {
    double period = policy_def(Policy::Annexation).uprising_period();
    double last = entry.real("uprising_check_at", Clock::base_seconds());
    int64_t periods = settle(entry, "uprising_check_at", Clock::base_seconds(), period, uprising().whole("max_periods", 28));
    if (periods == 0) return;

    for (int64_t i = 1; i <= periods; ++i) {
        double at = last + double(i) * period;
        int64_t number = entry.whole("uprising_rolls");
        entry.set("uprising_rolls", number + 1);
        if (at >= entry.real("uprising_until") && uprising_roll(world, number)) rise_up(world, entry, at);
    }
    Sim::state_changed("natives");
}

// Who shares with the player, or pays.
bool is_partner(Relation now) { return now >= Relation::Collaboration && now <= Relation::Alliance; }

}


int64_t advance() {
    int64_t paid = 0;
    for (auto [key, value] : section()) {
        const Record entry = value;
        const Relation now = relation_of(entry);
        if (now == Relation::Annexed) roll_uprisings(Place::of(key), entry);
        if (!is_partner(now)) continue;

        int64_t minutes = settle(entry, "last_tick_at", Clock::base_seconds());
        if (minutes > 0) receive(policy_income(Place::of(key), policy_behind(now)), double(minutes));
        paid += minutes;
    }
    return paid;
}

Record income_per_min() {
    Record sum;
    for (auto [key, entry] : section())
        if (const Relation now = relation_of(entry); is_partner(now))
            for (auto [id, rate] : policy_income(Place::of(key), policy_behind(now))) sum.add(id, rate.real());
    return sum;
}

EnergyLogic::Figures energy_provider() {
    const double energy = income_per_min().real("energy");
    return {std::max(energy, 0.0), std::max(-energy, 0.0), false};
}

Record policy_income(Place at, Policy policy) {
    if (!has_living_civ(at)) return {};
    const PolicyRule def = policy_def(policy);
    const double power = double(archetype(at).strength);
    if (policy == Policy::Collaboration) return {{income_resource(at), per_minute(def, "income", power)}};
    if (policy != Policy::Protectorate && policy != Policy::Alliance) return {};

    Record income{{"science", per_minute(def, "science", power) * special_of(at).real("science_mult", 1)}};
    if (policy == Policy::Protectorate) income.set("energy", -per_minute(def, "upkeep_energy", power));
    return income;
}

Text income_resource(Place at) { return policy_def(Policy::Collaboration).record("focus_resource").text(archetype(at).focus, "metal"); }


double yield_factor(Place at) {
    const Relation now = status(at);
    const double full = now >= Relation::Collaboration ? policy_def(policy_behind(now)).yield() : 1;
    return uprising_active(at) ? (1 + full) / 2 : full;
}

int64_t pop_cap_bonus(Place at) {
    return status(at) == Relation::Assimilated ? policy_def(Policy::Assimilation).pop_cap_bonus() : 0;
}

double defense_bonus(Place at) {
    return status(at) == Relation::Protectorate ? policy_def(Policy::Protectorate).real("defense_bonus") : 0;
}

double ally_power() {
    double power = 0;
    for (auto [key, entry] : section())
        if (relation_of(entry) == Relation::Alliance)
            power += policy_def(Policy::Alliance).ally_power() * double(archetype(Place::of(key)).strength);
    return power;
}

double research_discount() {
    const std::vector<Relation> all = relations();
    const double studied = double(std::count(all.begin(), all.end(), Relation::Studied));
    return std::min(studied * discount_by_ruin(), data().record("ruins").real("discount_cap", 0.3));
}


double uprising_chance(Place at) {
    const double defense = ColonyLogic::stats(at).defense;
    const double chance = uprising().real("chance", 0.3) - defense * uprising().real("defense_factor", 0.01);
    return std::max(chance, uprising().real("chance_min", 0.05));
}

bool uprising_active(Place at) { return uprising_remaining(at) > 0; }

double uprising_remaining(Place at) {
    if (status(at) != Relation::Annexed) return 0;
    return std::max(get_entry(at).real("uprising_until") - Clock::base_seconds(), 0.0);
}

Record suppress_cost() {
    return uprising().has("suppress_cost") ? uprising().record("suppress_cost") : Record{{"energy", 150}};
}

Text check_suppress(Place at) {
    if (!uprising_active(at)) return "not_active";
    return Sim::can_afford(suppress_cost()) ? "" : "resources";
}

bool suppress(Place at) {
    if (!check_suppress(at).empty() || !Sim::spend(suppress_cost())) return false;
    make_entry(at).set("uprising_until", Clock::base_seconds());
    Sim::state_changed("natives");
    return true;
}

}
