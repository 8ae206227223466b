// Assaults on megastructures, and the rivals who claim them or take them back.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/mega/Holdings.h"
#include "rules/mega/MegaLogic.h"
#include "rules/mega/NexusLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/AncientLogic.h"

#include <algorithm>

namespace MegaLogic {

namespace {

constexpr double COUNTER_PER_HOUR = 0.012;

double roll(const Text& salt) { return Random(fmt("%d|%s", Sim::seed(), salt)).real(); }


void resolve(const Orders::Done& done) {
    const Text id = done.at[0];
    section().record("assaults").erase(id);
    const Structure& object = get_object(id);
    if (object.empty()) return;

    const Holdings::Outcome outcome = Holdings::fight(section(), done.order.record().record("payload"), owner(id));
    if (outcome.won) {
        Holdings::hand_over(holder(id), PLAYER, object.strength * 0.5, Clock::base_seconds());
        if (!object.claim_reward.empty()) AncientLogic::claim_mega(id, object.claim_reward);
    }
    Sim::log_event(outcome.won ? "log.mega_won" : "log.mega_failed", {{"id", id}, {"name_tr", name_key(id)}, {"losses", outcome.losses}});
    Sim::state_changed("mega");
}

const Orders assaults({ASSAULT_KIND}, "mega.assaults.*.task", resolve);


void tell_of_rival(const Text& id, const Text& kind, const Text& rival, double t) {
    Holdings::note(section(), {{"t", t}, {"id", id}, {"kind", kind}, {"rival", rival}});
    Sim::log_event("log.mega_" + kind, {{"id", id}, {"name_tr", name_key(id)}, {"rival_tr", owner_label_key(rival)}});
}


// A claim is used up when its hour comes, whoever holds the structure by then.
struct Claim { double at; Text id, rival; };

void apply_claims(const std::vector<Claim>& schedule, double t) {
    List applied = section().list("applied");
    for (const auto& [at, id, rival] : schedule) {
        if (at > t) return;
        if (applied.has(id)) continue;

        applied.append(id);
        if (owner(id) != DORMANT) continue;
        Holdings::hand_over(holder(id), rival, get_object(id).strength * 1.2, t);
        tell_of_rival(id, "claimed", rival, t);
    }
}


double defense_of(const Text& id) {
    const int64_t system = get_object(id).system;
    return system < 0 ? 0 : Holdings::defense_in(system);
}

void counter_attacks(double t, int64_t hour) {
    for (const Structure& object : objects()) {
        const Text& id = object.id;
        const Text rival = is_player(id) ? Holdings::attacker_of(roll, id, hour, COUNTER_PER_HOUR) : Text();
        if (rival.empty()) continue;

        const double strength = counter_strength(id, hour);
        const bool lost = !shielded(id) && strength > defense_of(id) + holder_strength(id);
        if (lost) Holdings::hand_over(holder(id), rival, strength, t);
        tell_of_rival(id, lost ? "lost" : "repelled", rival, t);
    }
}

// Earliest first.
std::vector<Claim> rival_schedule() {
    std::vector<Claim> claims;
    if (rivals().empty()) return {};
    for (const Structure& object : objects()) {
        if (object.core) continue;
        const double t = object.claim_hours * (0.8 + 0.4 * roll("claim_t:" + object.id)) * HOUR;
        claims.push_back({t, object.id, Holdings::rival_of(roll("claim_r:" + object.id))});
    }
    std::stable_sort(claims.begin(), claims.end(), [](const Claim& a, const Claim& b) { return a.at < b.at; });
    return claims;
}

}


double attack_power() {
    const double siege = FleetLogic::attack_siege();
    return (siege > 0 ? siege : FleetLogic::power() * PowerLogic::mult(PowerLogic::Attack)) + NativesLogic::ally_power();
}


double fleet_defense() {
    const double defense = FleetLogic::defense();
    return (defense > 0 ? defense : FleetLogic::power() * 0.5 * PowerLogic::mult(PowerLogic::Defense)) +
           NativesLogic::ally_power();
}


double citadel_bonus() { return FleetLogic::can_hold_mega() ? 0.5 : 0; }


Text check_assault(const Text& id) {
    const Structure& object = get_object(id);
    if (!is_known(id)) return "unknown";
    if (is_player(id)) return "owned";
    if (object.core && !core_unlocked()) return "core_locked";
    if (Holdings::any_assault()) return "busy";
    return Holdings::check_way_to(object.system);
}


double win_chance(const Text& id) { return Holdings::chance_against(holder_strength(id)); }


double assault_seconds(const Text& id) { return Holdings::seconds_of(get_object(id).assault_hours); }


Clock::Task active_assault() { return Clock::tasks_of_kind(ASSAULT_KIND).at(0); }


Clock::Task assault_task_of(const Text& id) { return Holdings::assault_on(ASSAULT_KIND, id); }


Clock::Task start_assault(const Text& id, double roll_override) {
    if (!check_assault(id).empty()) return {};

    Record payload{{"id", id}, {"target", holder_strength(id)}, {"from", owner(id)}};
    return Holdings::launch(assaults, {ASSAULT_KIND, assault_seconds(id), payload}, section(), roll, roll_override);
}


double losses_fraction(bool won, double chance) {
    return won ? clamp(0.3 * (1 - chance), 0.02, 0.25) : clamp(0.2 + 0.25 * (1 - chance), 0.2, 0.45);
}


std::vector<Event> log_of(const Text& id, size_t limit) { return Holdings::log_of(section(), id, limit); }


int64_t advance() {
    if (!Sim::started()) return 0;
    NexusLogic::advance();

    std::vector<Claim> schedule;
    const int64_t hours = Holdings::catch_up(section(), Clock::base_seconds(), [&](double t, int64_t hour) {
        if (schedule.empty()) schedule = rival_schedule();
        apply_claims(schedule, t);
        counter_attacks(t, hour);
    });
    if (hours > 0) Sim::state_changed("mega");
    return hours;
}


double counter_strength(const Text& id, int64_t hour_index) {
    return Holdings::counter_strength(roll, id, hour_index, get_object(id).strength);
}


bool shielded(const Text& id) {
    const int64_t system = get_object(id).system;
    return system >= 0 && Holdings::under_shield(system);
}

}
