// Sorties against the machines of a wave: flight, battle, pay and report.
#include "base/numbers.h"
#include "base/rows.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/cyber/cyber_state.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/SystemFlight.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/shop/ShopLogic.h"

namespace CyberLogic {

namespace {

constexpr double LOST_FOR_GOOD = 18;   // per cent of the losses; the rest goes to the repair dock

Stack stack_of(const Wave& wave, const Text& id) { return row_with(id, wave.stacks()); }


Stack target_of(const Sortie& sortie) {
    return live_wave().number() == sortie.whole("wave") ? stack_of(live_wave(), sortie.contact()) : Stack();
}


// The ships of a sortie come home once, whatever path it takes.
void bring_home(Sortie sortie) {
    if (sortie.flag("locked"))
        FleetLogic::return_away(sortie.record("fight"));
    else if (!sortie.flag("returned"))
        FleetLogic::return_away(sortie.group());
    sortie.set("returned", true);
}


// In the report of a battle.
Text stack_key(const Record& contact) {
    const Stack stack = contact;
    return "cyber_" + stack.type() + (stack.elite() ? "_elite" : "");
}

Record enemy_side(const Stack& stack) {
    if (stack.count() <= 0) return {};
    return {{stack_key(stack), Record{{"n", stack.count()}, {"atk", stack.real("atk")}, {"siege", 0.0}, {"def", stack.real("def")},
                                   {"hull", stack.real("hull")}, {"shield", stack.real("shield")}, {"line", stack.line()},
                                   {"loot", Record{{"metal", 0.0}}}}}};
}

Battle::Report resolve(const Record& fight, const Stack& stack) {
    const int64_t seed = hash_value(List::of(Sim::seed(), "cyber", live_wave().number(), stack.id(), peek().whole("battles")));
    return BattleLogic::resolve(fight, enemy_side(stack), BattleLogic::player_opts(fight), seed);
}


// The outcome is fixed on arrival; the seconds of the fight only delay it.
void lock_battle(Sortie sortie) {
    const Stack target = target_of(sortie);
    if (sortie.has("battle") || sortie.flag("returned") || target.empty()) return;

    FleetLogic::return_away(sortie.group());
    sortie.set("returned", true);
    Record fight = FleetLogic::still_active(sortie.group());
    if (fight.empty()) return;

    sortie.set("battle", resolve(fight, target));
    sortie.set("fight", fight);
    sortie.set("locked", true);
    FleetLogic::send_away(fight);
}


Battle::Report docked(const Battle::Report& result) {
    if (!cfg().flag("losses_to_dock", true)) return result;
    Battle::Report gentler = PirateLogic::dock_result(result, Battle::ATTACKER, LOST_FOR_GOOD);
    gentler.set("loot", Record());
    gentler.set("debris", Record{{"res", Record()}, {"mat", Record()}});
    return gentler;
}


// Floors of running totals: many small payments add up to the whole reward.
Record pay_due(Stack stack) {
    Record pay;
    const double whole = stack.real("n0"), killed = (whole - double(stack.count())) / std::max(whole, 1.0), paid = stack.real("paid");
    if (killed <= paid) return pay;

    stack.set("paid", killed);
    for (auto [id, amount] : stack.reward()) {
        const int64_t due = to_whole(amount.real() * killed) - to_whole(amount.real() * paid);
        if (due > 0) pay.set(id, due);
    }
    return pay;
}


double left_in_wrecks(const Text& id, double amount) {
    return id == "metal" ? std::floor(amount * clamp(num("debris_share", 0.25), 0.0, 1.0)) : 0;
}


Record grant(const Record& pay, int64_t system) {
    Record arrived;
    for (auto [id, amount] : pay) {
        const double wreck = left_in_wrecks(id, amount.real());
        if (wreck > 0) DebrisLogic::add(system, {{"metal", wreck}});
        arrived.set(id, amount.real() - wreck);
        Sim::add_resource(id, amount.real() - wreck);
    }
    return arrived;
}


Text roll_item(const Stack& stack, const Wave& wave) {
    const Record rules = cfg().record("item");
    const Text id = rules.text("id");
    if (wave.level() < rules.whole("min_level", 1) || !ShopLogic::exists(id)) return {};

    const double chance = rules.real(stack.elite() ? "elite_chance" : "chance");
    if (!cyber_random("item:" + stack.id(), wave.number()).chance(chance)) return {};
    ShopLogic::add_item(id, 1);
    return id;
}


void clear_wave(Record state, int64_t level) {
    state.add("cleared", 1);
    state.set("level", std::min(level + 1, level_cap()));
    state.set("next_at", Clock::base_seconds() + num("respawn_s", 600));
    state.set("wave", Record());
    Sim::log_event("log.cyber.cleared", {{"level", level}});
}


void settle_battle(Record state, Stack stack, const Battle::Report& result) {
    const Wave wave = live_wave();
    const int64_t level = wave.level();
    BattleLogic::apply_result(result, Battle::ATTACKER, wave.system());
    state.add("battles", 1);

    const int64_t lost = result.losses(Battle::DEFENDER).whole(stack_key(stack));
    const int64_t killed = clamp<int64_t>(lost, 0, stack.count());
    stack.set("n", stack.count() - killed);
    state.add("kills", killed);

    Record pay = grant(pay_due(stack), wave.system());
    for (auto [id, amount] : pay) state.record("loot").add(id, amount);

    const bool dead = stack.count() <= 0;
    if (dead) {
        if (const Text item = roll_item(stack, wave); !item.empty()) pay.set("item:" + item, 1);
        wave.stacks().remove(stack);
    }
    const Text type_key = "cyber.type." + stack.type() + ".name";
    BattleLogic::annotate_last({{"source", "cyber"}, {"level", level}, {"line", stack.line()}, {"target", type_key}, {"rewards", pay}});
    state.list("pending_reports").append(BattleLogic::last().copy());
    if (dead) Sim::log_event("log.cyber.down", {{"level", level}, {"type_tr", type_key}});
    if (wave.stacks().empty()) clear_wave(state, level);
}


void finish_sortie(Record state, const Sortie& sortie) {
    state.set("sortie", Record());
    bring_home(sortie);

    const Stack target = target_of(sortie);
    const bool locked = sortie.flag("locked");
    const Record fight = locked ? sortie.record("fight") : FleetLogic::still_active(sortie.group());
    if (target.empty() || fight.empty())
        Sim::log_event("log.cyber.void");
    else
        settle_battle(state, target, docked(locked ? sortie.record("battle") : resolve(fight, target)));
    Sim::state_changed(SECTION);
}

Contact read_contact(const Stack& stack, int64_t level) {
    Contact contact{stack.id(), stack.type(), stack.line(), stack.text("name"), stack.elite(), stack.count(), level,
                    stack.whole("body", -1), stack.real("ang"), wave_power_of(stack)};
    for (auto [resource, whole] : stack.reward()) {
        const double due = whole.real() - std::floor(whole.real() * stack.real("paid"));
        if (due > 0) contact.reward.set(resource, due - left_in_wrecks(resource, due));
    }
    const Battle::Line line = named(contact.line, Battle::OTHER);
    for (Battle::Line other : {Battle::HEAVY, Battle::AGILE, Battle::LANCE}) {
        if (BattleLogic::counter_factor(other, line) > 1) contact.weak_to.append(word_of(other));
        if (BattleLogic::counter_factor(line, other) > 1) contact.strong_vs.append(word_of(other));
    }
    return contact;
}

}


Wave live_wave() { return enabled() ? peek().record("wave") : Record(); }


Sortie sortie() { return peek().record("sortie"); }


void advance_sortie(Record state) {
    const Sortie current = sortie();
    if (current.empty()) return;
    if (Clock::base_seconds() >= current.arrives()) lock_battle(current);
    if (Clock::base_seconds() >= current.ends()) finish_sortie(state, current);
}


void recall_sortie() {
    const Sortie current = sortie();
    if (current.empty()) return;
    peek().set("sortie", Record());
    bring_home(current);
}


// --- what the player sees of a contact

std::vector<Contact> contacts() {
    const Wave wave = live_wave();
    std::vector<Contact> contacts;
    for (Stack stack : wave.stacks()) contacts.push_back(read_contact(stack, wave.level()));
    return contacts;
}


Contact contact_info(const Text& id) {
    const Stack stack = stack_of(live_wave(), id);
    return stack.empty() ? Contact() : read_contact(stack, live_wave().level());
}


// --- sorties

Text check_attack(const Text& id) {
    if (!enabled()) return "off";
    if (!Sim::started()) return "no_game";
    const Wave wave = live_wave();
    if (wave.empty()) return "none";
    if (stack_of(wave, id).empty()) return "unknown";
    if (!sortie().empty()) return "busy";
    if (GalaxyLogic::is_traveling()) return "travel";
    if (wave.system() != GalaxyLogic::current_index()) return "away";
    return FleetLogic::strike_group().empty() ? "no_fleet" : "";
}


double intercept_seconds(const Contact& contact) { return clamp(1 + std::max(contact.power - 20, 0.0) / 40, 1.0, 15.0); }


double travel_seconds(const Record& group, const Contact& contact) {
    return SystemFlight::seconds(group, SystemGen::body({live_wave().system(), contact.body}).real("orbit_au"));
}


Battle::Forecast forecast(const Text& id) {
    const Stack stack = stack_of(live_wave(), id);
    if (stack.empty()) return {};

    const Sortie flying = sortie();
    const Record group = flying.empty() ? FleetLogic::strike_group() : flying.group();
    Battle::Terms terms = BattleLogic::player_opts(group);
    if (!flying.empty()) terms.ranks = flying.record("ranks");             // the fleet knows none of ships that are away
    const int64_t seed = hash_value(List::of(Sim::seed(), live_wave().number(), id, stack.count()));
    Battle::Forecast forecast = BattleLogic::forecast(group, enemy_side(stack), terms, BattleLogic::RUNS, seed);
    forecast.loot = Record();
    for (auto [resource, left] : contact_info(id).reward)
        if (const double share = std::floor(left.real() * forecast.win); share > 0) forecast.loot.set(resource, share);
    return forecast;
}


Text attack(const Text& id) {
    if (const Text code = check_attack(id); !code.empty()) return code;
    const Record group = FleetLogic::strike_group(), ranks = BattleLogic::player_opts(group).ranks;
    const Contact contact = contact_info(id);
    if (!FleetLogic::send_away(group)) return "no_fleet";

    const double flight = travel_seconds(group, contact), combat = intercept_seconds(contact), total = flight + combat;
    const Wave wave = live_wave();
    const Clock::Task task = Clock::start_task(KIND, total, {{"contact", id}, {"wave", wave.number()}});
    const double now = Clock::base_seconds();
    section().set("sortie", Record{{"task", task.id()}, {"contact", id}, {"group", group.copy()}, {"ranks", ranks},
                                   {"wave", wave.number()}, {"ends_at", task.ends_at()}, {"system", wave.system()},
                                   {"started_at", now}, {"arrives_at", now + flight}, {"travel_seconds", flight},
                                   {"combat_seconds", combat}});
    Sim::log_event("log.cyber.sortie", {{"level", wave.level()}});
    Sim::state_changed(SECTION);
    return {};
}


bool has_report() { return !peek().list("pending_reports").empty(); }


Record take_pending_report() {
    if (!has_report()) return {};
    List reports = peek().list("pending_reports");
    const Record report = reports.at(0);
    reports.erase(0);
    Sim::state_changed(SECTION);
    return report;
}

}
