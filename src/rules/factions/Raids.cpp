// How raids are fought: the player's defence, the strength that answers it, ships, battle, loot and theft.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/natives/NativesLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/research/AncientLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/space/StationLogic.h"
#include "rules/vessa/VessaLogic.h"

#include <algorithm>

namespace ThreatLogic {

namespace {

constexpr int64_t MAX_TIER = 5;
constexpr double TIER_POWER[] = {10, 26, 70, 180, 480};   // where the fleet has no heavy ship of a tier
constexpr double GARRISON_UNIT = 15;                      // points of defence in one unit of a garrison
constexpr double SHIELD_SHARE = 0.7;                      // of a raid that gets through a shield dome
constexpr int64_t BOUNTY_PER_TIER = 15;

double now() { return Clock::base_seconds(); }


double to_tenth(double value) { return nearest(value * 10) / 10; }


Record steal(double share, bool safe) {
    Record stolen;
    List kept = cfg().list("protected");
    for (Text id : cfg().list("stealable")) {
        if (kept.has(id)) continue;
        const double within_reach = Sim::get_resource(id) - (safe ? PirateLogic::safe_amount(id) : 0);
        const double amount = std::floor(std::max(within_reach, 0.0) * share);
        if (amount <= 0) continue;
        Sim::add_resource(id, -amount);
        stolen.set(id, amount);
    }
    return stolen;
}


void keep(const Record& raid) {
    List raids = FactionLogic::st().list("raids");
    raids.append(raid);
    while (int64_t(raids.size()) > FactionLogic::LOG_CAP) raids.erase(0);
    Sim::state_changed("factions");
}


void evacuate(FactionLogic::PastRaid raid, const Band& band, bool safe) {
    const double share = band.loss * PirateLogic::num("raid", "evac_loss", 0.35);
    raid.set("stolen", steal(share, safe));
    raid.set("evac", true);
    FactionLogic::tell("log.pirate.evac", raid.faction(), {{"system", raid.system()}, {"pct", nearest_whole(share * 100)}});
}


bool fight(const Record& raid, const RaidPlan& plan, int64_t index, bool dock) {
    const Text colony = raid.text("colony");
    const int64_t seed = hash_value(List::of(Sim::seed(), raid.whole("day"), index, colony));
    Record result = BattleLogic::resolve(plan.fleet.stacks, plan.defenders,
                                         BattleLogic::player_terms(plan.defenders, Battle::DEFENDER, Battle::Kind::Siege), seed);
    const Battle::Side winner = BattleLogic::winner(result);
    BattleLogic::apply_result(dock ? PirateLogic::dock_result(result, "defender") : result, Battle::DEFENDER);
    return winner == Battle::DEFENDER || (winner == Battle::NOBODY && has_building(colony, "fortress"));
}


Record win_rewards(const Text& faction_id, double r, int64_t system) {
    const FactionLogic::Kind kind = FactionLogic::kind_of(faction_id);
    const double more = FactionLogic::loot_mult(faction_id);
    Record loot{{"metal", std::floor(8 * r * more)}, {"energy", std::floor(4 * r * more)}};
    if (kind == FactionLogic::Kind::Biomorph) loot.set("biomodule", std::floor(1 + r / 500));
    if (kind == FactionLogic::Kind::Cyborg) loot.set("ancient_knowledge", std::floor(r / 400));

    for (auto [id, amount] : loot) {
        if (amount.real() <= 0) continue;
        Sim::add_resource(id, amount.real());
        AncientLogic::note(id, amount.real(), "raid");
    }
    DebrisLogic::add(system, {{"metal", std::floor(1.5 * r)}});
    return loot;
}

void win(FactionLogic::PastRaid raid, double r) {
    const Text id = raid.faction();
    const int64_t system = raid.system();
    raid.set("loot", win_rewards(id, r, system));
    FactionLogic::please_enemies(id, 5);
    FactionLogic::add_rep(id, -2);
    FactionLogic::note_kill(id);

    ts().record("retal").set(
        id, Record{{"until", now() + cfg().real("retaliation_h", 24) * HOUR}, {"R", r}, {"system", system}});
    ts().record("stats").add("won", 1);
    FactionLogic::tell("log.fac.raid_won", id, {{"system", system}, {"metal", raid.record("loot").whole("metal")}});
}


void lose(FactionLogic::PastRaid raid, const Band& band, bool safe) {
    const double share = band.loss;
    raid.set("stolen", steal(share, safe));
    ts().record("stats").add("lost", 1);
    FactionLogic::tell("log.fac.raid_lost", raid.faction(), {{"system", raid.system()}, {"pct", nearest_whole(share * 100)}});
}

Record fleet_units() {
    Record units;
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (ship.power > 0 && FleetLogic::active(ship.id) > 0) units.set(ship.id, FleetLogic::active(ship.id));
    return units;
}

double colony_def(const Text& colony_key) {
    if (colony_key.empty()) return 0;
    const int64_t system = ColonyLogic::get_colony(colony_key).whole("system", -1);
    double defense = FactionLogic::colony_defense(colony_key);
    if (system >= 0) defense = (defense + StationLogic::defense(system)) * VessaLogic::defense_mult(system);
    return defense * (1 + effect("colony_def"));
}

int64_t pick_tier(const Band& band, double r, int64_t salt) {
    const int64_t among = band.highest_tier - band.lowest_tier + 1;
    int64_t tier = std::min(band.lowest_tier + FactionLogic::choice(among, salt, 55), MAX_TIER);
    while (tier > 1 && tier_power(tier) > r) --tier;
    return tier;
}

Record defender_side(const Text& colony_key) {
    Record side = fleet_units();
    const double defense = garrison_def(colony_key);
    if (defense <= 0) return side;

    const double units = std::max(std::ceil(defense / GARRISON_UNIT), 1.0);
    side.set("garrison", Record{{"n", to_whole(units)}, {"atk", 0.0}, {"siege", 0.0}, {"def", defense / units},
                                {"hull", 4 * defense / units}, {"line", "heavy"}, {"loot", Record()}});
    return side;
}

}


// --- the player's defence

double garrison_def(const Text& colony_key) {
    return colony_def(colony_key) + FactionLogic::merc_defense() + NativesLogic::ally_power();
}


double defense_power(const Text& colony_key) {
    return force_defense >= 0 ? force_defense : FactionLogic::fleet_power() + garrison_def(colony_key) * DEF_TO_POWER;
}


Text best_colony() {
    Text best;
    double highest = -1;
    for (Text colony : ColonyLogic::keys())
        if (const double defense = colony_def(colony); defense > highest) {
            best = colony;
            highest = defense;
        }
    return best;
}


bool has_building(const Text& colony_key, const Text& building_id) {
    return ColonyLogic::colony(colony_key).count(building_id) > 0;
}


// --- the raid's strength and ships

double strength_from(double p, const Band& band, double threat_mult, bool elite, bool offline) {
    if (band.calm) return 0;
    const double r = clamp(band.share * p * clamp(threat_mult, 0.8, 1.5), band.weakest, band.strongest);
    return r * (elite ? cfg().real("elite_mult", 1.5) : 1) * (offline ? cfg().real("offline_mult", 0.75) : 1);
}


double offline_hours() { return cfg().real("offline_h", 8); }


bool offline_at(double t) { return t - ts().real("seen_at", t) > offline_hours() * HOUR; }


double tier_power(int64_t tier) {
    const double power = FleetLogic::ship(fmt("heavy_%d", tier)).power;
    return power > 0 ? power : TIER_POWER[clamp<int64_t>(tier, 1, 5) - 1];
}


FleetLogic::Ship raider_ship(const Text& line, int64_t tier) {
    const FleetLogic::Ship& ship = FleetLogic::ship(fmt("%s_%d", line, tier));
    const double q = tier_power(tier) / 10;
    return ship.empty() ? FleetLogic::Ship{.power = 10 * q, .atk = 12 * q, .siege = 8 * q, .def = 10 * q, .hull = 40 * q} : ship;
}


List lines_of(const Text& faction_id) {
    List lines = cfg().record("lines").list(FactionLogic::faction(faction_id).text("temper", "brutal"));
    return lines.empty() ? List::of("heavy") : lines;
}


Raiders compose(const Text& faction_id, int64_t tier, double r) {
    const int64_t of = clamp<int64_t>(tier, 1, MAX_TIER), n = std::max<int64_t>(nearest_whole(r / tier_power(of)), 1);
    List lines = lines_of(faction_id);
    const int64_t kinds = int64_t(lines.size()), first = kinds == 1 ? n : (n + kinds - 1) / kinds;

    Record stacks;
    for (int64_t i = 0; i < std::min<int64_t>(kinds, 2); ++i) {
        const int64_t ships = i == 0 ? first : n - first;
        if (ships <= 0) continue;
        const Text line = lines.at(i);
        const FleetLogic::Ship ship = raider_ship(line, of);
        stacks.set(fmt("raid_%s_%d", line, of), Record{{"n", ships}, {"atk", ship.atk}, {"siege", ship.siege}, {"def", ship.def},
                                                       {"hull", ship.hull}, {"line", line}, {"loot", Record()}});
    }
    return {of, n, stacks};
}


// --- who raids whom

List candidates(const Text& pool) {
    auto allows = [&](const Record& faction) {
        const Text kind = faction.text("kind");
        if (pool == "pirate_skarn") return faction.text("id") == pool;
        if (pool == "pirate") return kind == "pirate";
        if (pool == "pirate+bio") return kind == "pirate" || kind == "biomorph";
        return pool != "pirate+bio+cyb" || kind == "pirate" || kind == "biomorph" || kind == "cyborg";
    };
    List found;
    for (Record faction : base_factions())
        if (allows(faction)) found.append(faction);
    return found;
}


double quiet_left(const Text& faction_id) { return std::max(ts().record("quiet").real(faction_id) - now(), 0.0); }


Text pick_faction(const Band& band, int64_t salt) {
    auto weight_of = [](const Record& faction) { return std::max(faction.real("weight", 1), 0.1); };
    List pool;
    double total = 0;
    for (Record faction : candidates(band.raiders)) {
        const Text id = faction.text("id");
        if (FactionLogic::stance_of(id) != FactionLogic::Stance::Hostile || quiet_left(id) > 0) continue;
        pool.append(faction);
        total += weight_of(faction);
    }
    double x = FactionLogic::seeded(salt, 91) * total;
    Text picked;
    for (Record faction : pool) {
        picked = faction.text("id");
        x -= weight_of(faction);
        if (x <= 0) break;
    }
    return picked;
}


static double rest_of(const Text& colony) {
    return ts().record("last_col").real(colony, -INFINITY) + cfg().real("cooldown_h", 6) * HOUR;
}

List eligible_colonies(bool ignore_cooldown, double at) {
    List eligible;
    for (Text colony : ColonyLogic::keys())
        if (!ShopLogic::shield_active(colony) && (ignore_cooldown || std::max(at, now()) >= rest_of(colony))) eligible.append(colony);
    return eligible;
}


double rest_until() {
    const List colonies = eligible_colonies(true);
    double first = colonies.empty() ? now() : INFINITY;
    for (Text colony : colonies) first = std::min(first, rest_of(colony));
    return first;
}


Text pick_colony(int64_t salt, bool ignore_cooldown, double at) {
    List eligible = eligible_colonies(ignore_cooldown, at);
    return eligible.at(FactionLogic::choice(int64_t(eligible.size()), salt, 17)).text();
}


// --- the raid itself

RaidPlan raid_plan(const Text& colony_key, const Text& faction_id, const Slot& slot, const Terms& terms) {
    Record colony = ColonyLogic::get_colony(colony_key);
    if (colony.empty() || faction_id.empty()) return {};

    const int64_t system = colony.whole("system", -1);
    const Band band = ThreatLogic::band(band_day(std::max<int64_t>(slot.day, 2)));
    const bool offline = offline_at(slot.at);
    const double p = defense_power(colony_key),
                 r = force_strength >= 0 ? force_strength
                                         : std::min(strength_from(p, band, FactionLogic::threat(system), slot.elite, offline), terms.most);

    const double through = has_building(colony_key, "shield_gen") ? r * SHIELD_SHARE : r;
    const int64_t tier = pick_tier(band, through, slot.salt());
    return {system, r, p, offline, compose(faction_id, tier, through), defender_side(colony_key)};
}


Record fire(const Text& colony_key, const Text& faction_id, const Slot& slot, const Terms& terms) {
    if (!Sim::started() || ColonyLogic::get_colony(colony_key).empty() || ShopLogic::shield_active(colony_key))
        return {};

    const Band band = ThreatLogic::band(band_day(std::max<int64_t>(slot.day, 2)));
    const Text id = faction_id.empty() ? pick_faction(band, slot.salt()) : faction_id;
    if (id.empty()) return {};

    const RaidPlan plan = raid_plan(colony_key, id, slot, terms);
    const double r = plan.strength;
    Record raid{{"t", now()}, {"system", plan.system}, {"colony", colony_key}, {"faction", id}, {"won", false},
                {"day", slot.day}, {"strength", to_tenth(r)}, {"defense", to_tenth(plan.defense)}, {"tier", plan.fleet.tier},
                {"n", plan.fleet.ships}, {"offline", plan.offline}, {"elite", slot.elite}, {"stolen", Record()},
                {"loot", Record()}};
    ts().record("last_col").set(colony_key, now());
    ts().record("last_R").set(id, r);

    if (terms.evacuated)
        evacuate(raid, band, terms.spares);
    else {
        raid.set("won", fight(raid, plan, slot.number, terms.spares));
        if (raid.flag("won"))
            win(raid, r);
        else
            lose(raid, band, terms.spares);
        BattleLogic::annotate_last({{"source", "raid"}, {"faction", id}, {"colony", colony_key}, {"won", raid.flag("won")},
                                    {"rewards", raid.record("loot").copy()}, {"stolen", raid.record("stolen").copy()}});
        FactionLogic::st().record("bounties").add(id, BOUNTY_PER_TIER * plan.fleet.tier);
    }
    keep(raid);
    return raid;
}

}
