// Pirate ships in battle, the repair dock that spares the player's losses, and ambushes on convoys.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/core/settlement.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/pirates/pirate_state.h"

namespace PirateLogic {

namespace {

constexpr int64_t MAX_TIER = 5;

// Stacks are named "raid_" or "pirate_" and the ship; the boss has a name of its own.
Record boss_stack(int64_t tier, double power) {
    const FleetLogic::Ship ship = ThreatLogic::line_stats("heavy", tier);
    const double scale = std::max(power / std::max(ship.power, 1.0), 1.0);
    return {{"n", 1}, {"line", "heavy"}, {"loot", Record()}, {"atk", ship.atk * scale}, {"siege", ship.siege * scale},
            {"def", ship.def * scale}, {"hull", ship.hull * scale}};
}


// Ranks of veterans move with their ships, from destroyed to damaged.
void spare_ranks(Record hits, int64_t kept_ships) {
    const std::optional<FleetLogic::Ranks> destroyed = FleetLogic::rank4(hits.get("destroyed"));
    if (!destroyed) return;

    const FleetLogic::Ranks kept = FleetLogic::apportion(kept_ships, *destroyed);
    FleetLogic::Ranks damaged = FleetLogic::rank4(hits.get("damaged")).value_or(FleetLogic::Ranks{});
    for (size_t rank = 0; rank < kept.size(); ++rank) damaged[rank] += (*destroyed)[rank] - kept[rank];
    hits.set("destroyed", FleetLogic::rank_list(kept));
    hits.set("damaged", FleetLogic::rank_list(damaged));
}


double sum_of(const Record& bag) {
    double sum = 0;
    for (auto [id, amount] : bag) sum += amount.real();
    return sum;
}


struct Hunters {
    Group group;
    LairState lair;
    int64_t system = 0;
    double power = 0;
};


bool fight_off(const Hunters& hunters, const Record& convoy) {
    Record pirates = lair_stacks(hunters.group.faction, hunters.lair.level(), hunters.power);
    const int64_t seed = hash_value(List::of(Sim::seed(), hunters.group.id, to_whole(Clock::base_seconds() / MINUTE)));
    const Battle::Report result = dock_result(
        BattleLogic::resolve(pirates, convoy, BattleLogic::player_opts(convoy, Battle::DEFENDER), seed), Battle::DEFENDER);
    BattleLogic::apply_result(result, Battle::DEFENDER, hunters.system);
    return result.winner() == Battle::DEFENDER;
}


Record take_cargo(const Hunters& hunters, Record cargo) {
    Record taken;
    for (auto [id, amount] : cargo) {
        const double share = std::floor(amount.real() * num("ambush", "loot_share", 0.5));
        taken.set(id, share);
        cargo.set(id, amount.real() - share);
        hunters.lair.hoard().add(id, share);
    }
    return taken;
}

}


Text ship_of(const Text& stack_key) {
    Text ship = text::replace(text::replace(stack_key, "pirate_", ""), "raid_", "");
    ship = text::replace(ship, "boss_", "heavy_");
    return FleetLogic::ship(ship).empty() ? Text("heavy_1") : ship;
}


Record lair_stacks(const Text& fid, int64_t lv, double power, double boss) {
    int64_t tier = clamp<int64_t>(1 + (std::max<int64_t>(lv, 1) - 1) / 2 + (boss > 0), 1, MAX_TIER);
    while (tier > 1 && ThreatLogic::tier_power(tier) > power) --tier;

    Record stacks;
    const ThreatLogic::Raiders fleet = ThreatLogic::compose(fid, tier, std::max(power * (1 - boss), 1.0));
    for (auto [key, stack] : fleet.stacks) stacks.set(text::replace(key, "raid_", "pirate_"), stack);
    if (boss > 0) {
        const int64_t above = std::min(tier + 1, MAX_TIER);
        stacks.set(fmt("pirate_boss_%d", above), boss_stack(above, power * boss));
    }
    return stacks;
}


Battle::Report dock_result(const Battle::Report& fought, Battle::Side side, double permanent_cap_percent) {
    const Battle::Report result = fought.copy();
    Record destroyed = result.destroyed(side);
    const double losses = sum_of(result.losses(side));
    int64_t allowance = to_whole(losses * permanent_cap_percent / 100);

    for (auto [id, count] : destroyed) {
        const int64_t kept = std::min(count.whole(), allowance), spared = count.whole() - kept;
        allowance -= kept;
        if (kept > 0)
            destroyed.set(id, kept);
        else
            destroyed.erase(id);
        if (spared > 0) result.damaged(side).add(id, spared);

        Record hits = result.rank_hits(side).record(id);
        if (!hits.missing()) spare_ranks(hits, kept);
    }
    return result;
}


Ambush ambush_on_return(int64_t home, const Record& back, const Record& loot, bool shielded) {
    if (!enabled || !Sim::started() || is_protected() || shielded || back.empty()) return {};
    if (sum_of(loot) < num("ambush", "min_cargo", 30)) return {};

    const Group group = group_def(hunter_at(home));
    if (group.empty()) return {};
    const Hunters hunters{group, lair_state(group.lair), home, group_power(group.id)};
    if (hunters.lair.cleared()) return {};

    Record bounty, taken, kept = loot.copy();
    const bool won = fight_off(hunters, back);
    if (won) {
        bounty.set("metal", std::floor(num("ambush", "bounty_metal", 90) * hunters.power / 10));
        Sim::add_resource("metal", bounty.real("metal"));
        kill_group(group.id, Clock::base_seconds() + num("groups", "respawn_min", 120) * MINUTE);
    } else
        taken = take_cargo(hunters, kept);

    const Text outcome = won ? "ambush_won" : "ambush_lost";
    count(outcome);
    BattleLogic::annotate_last({{"source", "ambush"}, {"faction", group.faction},
                                {won ? "rewards" : "stolen", (won ? bounty : taken).copy()}});
    note({{"kind", outcome}, {"system", home}, {"faction", group.faction}, {"taken", taken.copy()}});
    FactionLogic::tell("log.pirate." + outcome, group.faction, {{"system", home}});
    Sim::state_changed("pirates");
    return {true, won, taken, bounty, kept};
}

}
