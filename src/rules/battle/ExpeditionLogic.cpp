// Sending expeditions out, and what they bring home.
#include "rules/battle/ExpeditionLogic.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/translate.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"

#include <algorithm>

namespace ExpeditionLogic {

namespace {

struct Range { int64_t from, to; };

struct Cargo {
    const char* id;
    double per_distance;
};

constexpr Cargo COMMON_CARGO[] = {{"metal", 200}, {"water", 80}, {"he3", 15}};

constexpr Range FRAGMENTS[] = {{3, 6}, {6, 12}, {12, 25}};
constexpr Range BIOMODULES[] = {{2, 4}, {3, 6}, {5, 10}};
constexpr int64_t DARK_MATTER[] = {2, 3, 5};
constexpr std::array SALVAGED_LINES = {"heavy", "agile", "lance"};
constexpr double PARTIAL_SHARE = 0.25;

int64_t draw(Random& random, Range range) { return random.whole(range.from, range.to); }

int64_t to_units(double amount) { return to_whole(std::floor(amount)); }


// --- what can happen out there

struct Trip {
    Random random;
    Record group;
    int64_t distance, band;
    Result result;

    void find(const char* resource, int64_t amount) { result.loot.set(resource, amount); }
};

void find_resources(Trip& trip) {
    for (const Cargo& cargo : COMMON_CARGO)
        trip.find(cargo.id, to_units(cargo.per_distance * double(trip.distance) * trip.random.real(0.7, 1.3)));
}

void find_materials(Trip& trip) {
    const char* material = MATERIAL_POOL[size_t(trip.random.whole(0, int64_t(MATERIAL_POOL.size()) - 1))];
    trip.find(material, trip.random.whole(5, 15) * trip.distance);
}

void find_fragment(Trip& trip) {
    int64_t found[3];
    for (size_t i = 0; i < 3; ++i) found[i] = draw(trip.random, FRAGMENTS[i]);
    trip.find("ancient_knowledge", found[trip.band]);
}

void find_core(Trip& trip) { trip.find("tech_core", trip.band == 2 ? trip.random.whole(1, 2) : 1); }

void find_biomodules(Trip& trip) {
    double found = double(draw(trip.random, BIOMODULES[trip.band]));
    trip.find("biomodule", to_units(found * (1 + ResearchLogic::effect("biomodule_drop"))));
}

void find_dark_matter(Trip& trip) { trip.find("dark_matter", DARK_MATTER[trip.band]); }

void find_ship(Trip& trip) {
    const char* line = SALVAGED_LINES[size_t(trip.random.whole(0, 2))];
    trip.result.extra.set("ship", fmt("%s_%d", line, clamp<int64_t>((trip.distance + 1) / 2, 1, 3)));
}

void find_anomaly(Trip& trip) {
    trip.result.extra.set("anomaly", true);
    trip.result.discovery = true;
}

// Half of the unarmed ships that were shot up can still be towed home.
void tow_unarmed(const Battle::Report& battle, Random& random) {
    Record destroyed = battle.destroyed(Battle::DEFENDER), damaged = battle.damaged(Battle::DEFENDER);
    for (auto [id, n] : destroyed) {                   // the battle lists them by id
        if (FleetLogic::is_combat(id)) continue;

        int64_t towed = random.chance(0.5) ? (n.whole() + 1) / 2 : n.whole() / 2;
        if (towed == 0) continue;
        damaged.add(id, towed);
        if (towed == n.whole()) destroyed.erase(id);
        else destroyed.set(id, n.whole() - towed);
    }
}

void meet_pirates(Trip& trip) {
    int64_t seed = trip.random.raw();
    Record own = clean(trip.group), extra = trip.result.extra;
    bool won = !own.empty();
    if (won && escort_ok(own, trip.distance)) {
        extra.set("escort", true);
    } else if (won) {
        const Battle::Report battle = BattleLogic::resolve(pirate_fleet(trip.distance), own, pirate_opts(own), seed);
        won = battle.winner() == Battle::DEFENDER;
        tow_unarmed(battle, trip.random);
        trip.result.lost = battle.destroyed(Battle::DEFENDER).copy();
        trip.result.damaged = battle.damaged(Battle::DEFENDER).copy();
        extra.set("battle", battle);
    }
    extra.set("win", won);
    if (!won) return;

    int64_t reach = trip.distance;
    trip.find("metal", 150 * reach);
    trip.find("energy", 60 * reach);
    extra.set("debris", Record{{"metal", 8 * reach * reach}, {"energy", 2 * reach * reach}});
}

void lose_some(Trip& trip) {
    std::vector<Text> ships;
    for (auto [id, n] : trip.group) ships.insert(ships.end(), size_t(std::max<int64_t>(n.whole(), 0)), id);
    std::sort(ships.begin(), ships.end());
    int64_t hit = clamp(to_whole(std::ceil(double(ships.size()) * PARTIAL_SHARE)), int64_t(1), int64_t(ships.size()));
    int64_t lost = hit / 2 + (trip.random.chance(0.5) ? hit % 2 : 0);
    for (int64_t i = 0; i < hit && !ships.empty(); ++i) {
        auto ship = ships.begin() + trip.random.whole(0, int64_t(ships.size()) - 1);
        (i < lost ? trip.result.lost : trip.result.damaged).add(*ship, 1);
        ships.erase(ship);
    }
}

void lose_all(Trip& trip) { trip.result.lost = trip.group.copy(); }

struct Event {
    const char* kind;
    void (*happen)(Trip&);
};

constexpr Event EVENTS[] = {
    {"resources", find_resources}, {"materials", find_materials},   {"fragment", find_fragment},
    {"core", find_core},           {"biomodule", find_biomodules},  {"dark", find_dark_matter},
    {"ship", find_ship},           {"anomaly", find_anomaly},       {"pirates", meet_pirates},
    {"partial", lose_some},        {"full", lose_all},
};

Text outcome_word(const Result& result) {
    if (result.kind == "full") return "disaster";

    bool beaten = result.kind == "pirates" && (!result.extra.flag("win") || !result.lost.empty() || !result.damaged.empty());
    return result.kind == "partial" || beaten ? "damaged" : "success";
}


// --- coming home

// Under the mothership's shield nobody is lost.
void spare(Record lost, Record damaged) {
    for (auto [id, n] : lost) {
        damaged.add(id, n.whole());
        lost.erase(id);
    }
}

void add_fuel_finds(Record loot, const Goal& goal, const Text& key) {
    if (!FuelLogic::enabled()) return;

    double fragments = FuelLogic::expedition_quanta(section().whole("done") + 1, band(goal.distance));
    if (fragments > 0) loot.add("ancient_knowledge", fragments);

    Random random(fmt("expedition_vantorium:%d:%s:%s", Sim::seed(), goal.id, key));
    double roll = random.real(), amount = random.real();
    double found = FuelLogic::trophy("expedition_chance", "expedition_amount", roll, amount);
    if (found <= 0) return;
    FuelLogic::discover_with_log();
    loot.add("vantorium", found);
}

// Every ship that left is lost, in the dock or back in service.
Record settle_ships(const Record& group, const Record& lost, const Record& damaged) {
    FleetLogic::remove_ships(lost, true);
    FleetLogic::damage_ships(damaged, true);
    Record back;
    for (auto [id, n] : group)
        if (int64_t sound = n.whole() - lost.whole(id) - damaged.whole(id); sound > 0) back.set(id, sound);
    FleetLogic::return_away(back);
    return back;
}

Record meet_hunters(int64_t home, const Record& back, const Record& loot, bool shielded, Record extra) {
    const PirateLogic::Ambush ambush = PirateLogic::ambush_on_return(home, back, loot, shielded);
    if (!ambush.met) return loot;

    extra.set("ambush", Record{{"won", ambush.won}, {"taken", ambush.taken}, {"bounty", ambush.bounty}});
    return ambush.loot;
}

void pay(const Record& loot) {
    for (auto [resource, amount] : loot) {
        if (AncientLogic::RARE.has(resource)) AncientLogic::gain(resource, amount.real(), KIND);
        else Sim::add_resource(resource, amount.real());
    }
}

void book_battle(Record extra, int64_t home, const Text& code, const Record& loot, bool shielded) {
    if (!extra.has("battle")) return;

    const Battle::Report battle = extra.record("battle");
    if (shielded) spare(battle.destroyed(Battle::DEFENDER), battle.damaged(Battle::DEFENDER));
    const Record notes = {{"loot", Record()}, {"promotions", Record()}, {"source", KIND}, {"target", code}, {"rewards", loot}};
    extra.erase("battle");
    extra.set("battle_seq", BattleLogic::record(battle, Battle::DEFENDER, home, notes).number());
}

// A ship that nobody can command is taken apart.
void bring_ship(Record extra, int64_t home) {
    Text id = extra.text("ship");
    if (FleetLogic::ship(id).empty()) {
        extra.erase("ship");
        return;
    }
    bool fits = FleetLogic::ship(id).cp <= FleetLogic::cp_free();
    if (fits) FleetLogic::add_ships(id);
    else DebrisLogic::add(home, FleetLogic::ship(id).cost);
    extra.set("ship_kept", fits);
}

void find_object(Record extra, const Goal& goal, const Text& key) {
    if (!extra.flag("anomaly")) return;
    extra.set("object", AncientLogic::spawn_object(goal.id + ":" + key.view(), goal.distance).copy());
}

void report(const Record& entry, const Result& result) {
    Record own = section(), last = result.saved();
    const Goal goal = Goal::of(entry.record("target"));
    const Text kind = "p3.exp.res." + result.kind;
    const double now = Clock::base_seconds();
    if (result.discovery) own.list("discoveries").append(Record{{"target", goal.code}, {"kind", goal.kind}, {"at", now}});
    last.set("target", entry.record("target").copy());
    last.set("ships", entry.record("ships").copy());
    last.set("at", now);
    own.set("last", last);
    own.add("done", 1);

    Sim::log_event("log.expedition_done",
                   {{"target", goal.code}, {"outcome", result.outcome}, {"outcome_tr", "fleet2.exp.outcome." + result.outcome}});
    Sim::log_event("log.expedition_result", {{"target", goal.code}, {"result", tr(kind)}, {"result_tr", kind}});
    Sim::state_changed("expeditions");
    Sim::state_changed("fleet");
}

void finish(const Orders::Done& done) {
    const Record entry = done.order;
    const Goal goal = Goal::of(entry.record("target"));
    Result result = roll(entry, done.key);
    int64_t home = entry.whole("system", GalaxyLogic::current_index());
    bool shielded = entry.flag("shield") || ShopLogic::vessa_shield_active();
    add_fuel_finds(result.loot, goal, done.key);
    if (shielded) spare(result.lost, result.damaged);

    Record back = settle_ships(entry.record("ships"), result.lost, result.damaged);
    if (result.kind != "pirates") result.loot = meet_hunters(home, back, result.loot, shielded, result.extra);
    pay(result.loot);
    book_battle(result.extra, home, goal.code, result.loot, shielded);
    DebrisLogic::add(home, result.extra.record("debris"));
    bring_ship(result.extra, home);
    find_object(result.extra, goal, done.key);
    report(entry, result);
}

const Orders trips({KIND}, "expeditions.active.#", finish);

// Takes the best ships of a role until enough are chosen.
int64_t choose(Record group, FleetLogic::Role role, int64_t wanted) {
    const auto& ships = FleetLogic::ships_of(role);
    int64_t chosen = 0;
    for (auto ship = ships.rbegin(); ship != ships.rend() && chosen < wanted; ++ship) {
        int64_t n = std::min(FleetLogic::active(ship->id), wanted - chosen);
        if (n > 0) group.set(ship->id, n);
        chosen += n;
    }
    return chosen;
}

}


std::vector<Flight> active() {
    std::vector<Flight> flights;
    for (auto [task, entry] : section().record("active")) {
        const Record trip = entry;
        flights.push_back({task, Goal::of(trip.record("target")), trip.record("ships"), trip.whole("system", -1), trip.real("started_at")});
    }
    return flights;
}

Record auto_group() {
    using enum FleetLogic::Role;
    Record group;
    if (choose(group, Recon, 1) == 0) choose(group, Scout, 1);
    choose(group, Transport, 2);
    int64_t agile = choose(group, Agile, 2);
    choose(group, Heavy, 2 - agile);
    return group;
}

Clock::Task send(int64_t index, const Record& group) {
    if (!check_send(index, group).empty()) return {};

    Record goal = section().list("targets").at(index).copy(), ships = clean(group);
    double seconds = duration_raw(index, ships), danger = risk(index, ships);
    int64_t home = GalaxyLogic::current_index();
    if (!FleetLogic::send_away(ships)) return {};

    if (FuelLogic::enabled())
        seconds *= FuelLogic::trip_pay("fleet", FuelLogic::expedition_units(seconds)).time_mult;
    Clock::Task task = trips.begin({KIND, seconds, {{"target", goal.text("id")}}},
                              Record{{"target", goal},
                                     {"ships", ships},
                                     {"risk", danger},
                                     {"started_at", 0.0},
                                     {"seconds", seconds},
                                     {"shield", ShopLogic::vessa_shield_active()},
                                     {"recon", recon_rank(ships)},
                                     {"system", home}});
    section().list("sent").append(goal.text("id"));
    Sim::state_changed("expeditions");
    return task;
}

Result roll(const Record& entry, const Text& key, const Text& forced) {
    const Goal goal = Goal::of(entry.record("target"));
    const Text lot = fmt("expedition_result:%d:%s:%s", Sim::seed(), goal.id, key);
    Trip trip{Random(lot), entry.record("ships"), goal.distance, band(goal.distance), {}};
    const Text drawn = pick_outcome(weights(goal.distance, trip.group), trip.random.real());
    trip.result.kind = forced.empty() ? drawn : forced;
    for (const Event& event : EVENTS)
        if (trip.result.kind == event.kind) event.happen(trip);
    trip.result.outcome = outcome_word(trip.result);
    return trip.result;
}

Record Result::saved() const {
    return {{"kind", kind},       {"outcome", outcome},     {"loot", loot},   {"lost", lost},
            {"damaged", damaged}, {"discovery", discovery}, {"extra", extra}};
}

std::optional<Report> last_report() {
    const Record last = section().record("last"), extra = last.record("extra");
    if (last.empty()) return {};
    return Report{Goal::of(last.record("target")), last.text("kind", "nothing"), last.text("outcome", "success"), last.record("loot"),
                  last.record("lost"), last.record("damaged"), extra.text("ship"), extra.flag("ship_kept"), extra.flag("win"),
                  extra.flag("escort"), last.flag("discovery"), extra.whole("battle_seq"), last.real("at", -1)};
}

List discoveries() { return section().list("discoveries"); }

}
