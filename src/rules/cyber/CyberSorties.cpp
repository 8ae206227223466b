// Sorties against the machines of a wave: flight, battle, pay and report.
#include "base/numbers.h"
#include "base/rows.h"
#include "base/translate.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/cyber/CyberLogic.h"
#include "rules/cyber/cyber_state.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fleet/SystemFlight.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/shop/ShopLogic.h"

namespace CyberLogic {

namespace {

constexpr double LOST_FOR_GOOD = 18;   // per cent of the losses; the rest goes to the repair dock
constexpr int64_t FORECAST_RUNS = 16;

Record live_wave() { return enabled() ? peek().record("wave") : Record(); }


Record contact_of(const Record& wave, const Text& id) { return row_with(id, wave.list("contacts")); }


Record target_of(const Record& sortie, const Record& wave) {
    return wave.whole("n") == sortie.whole("wave") ? contact_of(wave, sortie.text("contact")) : Record();
}


// The ships of a sortie come home once, whatever path it takes.
void bring_home(Record sortie) {
    if (sortie.flag("locked"))
        FleetLogic::return_away(sortie.record("fight"));
    else if (!sortie.flag("returned"))
        FleetLogic::return_away(sortie.record("group"));
    sortie.set("returned", true);
}


Record enemy_side(const Record& contact) {
    if (contact.whole("n") <= 0) return {};
    return {{stack_key(contact), Record{{"n", contact.whole("n")}, {"atk", contact.real("atk")}, {"siege", 0.0},
                                        {"def", contact.real("def")}, {"hull", contact.real("hull")},
                                        {"shield", contact.real("shield")}, {"line", contact.text("line")},
                                        {"loot", Record{{"metal", 0.0}}}}}};
}

Record resolve(const Record& fight, const Record& contact, int64_t battles) {
    const int64_t wave = live_wave().whole("n");
    const int64_t seed = hash_value(List::of(Sim::seed(), "cyber", wave, contact.text("id"), battles));
    return BattleLogic::resolve(fight, enemy_side(contact), BattleLogic::player_terms(fight), seed);
}


// The outcome is fixed on arrival; the seconds of the fight only delay it.
void lock_battle(const Record& state, Record sortie) {
    Record contact = target_of(sortie, state.record("wave"));
    if (sortie.has("battle") || sortie.flag("returned") || contact.empty()) return;

    FleetLogic::return_away(sortie.record("group"));
    sortie.set("returned", true);
    Record fight = ThreatLogic::still_active(sortie.record("group"));
    if (fight.empty()) return;

    sortie.set("battle", resolve(fight, contact, state.whole("battles")));
    sortie.set("fight", fight);
    sortie.set("locked", true);
    FleetLogic::send_away(fight);
}


Record docked(const Record& result) {
    if (!cfg().flag("losses_to_dock", true)) return result;
    Record gentler = PirateLogic::dock_result(result, "attacker", LOST_FOR_GOOD);
    gentler.set("loot", Record());
    gentler.set("debris", Record{{"res", Record()}, {"mat", Record()}});
    return gentler;
}


// Floors of running totals: many small payments add up to the whole reward.
Record pay_due(Record contact) {
    Record pay;
    const double killed = double(contact.whole("n0") - contact.whole("n")) / double(std::max<int64_t>(contact.whole("n0"), 1));
    const double paid = contact.real("paid");
    if (killed <= paid) return pay;

    contact.set("paid", killed);
    for (auto [id, whole] : contact.record("reward")) {
        const int64_t due = to_whole(whole.real() * killed) - to_whole(whole.real() * paid);
        if (due > 0) pay.set(id, due);
    }
    return pay;
}


void grant(const Record& pay, int64_t system) {
    const double to_debris = system < 0 ? 0 : clamp(num("debris_share", 0.25), 0.0, 1.0);
    for (auto [id, amount] : pay) {
        const double wreck = id == "metal" ? std::floor(amount.real() * to_debris) : 0;
        if (wreck > 0) DebrisLogic::add(system, {{"metal", wreck}});
        Sim::add_resource(id, amount.real() - wreck);
    }
}


Text roll_item(const Record& contact, const Record& wave) {
    Record rules = cfg().record("item");
    const Text id = rules.text("id");
    if (id.empty() || wave.real("level") < rules.real("min_level", 1) || !ShopLogic::exists(id)) return {};

    const double chance = rules.real(contact.flag("elite") ? "elite_chance" : "chance");
    if (!cyber_random("item:" + contact.text("id"), wave.whole("n")).chance(chance)) return {};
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


void report(Record state, const Record& contact, int64_t level, const Record& pay) {
    BattleLogic::annotate_last({{"source", "cyber"}, {"level", level}, {"line", contact.text("line")},
                                {"target", tr("cyber.type." + contact.text("type") + ".name")}, {"rewards", pay}});
    state.list("pending_reports").append(FleetLogic::section().record("last_battle").copy());
}


void settle_battle(Record state, Record contact, const Record& result) {
    Record wave = state.record("wave");
    const int64_t level = wave.whole("level"), system = wave.whole("system");
    BattleLogic::apply_result(result, Battle::ATTACKER, system);
    state.add("battles", 1);

    const int64_t lost = result.record("losses").record("defender").whole(stack_key(contact));
    const int64_t killed = clamp<int64_t>(lost, 0, contact.whole("n"));
    contact.set("n", contact.whole("n") - killed);
    state.add("kills", killed);

    Record pay = pay_due(contact);
    grant(pay, system);
    for (auto [id, amount] : pay) state.record("loot").add(id, amount);

    const bool dead = contact.whole("n") <= 0;
    if (dead) {
        if (const Text item = roll_item(contact, wave); !item.empty()) pay.set("item:" + item, 1);
        wave.list("contacts").remove(contact);
    }
    report(state, contact, level, pay);
    if (dead)
        Sim::log_event("log.cyber.down", {{"level", level}, {"type_tr", "cyber.type." + contact.text("type") + ".name"}});
    if (wave.list("contacts").empty()) clear_wave(state, level);
}


void finish_sortie(Record state, Record sortie) {
    state.set("sortie", Record());
    bring_home(sortie);

    Record contact = target_of(sortie, state.record("wave"));
    Record fight = sortie.flag("locked") ? sortie.record("fight") : ThreatLogic::still_active(sortie.record("group"));
    if (contact.empty() || fight.empty())
        Sim::log_event("log.cyber.void");
    else {
        Record result = sortie.flag("locked") ? sortie.record("battle") : resolve(fight, contact, state.whole("battles"));
        settle_battle(state, contact, docked(result));
    }
    Sim::state_changed(SECTION);
}

Contact read_contact(const Record& row, int64_t level) {
    Contact contact{row.text("id"), row.text("type"), row.text("line"), row.text("name"), row.flag("elite"), row.whole("n"), level,
                    row.whole("body", -1), row.real("ang"), wave_power_of(row)};
    for (auto [resource, whole] : row.record("reward")) {
        const int64_t rest = whole.whole() - to_whole(whole.real() * row.real("paid"));
        if (rest > 0) contact.reward.set(resource, rest);
    }
    const Battle::Line line = named(contact.line, Battle::OTHER);
    for (Battle::Line other : {Battle::HEAVY, Battle::AGILE, Battle::LANCE}) {
        if (BattleLogic::counter_factor(other, line) > 1) contact.weak_to.append(word_of(other));
        if (BattleLogic::counter_factor(line, other) > 1) contact.strong_vs.append(word_of(other));
    }
    return contact;
}

}


void advance_sortie(Record state) {
    Record sortie = state.record("sortie");
    if (sortie.empty()) return;
    const double now = Clock::base_seconds();
    if (sortie.has("arrives_at") && now >= sortie.real("arrives_at")) lock_battle(state, sortie);
    if (now >= sortie.real("ends_at")) finish_sortie(state, sortie);
}


void recall_sortie() {
    Record state = peek(), sortie = state.record("sortie");
    if (sortie.empty()) return;
    state.set("sortie", Record());
    bring_home(sortie);
}


// --- what the player sees of a contact

Text stack_key(const Record& contact) {
    return "cyber_" + contact.text("type") + (contact.flag("elite") ? "_elite" : "");
}


std::vector<Contact> contacts() {
    const Record wave = live_wave();
    std::vector<Contact> contacts;
    for (Record row : wave.list("contacts")) contacts.push_back(read_contact(row, wave.whole("level")));
    return contacts;
}


Contact contact_info(const Text& id) {
    const Record wave = live_wave(), row = contact_of(wave, id);
    return row.empty() ? Contact() : read_contact(row, wave.whole("level"));
}


// --- sorties

Text check_attack(const Text& id) {
    if (!enabled()) return "off";
    if (!Sim::started()) return "no_game";
    Record wave = live_wave();
    if (wave.empty()) return "none";
    if (contact_of(wave, id).empty()) return "unknown";
    if (!peek().record("sortie").empty()) return "busy";
    if (GalaxyLogic::is_traveling()) return "travel";
    if (wave.whole("system") != GalaxyLogic::here()) return "away";
    return strike_group().empty() ? "no_fleet" : "";
}


Record strike_group() { return ThreatLogic::strike_group(1); }


double intercept_seconds(const Contact& contact) { return clamp(1 + std::max(contact.power - 20, 0.0) / 40, 1.0, 15.0); }


double travel_seconds(const Record& group, const Contact& contact) {
    Record wave = live_wave();
    const int64_t system = wave.empty() ? GalaxyLogic::here() : wave.whole("system");
    Record body = SystemGen::ensure(system).list("bodies").at(contact.body);
    return SystemFlight::seconds(group, body.real("orbit_au"));
}


Battle::Forecast forecast(const Text& id) {
    Record wave = live_wave(), contact = contact_of(wave, id);
    if (contact.empty()) return {};

    Record group = strike_group(), expected;
    const int64_t seed = hash_value(List::of(Sim::seed(), wave.whole("n"), id, contact.whole("n")));
    Battle::Forecast forecast =
        BattleLogic::forecast(group, enemy_side(contact), BattleLogic::player_terms(group), FORECAST_RUNS, seed);
    for (auto [resource, left] : contact_info(id).reward)
        if (const double share = std::floor(left.real() * forecast.win); share > 0)
            expected.set(resource, share);
    forecast.loot = expected;
    return forecast;
}


Text attack(const Text& id) {
    if (const Text code = check_attack(id); !code.empty()) return code;
    const Record group = strike_group();
    const Contact contact = contact_info(id);
    if (!FleetLogic::send_away(group)) return "no_fleet";

    const double flight = travel_seconds(group, contact), combat = intercept_seconds(contact), total = flight + combat;
    const int64_t n = live_wave().whole("n");
    Record task = Clock::start_task(KIND, total, {{"contact", id}, {"wave", n}});

    Record state = section(), wave = state.record("wave");
    const double now = Clock::base_seconds();
    state.set("sortie", Record{{"task", task.whole("id")}, {"contact", id}, {"group", group.copy()}, {"wave", n},
                               {"ends_at", task.real("ends_at", now + total)}, {"system", wave.whole("system")},
                               {"started_at", now}, {"arrives_at", now + flight}, {"travel_seconds", flight},
                               {"combat_seconds", combat}});
    Sim::log_event("log.cyber.sortie", {{"level", wave.whole("level")}});
    Sim::state_changed(SECTION);
    return {};
}


Record take_pending_report() {
    List reports = peek().list("pending_reports");
    if (reports.empty()) return {};
    Record report = reports.at(0);
    reports.erase(0);
    Sim::state_changed(SECTION);
    return report;
}

}
