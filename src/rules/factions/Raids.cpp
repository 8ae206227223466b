// How raids are fought: the player's defence, the strength that answers it, ships, battle, loot and theft.
#include "base/numbers.h"
#include "base/random.h"
#include "base/rows.h"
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
#include "rules/research/ResearchLogic.h"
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

double to_tenth(double value) { return nearest(value * 10) / 10; }


Record steal(double share, bool spares) {
    Record stolen;
    const List kept = cfg().list("protected");
    for (Text id : cfg().list("stealable")) {
        if (kept.has(id)) continue;
        const double within_reach = Sim::get_resource(id) - (spares ? PirateLogic::safe_amount(id) : 0);
        const double amount = std::floor(std::max(within_reach, 0.0) * share);
        if (amount <= 0) continue;
        Sim::add_resource(id, -amount);
        stolen.set(id, amount);
    }
    return stolen;
}


void plunder(FactionLogic::PastRaid raid, double share, bool spares, const char* news) {
    raid.set("stolen", steal(share, spares));
    FactionLogic::tell(news, raid.faction(), {{"system", raid.system()}, {"pct", nearest_whole(share * 100)}});
}


bool fight(Place colony, const RaidPlan& plan, const Slot& slot, bool dock) {
    const int64_t seed = hash_value(List::of(Sim::seed(), slot.day, slot.number, colony.key()));
    Battle::Report result = BattleLogic::resolve(plan.fleet.stacks, plan.defenders,
                                         BattleLogic::player_opts(plan.defenders, Battle::DEFENDER, Battle::Kind::Siege), seed);
    const Battle::Side winner = result.winner();
    BattleLogic::apply_losses(dock ? PirateLogic::dock_result(result, Battle::DEFENDER) : result, Battle::DEFENDER);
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

    const double until = Clock::base_seconds() + cfg().real("retaliation_h", 24) * HOUR;
    ts().record("retal").set(id, Record{{"until", until}, {"R", r}, {"system", system}});
    ts().record("stats").add("won", 1);
    FactionLogic::tell("log.fac.raid_won", id, {{"system", system}, {"metal", raid.loot().whole("metal")}});
}

Record fleet_units() {
    Record units;
    for (const FleetLogic::Ship& ship : FleetLogic::ships())
        if (ship.power > 0 && FleetLogic::active(ship.id) > 0) units.set(ship.id, FleetLogic::active(ship.id));
    return units;
}

double colony_def(Place colony) {
    if (ColonyLogic::get_colony(colony).empty()) return 0;
    return (FactionLogic::colony_defense(colony) + StationLogic::defense(colony.system)) * defense_mult(colony.system);
}

int64_t pick_tier(const Band& band, double r, int64_t salt) {
    const int64_t among = band.highest_tier - band.lowest_tier + 1;
    int64_t tier = std::min(band.lowest_tier + FactionLogic::choice(among, salt, 55), MAX_TIER);
    while (tier > 1 && tier_power(tier) > r) --tier;
    return tier;
}

Record defender_side(Place colony, double at) {
    Record side = fleet_units();
    const double defense = garrison_def(colony, at);
    if (defense <= 0) return side;

    const double units = std::max(std::ceil(defense / GARRISON_UNIT), 1.0);
    side.set("garrison", Record{{"n", to_whole(units)}, {"atk", 0.0}, {"siege", 0.0}, {"def", defense / units},
                                {"hull", 4 * defense / units}, {"line", "heavy"}, {"loot", Record()}});
    return side;
}

// Who may come, as a band has it.
std::vector<Text> candidates(const Text& pool) {
    using FactionLogic::Kind;
    std::vector<Text> found = base_factions();
    std::erase_if(found, [&](const Text& id) {
        const Kind kind = FactionLogic::kind_of(id);
        if (pool == "pirate_skarn") return id != pool;
        if (pool == "pirate") return kind != Kind::Pirate;
        if (pool == "pirate+bio") return kind != Kind::Pirate && kind != Kind::Biomorph;
        return pool == "pirate+bio+cyb" && kind == Kind::None;
    });
    return found;
}

List lines_of(const Text& faction_id) {
    const List lines = cfg().record("lines").list(FactionLogic::faction(faction_id).tactics);
    return lines.empty() ? List::of("heavy") : lines;
}

}


// --- the player's defence

double defense_mult(int64_t system) { return VessaLogic::defense_mult(system) * (1 + ResearchLogic::effect("colony_def")); }


double garrison_def(Place colony, double at) {
    return colony_def(colony) + FactionLogic::merc_defense(at) + NativesLogic::ally_power();
}


double defense_power(Place colony, double at) {
    return force_defense >= 0 ? force_defense : FactionLogic::fleet_power() + garrison_def(colony, at) * DEF_TO_POWER;
}


Place best_colony() {
    Place best;
    double highest = -1;
    for (Place colony : ColonyLogic::keys())
        if (const double defense = colony_def(colony); defense > highest) {
            best = colony;
            highest = defense;
        }
    return best;
}


bool has_building(Place colony, const Text& building_id) {
    return ColonyLogic::colony(colony).count_built(building_id) > 0;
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


FleetLogic::Ship line_stats(const Text& line, int64_t tier) {
    const FleetLogic::Ship& ship = FleetLogic::ship(fmt("%s_%d", line, tier));
    const double q = tier_power(tier) / 10;
    return ship.empty() ? FleetLogic::Ship{.power = 10 * q, .atk = 12 * q, .siege = 8 * q, .def = 10 * q, .hull = 40 * q} : ship;
}


Raiders compose(const Text& faction_id, int64_t tier, double r) {
    const int64_t of = clamp<int64_t>(tier, 1, MAX_TIER), n = std::max<int64_t>(nearest_whole(r / tier_power(of)), 1);
    const List lines = lines_of(faction_id);
    const int64_t kinds = int64_t(lines.size()), first = kinds == 1 ? n : (n + kinds - 1) / kinds;

    Record stacks;
    for (int64_t i = 0; i < std::min<int64_t>(kinds, 2); ++i) {
        const int64_t ships = i == 0 ? first : n - first;
        if (ships <= 0) continue;
        const Text line = lines.at(i);
        const FleetLogic::Ship ship = line_stats(line, of);
        stacks.set(fmt("raid_%s_%d", line, of), Record{{"n", ships}, {"atk", ship.atk}, {"siege", ship.siege}, {"def", ship.def},
                                                       {"hull", ship.hull}, {"line", line}, {"loot", Record()}});
    }
    return {of, n, stacks};
}


// --- who raids whom

double quiet_left(const Text& faction_id) {
    return std::max(ts().record("quiet").real(faction_id) - Clock::base_seconds(), 0.0);
}


bool may_raid(const Text& faction_id, double at) {
    return FactionLogic::stance_of(faction_id, at) == FactionLogic::Stance::Hostile &&
           quiet_left(faction_id) <= std::max(at - Clock::base_seconds(), 0.0);
}


Text pick_faction(const Band& band, int64_t salt, double at) {
    std::vector<Text> willing = candidates(band.raiders);
    std::erase_if(willing, [at](const Text& id) { return !may_raid(id, at); });
    auto weight_of = [](const Text& id) { return std::max(FactionLogic::faction(id).weight, 0.1); };
    double total = 0;
    for (const Text& id : willing) total += weight_of(id);
    double x = FactionLogic::seeded(salt, 91) * total;
    Text picked;
    for (const Text& id : willing) {
        picked = id;
        x -= weight_of(id);
        if (x <= 0) break;
    }
    return picked;
}


static double rest_of(Place colony) {
    return ts().record("last_col").real(colony.key(), -INFINITY) + cfg().real("cooldown_h", 6) * HOUR;
}

Places eligible_colonies(bool ignore_cooldown, double at) {
    const double now = Clock::base_seconds(), when = std::max(at, now);
    Places eligible;
    if (ShopLogic::effect_remaining(ShopLogic::SHIELD_PLANET) > when - now) return eligible;
    for (Place colony : ColonyLogic::keys())
        if (ignore_cooldown || when >= rest_of(colony)) eligible.push_back(colony);
    return eligible;
}


double rest_until() {
    const Places colonies = eligible_colonies(true);
    double first = colonies.empty() ? Clock::base_seconds() : INFINITY;
    for (Place colony : colonies) first = std::min(first, rest_of(colony));
    return first;
}


Place pick_colony(int64_t salt, bool ignore_cooldown, double at) {
    const Places eligible = eligible_colonies(ignore_cooldown, at);
    return eligible.at(FactionLogic::choice(int64_t(eligible.size()), salt, 17));
}


// --- the raid itself

RaidPlan raid_plan(Place at, const Text& faction_id, const Slot& slot, const Terms& terms) {
    Record colony = ColonyLogic::get_colony(at);
    if (colony.empty() || faction_id.empty()) return {};

    const int64_t system = colony.whole("system", -1);
    const Band band = ThreatLogic::band(band_day(std::max<int64_t>(slot.day, 2)));
    const bool offline = offline_at(slot.at);
    const double p = defense_power(at, slot.at);
    double r = std::min(strength_from(p, band, FactionLogic::threat(system, slot.at), slot.elite, offline), terms.most);
    if (force_strength >= 0) r = force_strength;

    const double through = has_building(at, "shield_gen") ? r * SHIELD_SHARE : r;
    const int64_t tier = pick_tier(band, through, slot.salt());
    return {system, r, p, offline, compose(faction_id, tier, through), defender_side(at, slot.at)};
}


Record fire(Place colony, const Text& faction_id, const Slot& slot, const Terms& terms) {
    if (!Sim::started() || ColonyLogic::get_colony(colony).empty() || ShopLogic::shield_active(colony))
        return {};

    const Band band = ThreatLogic::band(band_day(std::max<int64_t>(slot.day, 2)));
    const Text id = faction_id.empty() ? pick_faction(band, slot.salt()) : faction_id;
    if (id.empty()) return {};

    const RaidPlan plan = raid_plan(colony, id, slot, terms);
    const double r = plan.strength, now = Clock::base_seconds();
    FactionLogic::PastRaid raid = Record{
        {"t", now}, {"system", plan.system}, {"colony", colony.key()}, {"faction", id}, {"won", false}, {"day", slot.day},
        {"strength", to_tenth(r)}, {"defense", to_tenth(plan.defense)}, {"tier", plan.fleet.tier}, {"n", plan.fleet.ships},
        {"offline", plan.offline}, {"elite", slot.elite}, {"stolen", Record()}, {"loot", Record()}};
    ts().record("last_col").set(colony.key(), now);
    ts().record("last_R").set(id, r);

    if (terms.evacuated) {
        plunder(raid, band.loss * PirateLogic::num("raid", "evac_loss", 0.35), terms.spares, "log.pirate.evac");
        raid.set("evac", true);
    } else {
        raid.set("won", fight(colony, plan, slot, terms.spares));
        if (raid.won()) win(raid, r);
        else {
            plunder(raid, band.loss, terms.spares, "log.fac.raid_lost");
            ts().record("stats").add("lost", 1);
        }
        BattleLogic::annotate_last({{"source", "raid"}, {"faction", id}, {"colony", colony.key()}, {"won", raid.won()},
                                    {"rewards", raid.loot().copy()}, {"stolen", raid.stolen().copy()}});
        FactionLogic::st().record("bounties").add(id, BOUNTY_PER_TIER * plan.fleet.tier);
    }
    push(FactionLogic::st().list("raids"), raid, FactionLogic::LOG_CAP);
    Sim::state_changed("factions");
    return raid;
}

}
