// Assaults on lairs: three stages, one run of them, and what is earned on the way.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/pirates/pirate_state.h"
#include "rules/shop/ShopLogic.h"

namespace PirateLogic {

namespace {

constexpr const char* MERCENARIES = "npc:mercs";
constexpr int64_t FORECAST_RUNS = 16;

double coop_mult(int64_t players) {
    const double bonus = num("reward", "coop_bonus", 0.1) * double(std::max<int64_t>(players - 1, 0));
    return 1 + std::min(bonus, num("reward", "coop_bonus_cap", 0.5));
}

// The player's part of everything that a run has earned.
double claim_of(const Record& run) {
    Record parts = shares(run.record("contrib"));
    return coop_mult(std::max<int64_t>(int64_t(parts.size()), 1)) * (parts.empty() ? 1 : parts.real(PLAYER));
}


Record paid_share(const Record& bag, double mult) {
    Record paid;
    for (auto [id, amount] : bag) paid.set(id, std::floor(amount.real() * mult));
    grant(paid);
    return paid;
}


Record pay_run(const Record& run, double keep) {
    return run.empty() ? Record() : paid_share(run.record("earned"), keep * claim_of(run));
}


Record start_run(Record lair) {
    Record pirates = st();
    pirates.add("run_n", 1);
    lair.set("run", Record{{"stage", 0}, {"earned", Record()}, {"contrib", Record()}, {"last", now()}, {"started", now()},
                           {"n", pirates.whole("run_n")}, {"fights", 0}});
    return lair.record("run");
}


// Hired crews are written down, though they take no share.
double credit_of_mercenaries(double dealt) {
    const double power = FactionLogic::merc_defense() * ThreatLogic::DEF_TO_POWER;
    return power <= 0 ? 0 : dealt * power / std::max(FleetLogic::power() + power, 1.0) * 0.5;
}


void credit(const Record& run, double dealt, bool won) {
    Record contrib = run.record("contrib"), player = contrib.ensure_record(PLAYER);
    player.add("dealt", dealt);
    player.add("stages", won ? 1 : 0);
    player.set("npc", false);

    const double hired = credit_of_mercenaries(dealt);
    if (hired <= 0) return;
    Record crews = contrib.ensure_record(MERCENARIES);
    crews.add("dealt", hired);
    crews.add("stages", 0);
    crews.set("npc", true);
}


Record vantorium_trophy(const Text& id, int64_t clearings) {
    if (!FuelLogic::enabled()) return {};
    Random random(fmt("pirate_vantorium:%d:%s:%d", Sim::seed(), id, clearings));
    const double roll = random.real(), roll2 = random.real();
    const double amount = FuelLogic::trophy("pirate_log_chance", "pirate_log_amount", roll, roll2);
    const double kept = amount > 0 ? FuelLogic::grant_vantorium(amount) : 0;
    return kept > 0 ? Record{{"vantorium", kept}} : Record();
}


Record boss_item(int64_t level) {
    const Text item = cfg().record("reward").text("boss_item");
    if (double(level) < num("reward", "boss_item_min_level", 3) || item.empty() || !ShopLogic::exists(item)) return {};
    ShopLogic::add_item(item, 1);
    return {{"item:" + item, 1}};
}


void empty_lair(const Text& id, Record lair) {
    const double back_at = now() + num("lairs", "respawn_hours", 24) * HOUR;
    lair.set("hoard", Record());
    lair.set("run", Record());
    lair.set("cleared", true);
    lair.add("n_clear", 1);
    lair.set("respawn_at", back_at);
    for (const Text& gid : group_ids())
        if (group_def(gid).lair == id) kill_group(gid, back_at);
}


Record clear(const Text& id, Record lair) {
    Record run = lair.record("run");
    const int64_t level = lair.whole("lv");
    Record bag = pay_run(run, 1);
    add_up(bag, paid_share(lair.record("hoard"), claim_of(run)));
    add_up(bag, vantorium_trophy(id, lair.whole("n_clear")));
    add_up(bag, boss_item(level));
    empty_lair(id, lair);

    const auto [_, clan, system] = lair_def(id);
    FactionLogic::please_enemies(clan, 3);
    FactionLogic::add_rep(clan, -3);
    FactionLogic::note_kill(clan);
    count("cleared");
    note({{"kind", "cleared"}, {"system", system}, {"level", level}, {"loot", bag.copy()}});
    FactionLogic::tell("log.pirate.lair_cleared", clan, {{"system", system}, {"level", level}, {"metal", bag.whole("metal")}});
    return bag;
}


Record fight_stage(const Text& id, const Record& lair, const Record& run, const Side& side, const Record& group) {
    const int64_t seed = hash_value(List::of(Sim::seed(), id, lair.whole("lv"), run.whole("stage"),
                                             run.whole("n"), run.whole("fights")));
    Record result = BattleLogic::resolve(group, side.stacks, BattleLogic::player_terms(group, Battle::ATTACKER, side.kind), seed);
    result = dock_result(result, "attacker");
    BattleLogic::apply_result(result, Battle::ATTACKER, lair_def(id).system);
    return result;
}


Record lose_run(const Text& id, Record lair) {
    Record paid = pay_run(lair.record("run"), num("reward", "defeat_keep", 0.5));
    lair.set("run", Record());
    Sim::log_event("log.pirate.lair_lost", {{"system", lair_def(id).system}, {"level", lair.whole("lv")}});
    return paid;
}

Record stage_reward(int64_t lv, int64_t stage) {
    Record reward, rules = cfg().record("reward");
    const double k = (1 + num("reward", "level_step", 0.25) * double(std::max<int64_t>(lv, 1) - 1)) *
                     num_at("reward", "stage_share", stage, 0.33);
    for (auto [id, amount] : rules.record("base")) reward.set(id, std::floor(amount.real() * k));
    if (stage == STAGES - 1)
        for (auto [id, amount] : rules.record("boss_drop"))
            if (const double whole = std::floor(amount.real() * double(lv)); whole > 0) reward.add(id, whole);   // rare things
    return reward;
}

// What the whole lair still pays: nearly all of it waits in the last stage.
Record rest_of_rewards(int64_t lv, int64_t from) {
    Record rest;
    for (int64_t stage = from; stage < STAGES; ++stage) add_up(rest, stage_reward(lv, stage));
    return rest;
}

}


// --- what waits in a lair

Side stage_side(const Text& id, int64_t stage) {
    Record lair = lair_state(id);
    if (lair.empty()) return {};
    const int64_t s = clamp<int64_t>(stage, 0, STAGES - 1), level = lair.whole("lv");
    const double power = stage_power(level, s), boss = s == STAGES - 1 ? num("strength", "boss_share", 0.3) : 0;
    return {lair_stacks(lair_def(id).faction, level, power, boss), power,
            named(cfg().record("strength").list("stage_kind").at(s).text(), Battle::Kind::Space)};
}


Record shares(const Record& contrib) {
    Record kept, shares;
    double total = 0, kept_sum = 0;
    for (auto [id, part] : contrib)
        if (!part.record().flag("npc")) total += part.record().real("dealt");
    if (total <= 0) return shares;

    for (auto [id, part] : contrib) {
        const double share = part.record().real("dealt") / total;
        if (part.record().flag("npc") || share < num("reward", "min_share", 0.05)) continue;
        kept.set(id, share);
        kept_sum += share;
    }
    for (auto [id, share] : kept) shares.set(id, share.real() / std::max(kept_sum, 0.0001));
    return shares;
}


Siege lair_info(const Text& id) {
    const Record lair = lair_state(id), run = lair.record("run");
    if (lair.empty()) return {};

    Siege siege{lair_def(id), lair.whole("lv"), run.whole("stage"), lair.flag("cleared"), !run.empty()};
    siege.hoard = lair.record("hoard").copy();
    if (siege.running) {
        siege.earned = run.record("earned").copy();
        siege.hold_left = std::max(num("lairs", "hold_hours", 2) * HOUR - (now() - run.real("last")), 0.0);
    }
    if (siege.cleared) siege.respawn_left = std::max(lair.real("respawn_at") - now(), 0.0);
    else {
        siege.power = stage_side(id, siege.stage).power;
        siege.reward = rest_of_rewards(siege.level, siege.stage);
    }
    return siege;
}


// --- the assault

Text check_attack(const Text& id) {
    if (!Sim::started()) return "no_game";
    Record lair = lair_state(id);
    if (lair.empty()) return "unknown";
    if (lair.flag("cleared")) return "cleared";
    if (GalaxyLogic::is_traveling()) return "travel";
    if (GalaxyLogic::here() != lair_def(id).system) return "away";
    return ThreatLogic::strike_group(1).empty() ? "no_fleet" : "";
}


Battle::Forecast attack_forecast(const Text& id, bool known) {
    Record lair = lair_state(id);
    if (lair.empty() || lair.flag("cleared")) return {};

    const int64_t stage = lair.record("run").whole("stage");
    const Record group = ThreatLogic::strike_group(1);
    const Side side = stage_side(id, stage);
    const Battle::Terms terms = BattleLogic::player_terms(group, Battle::ATTACKER, side.kind);
    const int64_t seed = hash_value(List::of(id, lair.whole("lv"), stage));
    if (known) {
        register_recon("lair:" + id);
        Battle::Forecast seen = ReconLogic::forecast_for("lair:" + id, group, terms, FORECAST_RUNS, seed);
        if (!seen.empty()) return seen;
    }
    return BattleLogic::forecast(group, side.stacks, terms, FORECAST_RUNS, seed);
}


Record attack_stage(const Text& id) { return attack_stage(id, ThreatLogic::strike_group(1)); }


Record attack_stage(const Text& id, const Record& selected) {
    if (const Text code = check_attack(id); !code.empty()) return {{"ok", false}, {"error", code}};
    Record lair = lair_state(id), run = lair.record("run");
    if (run.empty()) run = start_run(lair);
    if (selected.empty()) return {{"ok", false}, {"error", "no_fleet"}};

    const int64_t stage = run.whole("stage"), level = lair.whole("lv");
    const Side side = stage_side(id, stage);
    Record result = fight_stage(id, lair, run, side, selected);
    run.add("fights", 1);
    run.set("last", now());

    const Battle::Side winner = BattleLogic::winner(result);
    const bool won = winner == Battle::ATTACKER, draw = winner == Battle::NOBODY, cleared = won && stage + 1 >= STAGES;
    credit(run, side.power * (1 - clamp(result.real("defender_left"), 0.0, 1.0)), won);
    BattleLogic::annotate_last({{"source", "lair"}, {"faction", lair_def(id).faction}, {"level", level}, {"stage", stage + 1}});

    Record paid;
    if (won) {
        Record reward = stage_reward(level, stage);
        add_up(run.record("earned"), reward);
        BattleLogic::annotate_last({{"rewards", reward}});
        run.set("stage", stage + 1);
        if (cleared) paid = clear(id, lair);
    } else if (!draw)
        paid = lose_run(id, lair);

    Sim::state_changed("pirates");
    return {{"ok", true},         {"won", won},   {"draw", draw},           {"stage", stage},
            {"cleared", cleared}, {"paid", paid}, {"battle", result.copy()}};
}


Record end_run(const Text& id, Record lair, bool lapsed) {
    Record run = lair.record("run");
    lair.set("run", Record());   // first: what is paid may make others look at the lair
    Record bag = pay_run(run, 1);
    const int64_t system = lair_def(id).system;
    Sim::log_event("log.pirate.lair_retreat", {{"system", system}, {"level", lair.whole("lv")}});
    note({{"kind", "retreat"}, {"system", system}, {"loot", bag.copy()}, {"lapse", lapsed}});
    Sim::state_changed("pirates");
    return bag;
}


Record retreat(const Text& id) {
    Record lair = lair_state(id);
    return lair.record("run").empty() ? Record() : end_run(id, lair, false);
}

}
