// What a battle leaves behind: in the fleet, in the wallet, in space, and in the books.
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/stats/StatsLogic.h"

namespace BattleLogic {

namespace {

Text outcome_for(const Record& result, Side side) {
    const Side victor = winner(result);
    return victor == Battle::NOBODY ? "draw" : victor == side ? "win" : "lose";
}

// Stacks such as a garrison have no place in the fleet.
Record own_ships(const Record& counts) {
    Record ships;
    for (auto [id, n] : counts)
        if (!FleetLogic::ship(id).empty()) ships.add(FleetLogic::canonical(id), n.whole());
    return ships;
}

Record ranks_hit(const Record& hits, const char* how) {
    Record ranks;
    for (auto [id, hit] : hits) ranks.set(FleetLogic::canonical(id), hit.record().list(how));
    return ranks;
}

void merge(Record into, const Record& extra) {
    for (auto [key, value] : extra) into.set(key, value.copy());
}

}


Side winner(const Record& battle) { return named(battle.text("winner"), Battle::NOBODY); }

void apply_result(const Record& result, Side side, int64_t system) {
    const Text own = word_of(side);
    Record destroyed = own_ships(result.record("destroyed").record(own));
    Record damaged = own_ships(result.record("damaged").record(own));
    Record hits = result.record("rank_hits").record(own);
    if (!destroyed.empty()) FleetLogic::remove_ships(destroyed, false, ranks_hit(hits, "destroyed"));
    if (!damaged.empty()) FleetLogic::damage_ships(damaged, false, ranks_hit(hits, "damaged"));

    if (outcome_for(result, side) == "win") {
        Record promotions = result.record("promotions").record(own), loot = result.record("loot");
        if (!promotions.empty()) FleetLogic::promote(promotions);
        if (!loot.empty()) MaterialsLogic::grant(loot);
    }
    Record debris = result.record("debris");
    if (system >= 0) DebrisLogic::add(system, debris.record("res"), debris.record("mat"));
    record(result, side, system);
    Sim::state_changed("fleet");
}

Record record(const Record& result, Side side, int64_t system, const Record& extra) {
    if (!Sim::started() || Sim::state().empty()) return {};

    const Text own = word_of(side);
    Record fleet = FleetLogic::section(), battle = result.copy();
    int64_t number = fleet.whole("battle_seq") + 1;
    merge(battle,
          {{"side", own}, {"player", own}, {"system", system}, {"at", Clock::base_seconds()}, {"seq", number}});
    merge(battle, extra);
    fleet.set("battle_seq", number);
    fleet.set("last_battle", battle);

    Text outcome = outcome_for(result, side);
    bool towed = !result.record("damaged").record(own).empty();
    Sim::log_event("log.battle_" + outcome, {{"repair_dispatch", towed}});
    if (outcome == "win") StatsLogic::note(StatsLogic::Counter::BattlesWon);
    if (outcome == "lose") StatsLogic::note(StatsLogic::Counter::BattlesLost);
    return battle;
}

void annotate_last(const Record& extra) {
    if (!Sim::started()) return;

    Record last = FleetLogic::section().record("last_battle");
    if (!last.empty()) merge(last, extra);
}

Record fight(const Record& enemy, Side as, int64_t seed, int64_t system) {
    Record own = FleetLogic::player_fleet();
    bool attacks = as == Battle::ATTACKER;
    Record result = resolve(attacks ? own : enemy, attacks ? enemy : own, player_terms(own, as), seed);
    apply_result(result, as, system);
    return result;
}

}
