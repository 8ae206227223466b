// What the player does with natives: six policies, the end of an alliance, the study of ruins.
#include "base/short_texts.h"
#include "rules/natives/NativesEntries.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/events/WeeklyEvents.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/system/PlanetRenewLogic.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>

namespace NativesLogic {

int64_t destroy_override = -1;

namespace {

constexpr double LEAST_FACTOR = 0.2;                   // that a sister ship leaves of a duration
constexpr double FIRST_FRIENDS_GIFT = 10;              // biomodules
constexpr int64_t MOST_GIFT_LEVEL = 4;

Record ruins() { return data().record("ruins"); }

Relation status_of(Place at) { return status(at); }

double sister_factor(Place at, const char* bonus) {
    return std::max(1 + ControlLogic::planet_bonus(at, bonus), LEAST_FACTOR);
}

Record multiplied(const Record& amounts, double by) {
    Record all;
    for (auto [id, amount] : amounts) all.set(id, amount.real() * by);
    return all;
}


// What every action asks first.
Text check_place(Place at, Life wanted) {
    if (!Sim::started()) return "no_game";
    const Body body = SystemGen::body(at);
    if (body.empty()) return "no_body";
    if (!body.scanned()) return "not_scanned";
    if (kind(at) != wanted) return wanted == Life::People ? "no_civ" : "no_ruins";

    const Relation now = status_of(at);
    if (body.devoured() || body.flag("devouring") || now == Relation::Destroyed) return "destroyed";
    return now == Relation::Pending || now == Relation::Studying ? "busy" : "";
}

// Which relations exclude a policy.
Text check_relation(Place at, Policy policy) {
    const Relation now = status(at);
    if (now == result_of(policy) || now == Relation::Assimilated || now == Relation::Emptied) return "done";
    const bool betrays = is_violent(policy) || policy == Policy::Collaboration || policy == Policy::Protectorate;
    if (now == Relation::Alliance && betrays) return "allied";
    return !is_violent(policy) && (now == Relation::Annexed || get_entry(at).flag("violent_past")) ? "violent_past" : "";
}

Text check_alliance(Place at) {
    const PolicyRule def = policy_def(Policy::Alliance);
    const List before = def.list("requires");
    if (!before.empty() && !before.has(word_of(status(at)))) return "need_pact";
    for (auto [direction, level] : def.record("research"))
        if (Sim::research_level(direction) < level.whole()) return "need_research";
    return "";
}


void grant(const Record& gift) {
    for (auto [id, amount] : gift) {
        if (id == "bio_points") Sim::state().add("bio_points", amount.real());
        else Sim::add_resource(id, amount.real());
    }
}

void destroy_body(Place at) {
    const Bodies bodies = SystemGen::ensure(at.system).bodies();
    for (Place world = {at.system, 0}; world.body < int64_t(bodies.size()); ++world.body) {
        Body body = bodies.at(world.body);
        if (world != at && body.parent() != at.body) continue;
        if (ColonyLogic::colonies().has(world.key())) {
            PlanetRenewLogic::evacuate(world);
            Sim::log_event("log.renew.evacuated", {{"planet", body.name()}});
        }
        body.set("devoured", true);
        body.erase("devouring");
    }
    Sim::state_changed("systems");
}


void announce(const Text& log, Place at) {
    Sim::log_event(log, {{"name", SystemGen::body(at).text("name")}});
}

bool destroy_roll(Place at) {
    if (destroy_override >= 0) return destroy_override == 1;
    return Random(fmt("natives:destroy:%d:%s", Sim::seed(), at.key())).chance(destroy_chance());
}

// What ends a civilisation, or its freedom.
void conquer(Place at, Record entry, Policy policy, int64_t reputation) {
    add_marauder(reputation);
    if (policy == Policy::Xenocide && destroy_roll(at)) {
        set_status(entry, Relation::Destroyed);
        entry.set("result", Record{{"reputation", reputation}});
        announce("log.natives_destroyed", at);
        destroy_body(at);
        return;
    }

    Record loot = policy_gift(at, policy);
    grant(loot);
    entry.set("result", Record{{"loot", loot}, {"reputation", reputation}});
    set_status(entry, result_of(policy));
    if (policy == Policy::Annexation) {
        entry.set("uprising_check_at", Clock::base_seconds());
        entry.set("uprising_until", 0.0);
    }
    announce(policy == Policy::Xenocide ? "log.natives_emptied" : "log.natives_enslaved", at);
}

// A gift stops at its highest level. Whoever has gone further by himself keeps what he knows.
void raise_research(const Record& gift) {
    Record levels = ResearchLogic::data().record("levels");
    for (Text direction : Sim::DIRECTIONS) {
        int64_t level = Sim::research_level(direction), given = std::min(level + gift.whole(direction), MOST_GIFT_LEVEL);
        if (given > level) levels.set(direction, given);
    }
}

// Some who live in special places give more than friendship, once.
void unlock_special(Place at, Policy policy) {
    Record special = special_of(at);
    Text flag = special.text("unlock_flag");
    Record flags = Sim::state().ensure_record("flags");
    if (flag.empty() || !special.list("unlock_on").has(word_of(policy)) || flags.flag(flag)) return;

    flags.set(flag, true);
    raise_research(special.record("gift_research"));
    announce("log.natives_digital_mind", at);
    Sim::state_changed("research");
}

bool first_time(Record entry, const char* mark) {
    if (entry.flag(mark)) return false;
    entry.set(mark, true);
    return true;
}

// Two of the lines are older than the policies that they speak of.
Text log_of(Policy policy) {
    if (policy == Policy::Assimilation) return "log.natives_assimilated";
    return policy == Policy::Alliance ? "log.natives_contact" : "log.natives_" + word_of(policy);
}

void befriend(Place at, Record entry, Policy policy, int64_t reputation) {
    Record gift;
    bool pays = policy == Policy::Assimilation || (policy == Policy::Alliance && first_time(entry, "alliance_gift_done"));
    if (pays) gift = policy_gift(at, policy);
    if (policy == Policy::Protectorate && first_time(entry, "protect_rep_done")) add_marauder(reputation);

    grant(gift);
    set_status(entry, result_of(policy));
    entry.set("result", gift);
    announce(log_of(policy), at);
    unlock_special(at, policy);
}

// Whoever shared with the player before calls it treason.
int64_t reputation_after(Policy policy, Relation before) {
    const bool betrayal = is_violent(policy) && (before == Relation::Collaboration || before == Relation::Protectorate);
    return policy_def(policy).reputation() + (betrayal ? data().whole("betrayal_reputation", 1) : 0);
}

bool takes_freedom(Policy policy) { return policy == Policy::Annexation || policy == Policy::Xenocide; }

void finish_policy(Place at, Record entry) {
    const Policy policy = named(entry.text("pending"), Policy::Collaboration);
    if (word_of(policy) != entry.text("pending")) return set_status(entry, lasting_status(at));   // there is no such policy any more

    const int64_t reputation = reputation_after(policy, lasting_status(at));
    if (!is_violent(policy)) AncientLogic::bio_once("contact:" + at.key(), FIRST_FRIENDS_GIFT, "contact");
    entry.set("last_tick_at", Clock::base_seconds());
    (takes_freedom(policy) ? conquer : befriend)(at, entry, policy, reputation);
}

void finish_study(Place at, Record entry) {
    const auto [science, knowledge, discount] = finds(at);
    Sim::add_resource("science", science);
    AncientLogic::gain("ancient_knowledge", knowledge, "ruins");
    AncientLogic::ruin_done();
    set_status(entry, Relation::Studied);
    entry.set("result", Record{{"science", science}, {"ancient_knowledge", knowledge}});
    announce("log.natives_studied", at);
}

void finish(const Orders::Done& done) {
    Record entry = done.order;
    const Place at = Place::of(done.at[0]);
    const Relation now = status(at);
    if (now != Relation::Pending && now != Relation::Studying) return;

    (now == Relation::Studying ? finish_study : finish_policy)(at, entry);
    entry.erase("pending");
    Sim::state_changed("natives");
}

const Orders orders({POLICY_KIND, STUDY_KIND, "natives_contact", "natives_attack"}, "natives.*.task", finish);   // two of old games

// They are best at what the player knows least.
bool focus_matches(Place at) {
    const Text focus = archetype(at).focus;
    if (focus.empty()) return false;
    int64_t level = Sim::research_level(focus);
    return std::all_of(Sim::DIRECTIONS.begin(), Sim::DIRECTIONS.end(),
                       [&](const char* d) { return level <= Sim::research_level(d); });
}

}


std::vector<Policy> policies() {
    using enum Policy;
    const List order = data().list("policy_order");
    if (order.missing()) return {Collaboration, Protectorate, Alliance, Assimilation, Annexation, Xenocide};

    std::vector<Policy> all;
    for (Text id : order) all.push_back(named(id, Collaboration));
    return all;
}

PolicyRule policy_def(Policy policy) { return data().record("policies").record(word_of(policy)); }

bool is_violent(Policy policy) { return policy_def(policy).flag("violent"); }

Record policy_cost(Policy policy) {
    Record cost = policy_def(policy).record("cost"), scaled;
    double week = is_violent(policy) ? 1 : WeeklyEvents::mult("diplomacy_cost");
    if (week == 1) return cost;
    for (auto [resource, amount] : cost) scaled.set(resource, std::ceil(amount.real() * week));
    return scaled;
}

double policy_seconds(Place at, Policy policy) {
    const PolicyRule def = policy_def(policy);
    const Archetype who = archetype(at);
    double seconds = def.real("seconds_base", 1800) + def.real("seconds_per_strength") * double(who.strength);
    if (def.flag("temperament")) seconds *= data().record("temperaments").record(who.temperament).real("contact_factor", 1);
    if (!is_violent(policy)) seconds *= WeeklyEvents::mult("diplomacy_speed") * sister_factor(at, "contact_time");
    return seconds * ShopLogic::speed_factor(POLICY_KIND);
}

double power_needed(Place at, Policy policy) {
    if (!is_violent(policy)) return 0;
    return double(archetype(at).strength) * data().real("power_per_strength", 20) * policy_def(policy).real("power_mult", 1) *
           special_of(at).real("power_mult", 1);
}

Record policy_gift(Place at, Policy policy) {
    const PolicyRule def = policy_def(policy);
    double power = double(archetype(at).strength);
    if (takes_freedom(policy)) return multiplied(def.record("loot_per_strength"), power);
    if (policy == Policy::Assimilation)
        return {{"science", def.real("gift_science_per_strength", 80) * power}, {"bio_points", def.real("gift_bio_points", 15)}};
    if (policy != Policy::Alliance) return {};
    return {{"science", def.real("gift_per_strength", 120) * power * (focus_matches(at) ? def.real("gift_focus_mult", 2) : 1)}};
}

int64_t policy_reputation(Place at, Policy policy) { return reputation_after(policy, status_of(at)); }

double destroy_chance() { return policy_def(Policy::Xenocide).real("destroy_chance", data().real("destroy_chance", 0.15)); }

Text check_policy(Place at, Policy policy) {
    if (Text refusal = check_place(at, Life::People); !refusal.empty()) return refusal;
    if (policy_def(policy).empty()) return "unknown";
    if (special_of(at).list("immune").has(word_of(policy))) return "immune";

    if (Text refusal = check_relation(at, policy); !refusal.empty()) return refusal;
    if (Text refusal = policy == Policy::Alliance ? check_alliance(at) : ""; !refusal.empty()) return refusal;
    if (fleet_power() < power_needed(at, policy)) return "weak_fleet";
    return Sim::can_afford(policy_cost(policy)) ? "" : "resources";
}

Clock::Task start_policy(Place at, Policy policy) {
    if (!check_policy(at, policy).empty() || !Sim::spend(policy_cost(policy))) return {};

    const Text id = word_of(policy);
    Record entry = make_entry(at);
    const Clock::Task task = orders.begin({POLICY_KIND, policy_seconds(at, policy), {{"key", at.key()}, {"policy", id}}},
                               Record{{"prev", entry.text("status")}, {"status", word_of(Relation::Pending)}, {"pending", id}}, {at.key()});
    if (is_violent(policy)) entry.set("violent_past", true);
    Sim::state_changed("natives");
    return task;
}


int64_t break_reputation() { return data().whole("break_pact_reputation", 2); }

Text check_break(Place at) {
    if (Text refusal = check_place(at, Life::People); !refusal.empty()) return refusal;
    return status_of(at) == Relation::Alliance ? "" : "no_pact";
}

bool break_pact(Place at) {
    if (!check_break(at).empty()) return false;

    advance();   // the alliance is paid to its last minute
    Record entry = make_entry(at);
    set_status(entry, Relation::Untouched);
    entry.set("broken", true);
    add_marauder(break_reputation());
    announce("log.natives_pact_broken", at);
    Sim::state_changed("natives");
    return true;
}


Finds finds(Place at) {
    const double more = (1 + ResearchLogic::effect("ruin_ak")) * (1 + ControlLogic::planet_bonus(at, "ruins_knowledge"));
    return {ruins().real("science", 400) * WeeklyEvents::mult("ruins_science"),
            std::floor(ruins().real("ancient_knowledge", 15) * more), discount_by_ruin()};
}

double discount_by_ruin() { return ruins().real("discount_per", 0.05); }

Record study_cost() { return ruins().record("cost"); }

double study_seconds(Place at) {
    const double factor = (1 + ResearchLogic::effect("ruin_time")) * sister_factor(at, "ruin_study_time");
    return ruins().real("seconds", 7200) * ShopLogic::speed_factor(STUDY_KIND) * factor;
}

Text check_study(Place at) {
    if (Text refusal = check_place(at, Life::Ruins); !refusal.empty()) return refusal;
    if (status_of(at) == Relation::Studied) return "done";
    return Sim::can_afford(study_cost()) ? "" : "resources";
}

Clock::Task start_study(Place at) {
    if (!check_study(at).empty() || !Sim::spend(study_cost())) return {};

    make_entry(at);
    const Clock::Task task = orders.begin({STUDY_KIND, study_seconds(at), {{"key", at.key()}}},
                                         Record{{"status", word_of(Relation::Studying)}}, {at.key()});
    Sim::state_changed("natives");
    return task;
}


Clock::Task active_task(Place at) { return orders.running({at.key()}); }


Text amount_text(double amount) {
    bool whole = std::fabs(amount - nearest(amount)) < 0.05 || std::fabs(amount) >= 10;
    return whole ? text::number(nearest(amount)) : text::fixed(amount, 1);
}

}
