// Truces, hired crews, hunts, cleansings, errands for the guardians, trade, and the guardians' messages.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Clock.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/story/StoryLogic.h"

#include <algorithm>

namespace FactionLogic {

namespace {

constexpr const char *GUARDIANS = "cyb_guardians", *TRADERS = "cyb_traders";
constexpr double MERC_REP_COOLDOWN = 6 * HOUR, QUEST_SECONDS = 30 * MINUTE;
constexpr double CLEAR_SECONDS = 8 * HOUR, CLEANSE_IMMUNE = DAY;       // the hunted and the swarm stay away
constexpr double MESSAGE_SECONDS = 6 * HOUR;                           // the guardians write anew
constexpr int64_t MIN_POP = 500;                                       // people who stay aboard
constexpr const char* QUEST_GOODS[] = {"metal", "water", "volatiles"};

// People of the mothership are a price too.
Record ship() { return Sim::state().record("ship"); }


bool can_pay(const Record& cost) {
    for (auto [id, amount] : cost) {
        const double rest = id == "population" ? ship().real("population") - double(MIN_POP) : Sim::get_resource(id);
        if (rest < amount.real()) return false;
    }
    return true;
}


void pay(const Record& cost) {
    for (auto [id, amount] : cost)
        if (id == "population")
            ship().set("population", ship().whole("population") - amount.whole());
        else
            Sim::add_resource(id, -amount.real());
}


double strength_of(int64_t system, const Text& id) { return double(std::max<int64_t>(present(system, id).strength, 1)); }


Clock::Task start(const char* kind, int64_t system, const Text& id, double seconds) {
    return start_task(kind, {{"kind", kind}, {"system", system}, {"faction", id}}, seconds);
}


void finish_hunt(int64_t system, const Text& id) {
    const double strength = strength_of(system, id);   // before the faction is gone from there
    Record section = st();
    section.record("cleared").ensure_record(text::number(system)).set(id, Clock::base_seconds() + CLEAR_SECONDS);

    const double metal = (40 * strength + section.record("bounties").real(id)) * loot_mult(id);
    section.record("bounties").set(id, 0.0);
    Sim::add_resource("metal", metal);
    add_rep(id, -8);
    note_kill(id);
    please_enemies(id, 4);
    tell("log.fac.hunt_done", id, {{"system", system}, {"metal", to_whole(metal)}});
}


void finish_cleansing(int64_t system) {
    const double now = Clock::base_seconds();
    st().record("infest").set(text::number(system), Record{{"v", 0.0}, {"t", now}, {"immune", now + CLEANSE_IMMUNE}});
    Sim::add_resource("science", 50 * loot_mult(SWARM));
    note_kill(SWARM);
    StoryLogic::note("glyph", 1);
    add_rep(GUARDIANS, 3);
    Sim::log_event("log.fac.cleanse_done", {{"system", system}});
}


void finish_quest(int64_t system) {
    const Record gift = quest_def(system).gift;
    for (auto [id, amount] : gift) Sim::add_resource(id, amount.real());
    st().record("quests").set(text::number(system), true);
    add_rep(GUARDIANS, 10);
    Sim::log_event("log.fac.quest_done", {{"system", system}, {"science", gift.whole("science")}});
}


void finish(const Orders::Done& done) {
    Record order = done.order;
    const Text kind = order.text("kind"), id = order.text("faction");
    const int64_t system = order.whole("system", -1);
    if (kind == KIND_HUNT)
        finish_hunt(system, id);
    else if (kind == KIND_CLEANSE)
        finish_cleansing(system);
    else if (kind == KIND_QUEST)
        finish_quest(system);
    else if (kind == KIND_STRIKE)
        ThreatLogic::finish_strike(order);
    Sim::state_changed("factions");
}

const Orders orders({KIND_HUNT, KIND_CLEANSE, KIND_QUEST, KIND_STRIKE}, "factions.pending.#", finish);

bool offer_sold(int64_t idx) {
    return peek().record("trades").list(text::number(Clock::day())).has(idx);
}

}


// --- truces

Record bribe_cost(int64_t system, const Text& id, int64_t hours, const Text& pay) {
    const double share = strength_of(system, id) * double(hours) / 6;
    if (pay == "population") return {{"population", std::floor(40 * share)}};
    Record cost{{"metal", std::floor(60 * share)}};
    if (kind_of(id) == Kind::Pirate) cost.set("energy", std::floor(30 * share));
    return cost;
}


Text check_bribe(int64_t system, const Text& id, int64_t hours, const Text& pay) {
    if (!Sim::started()) return "no_game";
    if (faction(id).empty()) return "unknown";
    if (!faction(id).negotiable) return "no_contact";
    if (std::find(TRUCE_HOURS.begin(), TRUCE_HOURS.end(), hours) == TRUCE_HOURS.end()) return "hours";
    if (present(system, id).empty()) return "absent";
    if (stance_of(id) != Stance::Hostile) return "not_hostile";
    return can_pay(bribe_cost(system, id, hours, pay)) ? "" : "resources";
}


bool start_bribe(int64_t system, const Text& id, int64_t hours, const Text& pay) {
    if (!check_bribe(system, id, hours, pay).empty()) return false;

    FactionLogic::pay(bribe_cost(system, id, hours, pay));
    Record truces = st().record("truce");
    truces.set(id, std::max(truces.real(id), Clock::base_seconds()) + double(hours) * HOUR);
    add_rep(id, 2);
    tell("log.fac.bribe", id, {{"hours", hours}});
    Sim::state_changed("factions");
    return true;
}


// --- hired crews

Record mercs_cost(int64_t tier) { return {{"metal", 80 * tier}, {"energy", 40 * tier}}; }


Text check_hire_mercs(const Text& id, int64_t tier) {
    if (!Sim::started()) return "no_game";
    if (faction(id).empty()) return "unknown";
    if (kind_of(id) != Kind::Pirate) return "no_contact";
    if (tier < 1 || tier > CREW_TIERS) return "tier";
    if (rep(id) <= -60) return "hostile";
    return can_pay(mercs_cost(tier)) ? "" : "resources";
}


bool start_hire_mercs(const Text& id, int64_t tier) {
    if (!check_hire_mercs(id, tier).empty()) return false;

    pay(mercs_cost(tier));
    Record section = st();
    const double now = Clock::base_seconds(), defense = std::max(double(CREW_DEFENSE * tier), merc_defense());
    section.set("mercs", Record{{"defense", defense}, {"until", now + CREW_SECONDS}, {"faction", id}});

    Record thanked = section.record("merc_rep");
    if (!thanked.has(id) || now >= thanked.real(id) + MERC_REP_COOLDOWN) {
        thanked.set(id, now);
        add_rep(id, 3);
    }
    tell("log.fac.mercs", id, {{"tier", tier}});
    Sim::state_changed("factions");
    return true;
}


// --- hunts

double hunt_need(int64_t system, const Text& id) { return 10 * strength_of(system, id); }


Record hunt_cost(int64_t system, const Text& id) { return {{"energy", 15 * strength_of(system, id)}}; }


double hunt_seconds(int64_t system, const Text& id) { return 900 * strength_of(system, id); }


Text check_hunt(int64_t system, const Text& id) {
    if (!Sim::started()) return "no_game";
    const Faction& faction = FactionLogic::faction(id);
    if (faction.empty()) return "unknown";
    if (present(system, id).empty()) return "absent";
    if (faction.kind == Kind::Biomorph) return "biomorph";
    if (faction.manner == Manner::Neutral || faction.manner == Manner::Friendly) return "peaceful";
    if (!active_task(KIND_HUNT, system, id).empty()) return "busy";
    if (fleet_power() < hunt_need(system, id)) return "power";
    return can_pay(hunt_cost(system, id)) ? "" : "resources";
}


Clock::Task start_hunt(int64_t system, const Text& id) {
    if (!check_hunt(system, id).empty()) return {};
    pay(hunt_cost(system, id));
    return start(KIND_HUNT, system, id, hunt_seconds(system, id));
}


// --- cleansings

double cleanse_need(int64_t system) { return 8 + 0.4 * infest(system); }


Record cleanse_cost(int64_t system) { return {{"plasma", 4 + 2 * std::ceil(infest(system) / 10)}}; }


double cleanse_seconds(int64_t system) { return HOUR * (1 + infest(system) / 50); }


Text check_cleanse(int64_t system) {
    if (!Sim::started()) return "no_game";
    if (infest(system) < INFEST_MIN) return "clean";
    if (!active_task(KIND_CLEANSE, system).empty()) return "busy";
    if (fleet_power() < cleanse_need(system)) return "power";
    return can_pay(cleanse_cost(system)) ? "" : "resources";
}


Clock::Task start_cleanse(int64_t system) {
    if (!check_cleanse(system).empty()) return {};
    const double seconds = cleanse_seconds(system);
    pay(cleanse_cost(system));
    return start(KIND_CLEANSE, system, SWARM, seconds);
}


// --- errands for the guardians

Errand quest_def(int64_t system) {
    const double strength = strength_of(system, GUARDIANS);
    const int64_t first = choice(3, system, 7711);
    return {{{QUEST_GOODS[first], 60 * strength}, {QUEST_GOODS[(first + 1) % 3], 30 * strength}},
            {{"science", 150 * strength}, {"plasma", 5 * strength}}};
}


Text check_quest(int64_t system) {
    if (!Sim::started()) return "no_game";
    if (present(system, GUARDIANS).stance != Stance::Friendly) return "absent";
    if (peek().record("quests").flag(text::number(system))) return "done";
    if (!active_task(KIND_QUEST, system).empty()) return "busy";
    return can_pay(quest_def(system).need) ? "" : "resources";
}


Clock::Task start_quest(int64_t system) {
    if (!check_quest(system).empty()) return {};
    pay(quest_def(system).need);
    return start(KIND_QUEST, system, GUARDIANS, QUEST_SECONDS);
}


// --- trade

std::vector<Offer> offers(int64_t day) {
    std::vector<Offer> offers;
    const List goods = catalogue().get().list("trade_goods");
    const int64_t n = int64_t(goods.size()), today = day < 0 ? Clock::day() : day;
    std::vector<int64_t> chosen;
    for (int64_t i = 0; i < 3 && n > 0; ++i) {
        int64_t good = choice(n, today, 31 + i);
        auto taken = [&] { return std::find(chosen.begin(), chosen.end(), good) != chosen.end(); };
        for (int64_t steps = 0; steps < n && taken(); ++steps) good = (good + 1) % n;
        chosen.push_back(good);

        const Text id = goods.at(good);
        const int64_t amount = 5 + to_whole(seeded(today, 61 + i) * 10);
        const double worth = 12 + 10 * double(MaterialsLogic::def(id).tier);
        const double price = std::floor(double(amount) * worth * (0.85 + 0.3 * seeded(today, 91 + i)));
        offers.push_back({id, amount, price});
    }
    return offers;
}


int64_t offer_price(const Offer& offer) {
    return to_whole(std::floor(offer.price * (1 - clamp(double(rep(TRADERS)) * 0.002, 0.0, 0.2))));
}


Text check_trade(int64_t system, int64_t idx) {
    if (!Sim::started()) return "no_game";
    const Presence traders = present(system, TRADERS);
    if (traders.empty()) return "absent";
    if (traders.hostile()) return "hostile";
    const std::vector<Offer> today = offers();
    if (idx < 0 || idx >= int64_t(today.size())) return "bad_offer";
    if (offer_sold(idx)) return "sold";
    return Sim::get_resource("energy") < double(offer_price(today[size_t(idx)])) ? "resources" : "";
}


bool start_trade(int64_t system, int64_t idx) {
    if (!check_trade(system, idx).empty()) return false;

    const Offer offer = offers()[size_t(idx)];
    Sim::add_resource("energy", -double(offer_price(offer)));
    Sim::add_resource(offer.good, double(offer.amount));

    Record trades = st().record("trades");
    trades.ensure_list(text::number(Clock::day())).append(idx);
    for (auto [on, sold] : trades) {
        int64_t old = 0;
        if (text::read_whole(on, old) && old < Clock::day() - 1) trades.erase(on);
    }
    add_rep(TRADERS, 1);
    Sim::log_event("log.fac.trade", {{"good", offer.good}, {"good_tr", "mat." + offer.good}, {"amount", offer.amount}});
    Sim::state_changed("factions");
    return true;
}


Text glyph_message(int64_t system, int64_t slot) {
    const int64_t base = system * 131 + (slot < 0 ? to_whole(Clock::base_seconds() / MESSAGE_SECONDS) : slot);
    const Text alphabet = glyph_alphabet();
    const int64_t signs = int64_t(text::length(alphabet));

    std::string message;
    for (int64_t line = 0; line < 3; ++line) {
        if (line > 0) message += '\n';
        const int64_t length = 4 + to_whole(seeded(base, 500 + line) * 4);
        for (int64_t i = 0; i < length; ++i)
            message += text::cut(alphabet, choice(signs, base, 600 + 16 * line + i), 1).view();
    }
    return message;
}


// --- tasks

Clock::Task active_task(const Text& kind, int64_t system, const Text& fid) {
    for (auto [id, value] : peek().record("pending")) {
        Record order = value;
        if (order.text("kind") != kind || (system >= 0 && order.whole("system") != system)) continue;
        if (!fid.empty() && order.text("faction") != fid) continue;
        if (Clock::Task task = Orders::task(id); !task.empty()) return task;
    }
    return {};
}


Clock::Task start_task(const char* kind, const Record& payload, double seconds) {
    const Clock::Task task = orders.begin({kind, seconds, payload}, payload.copy());
    Sim::state_changed("factions");
    return task;
}

}
