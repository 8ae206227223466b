// What the player does with natives: six policies, the end of an alliance, the study of ruins.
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

const List& default_policies() {
    static const List ALL = List::of("collaboration", "protectorate", "alliance", "assimilation", "annexation", "xenocide");
    return ALL;
}

Record ruins() { return data().record("ruins"); }

Text status_of(Place at) { return status(at.key()); }

double sister_factor(Place at, const char* bonus) {
    return std::max(1 + ControlLogic::planet_bonus(at, bonus), LEAST_FACTOR);
}

Record multiplied(const Record& amounts, double by) {
    Record all;
    for (auto [id, amount] : amounts) all.set(id, amount.real() * by);
    return all;
}


// What every action asks first.
Text check_place(Place at, const Text& wanted) {
    if (!Sim::started()) return "no_game";
    Record body = SystemGen::body(at);
    if (body.empty()) return "no_body";
    if (!body.flag("scanned")) return "not_scanned";
    if (kind(at) != wanted) return wanted == "civ" ? "no_civ" : "no_ruins";

    Text now = status_of(at);
    if (body.flag("devoured") || body.flag("devouring") || now == "destroyed") return "destroyed";
    return now == "policy_pending" || now == "studying" ? "busy" : "";
}

// Which relations exclude a policy.
Text check_relation(const Text& key, const Text& policy) {
    Text now = status(key);
    if (now == policy || now == "assimilated" || now == "emptied" || (policy == "annexation" && now == "annexed"))
        return "done";
    if (now == "alliance" && (is_violent(policy) || policy == "collaboration" || policy == "protectorate"))
        return "allied";
    return !is_violent(policy) && (now == "annexed" || get_entry(key).flag("violent_past")) ? "violent_past" : "";
}

Text check_alliance(const Text& key) {
    Record def = policy_def("alliance");
    List before = def.list("requires");
    if (!before.empty() && !before.has(status(key))) return "need_pact";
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

void destroy_body(const Text& key) {
    Place place = Place::of(key);
    auto eat = [](Record body) {
        body.set("devoured", true);
        body.erase("devouring");
    };
    eat(SystemGen::body(place));
    for (Record body : SystemGen::ensure(place.system).list("bodies"))
        if (body.whole("parent", -1) == place.body) eat(body);
    Sim::state_changed("systems");
}


void announce(const Text& log, const Text& key) {
    Sim::log_event(log, {{"name", SystemGen::body(Place::of(key)).text("name")}});
}

bool destroy_roll(const Text& key) {
    if (destroy_override >= 0) return destroy_override == 1;
    return Random(fmt("natives:destroy:%d:%s", Sim::seed(), key)).chance(destroy_chance());
}

// What ends a civilisation, or its freedom.
void conquer(const Text& key, Record entry, const Text& policy, int64_t reputation) {
    add_marauder(reputation);
    if (policy == "xenocide" && destroy_roll(key)) {
        entry.set("status", "destroyed");
        entry.set("result", Record{{"reputation", reputation}});
        announce("log.natives_destroyed", key);
        destroy_body(key);
        return;
    }

    Record loot = policy_gift(Place::of(key), policy);
    grant(loot);
    entry.set("result", Record{{"loot", loot}, {"reputation", reputation}});
    entry.set("status", policy == "xenocide" ? "emptied" : "annexed");
    if (policy == "annexation") {
        entry.set("uprising_check_at", Clock::base_seconds());
        entry.set("uprising_until", 0.0);
    }
    announce(policy == "xenocide" ? "log.natives_emptied" : "log.natives_enslaved", key);
}

// A gift stops at its highest level. Whoever has gone further by himself keeps what he knows.
void raise_research(const Record& gift) {
    for (Text direction : Sim::DIRECTIONS) {
        int64_t level = Sim::research_level(direction), given = std::min(level + gift.whole(direction), MOST_GIFT_LEVEL);
        if (given > level) ResearchLogic::raise_level(direction, given);
    }
}

// Some who live in special places give more than friendship, once.
void unlock_special(const Text& key, const Text& policy) {
    Record special = special_def(SystemGen::body(Place::of(key)));
    Text flag = special.text("unlock_flag");
    Record flags = Sim::state().ensure_record("flags");
    if (flag.empty() || !special.list("unlock_on").has(policy) || flags.flag(flag)) return;

    flags.set(flag, true);
    raise_research(special.record("gift_research"));
    announce("log.natives_digital_mind", key);
    Sim::state_changed("research");
}

bool first_time(Record entry, const char* mark) {
    if (entry.flag(mark)) return false;
    entry.set(mark, true);
    return true;
}

// Two of the lines are older than the policies that they speak of.
Text log_of(const Text& policy) {
    if (policy == "assimilation") return "log.natives_assimilated";
    return policy == "alliance" ? "log.natives_contact" : "log.natives_" + policy;
}

void befriend(const Text& key, Record entry, const Text& policy, int64_t reputation) {
    Record gift;
    bool pays = policy == "assimilation" || (policy == "alliance" && first_time(entry, "alliance_gift_done"));
    if (pays) gift = policy_gift(Place::of(key), policy);
    if (policy == "protectorate" && first_time(entry, "protect_rep_done")) add_marauder(reputation);

    grant(gift);
    entry.set("status", policy == "assimilation" ? "assimilated" : policy);
    entry.set("result", gift);
    announce(log_of(policy), key);
    if (policy != "assimilation") unlock_special(key, policy);
}

void finish_policy(const Text& key, Record entry) {
    Text policy = entry.text("pending"), before = entry.text("prev", "untouched");
    int64_t reputation = policy_def(policy).whole("reputation");
    if (!is_violent(policy)) AncientLogic::bio_once("contact:" + key, FIRST_FRIENDS_GIFT, "contact");
    else if (before == "collaboration" || before == "protectorate")
        reputation += data().whole("betrayal_reputation", 1);

    entry.set("last_tick_at", Clock::base_seconds());
    if (policy == "xenocide" || policy == "annexation") conquer(key, entry, policy, reputation);
    else if (default_policies().has(policy)) befriend(key, entry, policy, reputation);
    else entry.set("status", before);
}

void finish_study(const Text& key, Record entry) {
    double science = ruins().real("science", 400) * WeeklyEvents::mult("ruins_science");
    double knowledge = std::floor(ruins().real("ancient_knowledge", 15) * (1 + ResearchLogic::effect("ruin_ak")) *
                                  (1 + ControlLogic::planet_bonus(Place::of(key), "ruins_knowledge")));
    Sim::add_resource("science", science);
    AncientLogic::gain("ancient_knowledge", knowledge, "ruins");
    AncientLogic::ruin_done();
    entry.set("status", "studied");
    entry.set("result", Record{{"science", science}, {"ancient_knowledge", knowledge}});
    announce("log.natives_studied", key);
}

void finish(const Orders::Done& done) {
    Record entry = done.order;
    Text now = entry.text("status");
    if (now != "policy_pending" && now != "studying") return;

    (now == "studying" ? finish_study : finish_policy)(done.at[0], entry);
    entry.erase("pending");
    Sim::state_changed("natives");
}

const Orders orders({POLICY_KIND, STUDY_KIND, "natives_contact", "natives_attack"}, "natives.*.task", finish);   // two of old games

// They are best at what the player knows least.
bool focus_matches(Place at) {
    Text focus = archetype(at).text("focus");
    if (focus.empty()) return false;
    int64_t level = Sim::research_level(focus);
    return std::all_of(Sim::DIRECTIONS.begin(), Sim::DIRECTIONS.end(),
                       [&](const char* d) { return level <= Sim::research_level(d); });
}

}


List policies() { return data().list("policy_order").missing() ? default_policies() : data().list("policy_order"); }

Record policy_def(const Text& policy) { return data().record("policies").record(policy); }

bool is_violent(const Text& policy) { return policy_def(policy).flag("violent"); }

Record policy_cost(const Text& policy) {
    Record cost = policy_def(policy).record("cost"), scaled;
    double week = is_violent(policy) ? 1 : WeeklyEvents::mult("diplomacy_cost");
    if (cost.missing() || week == 1) return cost.missing() ? Record() : cost;
    for (auto [resource, amount] : cost) scaled.set(resource, std::ceil(amount.real() * week));
    return scaled;
}

double policy_seconds(Place at, const Text& policy) {
    Record def = policy_def(policy);
    double seconds = def.real("seconds_base", 1800) + def.real("seconds_per_strength") * double(strength(at));
    if (def.flag("temperament")) {
        Text temper = archetype(at).text("temperament", "cautious");
        seconds *= data().record("temperaments").record(temper).real("contact_factor", 1);
    }
    if (!is_violent(policy))
        seconds *= WeeklyEvents::mult("diplomacy_speed") * sister_factor(at, "contact_time");
    return seconds * ShopLogic::speed_factor(POLICY_KIND);
}

double power_needed(Place at, const Text& policy) {
    if (!is_violent(policy)) return 0;
    return double(strength(at)) * data().real("power_per_strength", 20) *
           policy_def(policy).real("power_mult", 1) * special_of(at).real("power_mult", 1);
}

Record policy_gift(Place at, const Text& policy) {
    Record def = policy_def(policy);
    double power = double(strength(at));
    if (policy == "xenocide" || policy == "annexation") return multiplied(def.record("loot_per_strength"), power);
    if (policy == "assimilation")
        return {{"science", def.real("gift_science_per_strength", 80) * power},
                {"bio_points", def.real("gift_bio_points", 15)}};
    if (policy != "alliance") return {};
    double match = focus_matches(at) ? def.real("gift_focus_mult", 2) : 1;
    return {{"science", def.real("gift_per_strength", 120) * power * match}};
}

int64_t policy_reputation(Place at, const Text& policy) {
    Text now = status_of(at);
    bool betrayal = is_violent(policy) && (now == "collaboration" || now == "protectorate");
    return policy_def(policy).whole("reputation") + (betrayal ? data().whole("betrayal_reputation", 1) : 0);
}

double destroy_chance() { return policy_def("xenocide").real("destroy_chance", data().real("destroy_chance", 0.15)); }

Text check_policy(Place at, const Text& policy) {
    if (Text refusal = check_place(at, "civ"); !refusal.empty()) return refusal;
    if (policy_def(policy).empty()) return "unknown";
    if (special_of(at).list("immune").has(policy)) return "immune";

    Text key = at.key();
    if (Text refusal = check_relation(key, policy); !refusal.empty()) return refusal;
    if (Text refusal = policy == "alliance" ? check_alliance(key) : ""; !refusal.empty()) return refusal;
    if (fleet_power() < power_needed(at, policy)) return "weak_fleet";
    return Sim::can_afford(policy_cost(policy)) ? "" : "resources";
}

Record start_policy(Place at, const Text& policy) {
    if (!check_policy(at, policy).empty()) return {};
    double seconds = policy_seconds(at, policy);
    if (!Sim::spend(policy_cost(policy))) return {};

    Text key = at.key();
    Record entry = make_entry(key);
    Record task = orders.begin({POLICY_KIND, seconds, {{"key", key}, {"policy", policy}}},
                               Record{{"prev", entry.text("status")}, {"status", "policy_pending"}, {"pending", policy}}, {key});
    if (is_violent(policy)) entry.set("violent_past", true);
    Sim::state_changed("natives");
    return task;
}


Text check_break(Place at) {
    if (Text refusal = check_place(at, "civ"); !refusal.empty()) return refusal;
    return status_of(at) == "alliance" ? "" : "no_pact";
}

bool break_pact(Place at) {
    if (!check_break(at).empty()) return false;

    advance();   // the alliance is paid to its last minute
    Text key = at.key();
    Record entry = make_entry(key);
    entry.set("status", "untouched");
    entry.set("broken", true);
    add_marauder(data().whole("break_pact_reputation", 2));
    announce("log.natives_pact_broken", key);
    Sim::state_changed("natives");
    return true;
}


Record study_cost() { return ruins().record("cost").missing() ? Record() : ruins().record("cost"); }

double study_seconds(Place at) {
    double factor = 1 + ResearchLogic::effect("ruin_time");
    if (at.system >= 0 && at.body >= 0) factor *= sister_factor(at, "ruin_study_time");
    return ruins().real("seconds", 7200) * ShopLogic::speed_factor(STUDY_KIND) * factor;
}

Text check_study(Place at) {
    if (Text refusal = check_place(at, "ruins"); !refusal.empty()) return refusal;
    if (status_of(at) == "studied") return "done";
    return Sim::can_afford(study_cost()) ? "" : "resources";
}

Record start_study(Place at) {
    if (!check_study(at).empty()) return {};
    double seconds = study_seconds(at);
    if (!Sim::spend(study_cost())) return {};

    Text key = at.key();
    make_entry(key);
    Record task = orders.begin({STUDY_KIND, seconds, {{"key", key}}}, Record{{"status", "studying"}}, {key});
    Sim::state_changed("natives");
    return task;
}


Record active_task(const Text& key) { return orders.running({key}); }


Text cost_text(const Record& cost) {
    List parts;
    for (auto [resource, amount] : cost) parts.append(fmt("%s %s", amount_text(amount.real()), tr("res." + resource)));
    return text::join(parts, ", ");
}

Text amount_text(double amount) {
    bool whole = std::fabs(amount - nearest(amount)) < 0.05 || std::fabs(amount) >= 10;
    return whole ? text::number(nearest(amount)) : text::fixed(amount, 1);
}

}
