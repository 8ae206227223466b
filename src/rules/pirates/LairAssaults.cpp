// Assaults on lairs: three stages, one run of them, and what is earned on the way.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/pirates/pirate_state.h"
#include "rules/research/AncientLogic.h"
#include "rules/shop/ShopLogic.h"

namespace PirateLogic {

namespace {

constexpr const char *PLAYER = "p:local", *MERCENARIES = "npc:mercs";      // who may share in an assault

// Players who fight together earn more.
double coop_mult(int64_t players) {
    return 1 + std::min(num("reward", "coop_bonus", 0.1) * double(players - 1), num("reward", "coop_bonus_cap", 0.5));
}


// The player's part of everything that a run has earned.
double claim_of(const Record& run) {
    const Record parts = shares(run.record("contrib"));
    return parts.empty() ? 1 : coop_mult(int64_t(parts.size())) * parts.real(PLAYER);
}


void add_up(Record bag, const Record& more) {
    for (auto [id, amount] : more) bag.add(id, amount);
}


Record paid_share(const Record& bag, double mult) {
    Record paid;
    for (auto [id, whole] : bag) {
        const double amount = std::floor(whole.real() * mult);
        paid.set(id, amount);
        if (amount <= 0) continue;
        Sim::add_resource(id, amount);
        if (AncientLogic::RARE.has(id)) AncientLogic::note(id, amount, "lair");
    }
    return paid;
}


Record pay_run(const Record& run, double keep) {
    return run.empty() ? Record() : paid_share(run.record("earned"), keep * claim_of(run));
}


Record start_run(LairState lair) {
    const double now = Clock::base_seconds();
    Record pirates = st();
    pirates.add("run_n", 1);
    lair.set("run", Record{{"stage", 0}, {"earned", Record()}, {"contrib", Record()}, {"last", now}, {"started", now},
                           {"n", pirates.whole("run_n")}, {"fights", 0}});
    return lair.run();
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
    if (double(level) < num("reward", "boss_item_min_level", 3) || !ShopLogic::exists(item)) return {};
    ShopLogic::add_item(item, 1);
    return {{"item:" + item, 1}};
}


void empty_lair(const Text& id, Record lair) {
    const double back_at = Clock::base_seconds() + num("lairs", "respawn_hours", 24) * HOUR;
    lair.set("hoard", Record());
    lair.set("run", Record());
    lair.set("cleared", true);
    lair.add("n_clear", 1);
    lair.set("respawn_at", back_at);
    for (const Text& gid : group_ids())
        if (group_def(gid).lair == id) kill_group(gid, back_at);
}


Record clear(const Text& id, const LairState& lair) {
    const int64_t level = lair.level();
    Record bag = pay_run(lair.run(), 1);
    add_up(bag, paid_share(lair.hoard(), claim_of(lair.run())));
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


Battle::Report fight_stage(const Text& id, const LairState& lair, const Side& side, const Record& group) {
    const Record run = lair.run();
    const int64_t seed = hash_value(List::of(Sim::seed(), id, lair.level(), lair.stage(), run.whole("n"), run.whole("fights")));
    const Battle::Terms terms = BattleLogic::player_opts(group, Battle::ATTACKER, side.kind);
    const Battle::Report result = dock_result(BattleLogic::resolve(group, side.stacks, terms, seed), Battle::ATTACKER);
    BattleLogic::apply_result(result, Battle::ATTACKER, lair_def(id).system);
    return result;
}


Record lose_run(const Text& id, LairState lair) {
    Record paid = pay_run(lair.run(), num("reward", "defeat_keep", 0.5));
    lair.set("run", Record());
    Sim::log_event("log.pirate.lair_lost", {{"system", lair_def(id).system}, {"level", lair.level()}});
    return paid;
}

Record stage_reward(int64_t lv, int64_t stage) {
    Record reward, rules = cfg().record("reward");
    const double k = (1 + num("reward", "level_step", 0.25) * double(lv - 1)) * num_at("reward", "stage_share", stage, 0.33);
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
    const LairState lair = lair_state(id);
    if (lair.empty()) return {};
    const int64_t s = clamp<int64_t>(stage, 0, STAGES - 1), level = lair.level();
    const double power = stage_power(level, s), boss = s == STAGES - 1 ? num("strength", "boss_share", 0.3) : 0;
    return {lair_stacks(lair_def(id).faction, level, power, boss), power,
            named(cfg().record("strength").list("stage_kind").at(s).text(), Battle::Kind::Space)};
}


// Who has done too little gets nothing.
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
    for (auto [id, share] : kept) shares.set(id, share.real() / kept_sum);
    return shares;
}


Siege lair_info(const Text& id) {
    const LairState lair = lair_state(id);
    const Record run = lair.run();
    if (lair.empty()) return {};

    Siege siege{lair_def(id), lair.level(), lair.stage(), lair.cleared(), !run.empty()};
    siege.hoard = lair.hoard().copy();
    if (siege.running) {
        siege.earned = run.record("earned").copy();
        siege.hold_left = std::max(run.real("last") + num("lairs", "hold_hours", 2) * HOUR - Clock::base_seconds(), 0.0);
    }
    if (siege.cleared) siege.respawn_left = std::max(lair.real("respawn_at") - Clock::base_seconds(), 0.0);
    else {
        siege.power = stage_side(id, siege.stage).power;
        siege.reward = rest_of_rewards(siege.level, siege.stage);
    }
    return siege;
}


// --- the assault

Text check_attack(const Text& id) {
    if (!Sim::started()) return "no_game";
    const LairState lair = lair_state(id);
    if (lair.empty()) return "unknown";
    if (lair.cleared()) return "cleared";
    if (GalaxyLogic::is_traveling()) return "travel";
    if (GalaxyLogic::current_index() != lair_def(id).system) return "away";
    return FleetLogic::strike_group().empty() ? "no_fleet" : "";
}


Battle::Forecast attack_forecast(const Text& id, bool known) {
    const LairState lair = lair_state(id);
    if (lair.empty() || lair.cleared()) return {};

    const int64_t stage = lair.stage();
    const Record group = FleetLogic::strike_group();
    const Side side = stage_side(id, stage);
    const Battle::Terms terms = BattleLogic::player_opts(group, Battle::ATTACKER, side.kind);
    const int64_t seed = hash_value(List::of(id, lair.level(), stage));
    Battle::Forecast odds;
    if (known) odds = ReconLogic::forecast_for("lair:" + id, group, terms, BattleLogic::RUNS, seed);
    return odds.empty() ? BattleLogic::forecast(group, side.stacks, terms, BattleLogic::RUNS, seed) : odds;
}


Record attack_stage(const Text& id, const Record& selected) {
    if (const Text code = check_attack(id); !code.empty()) return {{"ok", false}, {"error", code}};
    LairState lair = lair_state(id);
    Record run = lair.run().empty() ? start_run(lair) : lair.run();
    if (selected.empty()) return {{"ok", false}, {"error", "no_fleet"}};

    const int64_t stage = lair.stage(), level = lair.level();
    const Side side = stage_side(id, stage);
    const Battle::Report result = fight_stage(id, lair, side, selected);
    run.add("fights", 1);
    run.set("last", Clock::base_seconds());

    const Battle::Side winner = result.winner();
    const bool won = winner == Battle::ATTACKER, draw = winner == Battle::NOBODY, cleared = won && stage + 1 >= STAGES;
    credit(run, side.power * (1 - clamp(result.share_left(Battle::DEFENDER), 0.0, 1.0)), won);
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
    return {{"ok", true}, {"won", won}, {"draw", draw}, {"stage", stage}, {"cleared", cleared}, {"paid", paid}, {"battle", result.copy()}};
}


Record end_run(const Text& id, LairState lair, bool lapsed) {
    const Record run = lair.run();
    lair.set("run", Record());   // first: what is paid may make others look at the lair
    Record bag = pay_run(run, 1);
    const int64_t system = lair_def(id).system;
    Sim::log_event("log.pirate.lair_retreat", {{"system", system}, {"level", lair.level()}});
    note({{"kind", "retreat"}, {"system", system}, {"loot", bag.copy()}, {"lapse", lapsed}});
    Sim::state_changed("pirates");
    return bag;
}


Record retreat(const Text& id) {
    const LairState lair = lair_state(id);
    if (lair.run().empty()) return {};
    call_back_fleet(id);
    return end_run(id, lair, false);
}

}
