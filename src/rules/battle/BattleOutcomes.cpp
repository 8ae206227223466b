// What a battle leaves behind: in the fleet, in the wallet, in space, and in the books.
#include "rules/battle/BattleLogic.h"
#include "rules/battle/DebrisLogic.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/factions/FactionLogic.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/materials/MaterialsLogic.h"
#include "rules/pirates/PirateLogic.h"
#include "rules/stats/StatsLogic.h"

#include "base/translate.h"

namespace BattleLogic {

namespace {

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


void apply_result(const Battle::Report& result, Side side, int64_t system) {
    Record destroyed = own_ships(result.destroyed(side)), damaged = own_ships(result.damaged(side)), hits = result.rank_hits(side);
    if (!destroyed.empty()) FleetLogic::remove_ships(destroyed, false, ranks_hit(hits, "destroyed"));
    if (!damaged.empty()) FleetLogic::damage_ships(damaged, false, ranks_hit(hits, "damaged"));

    if (result.winner() == side) {
        if (!result.promotions(side).empty()) FleetLogic::promote(result.promotions(side));
        if (!result.loot().empty()) MaterialsLogic::grant(result.loot());
    }
    if (system >= 0) DebrisLogic::add(system, result.debris().record("res"), result.debris().record("mat"));
    record(result, side, system);
    Sim::state_changed("fleet");
}

void apply_losses(const Battle::Report& result, Side side) { apply_result(result, side); }

Battle::Report fight(const Record& enemy, Side as, int64_t seed, int64_t system) {
    const Record own = FleetLogic::player_fleet();
    const bool attacks = as == Battle::ATTACKER;
    const Battle::Report result = resolve(attacks ? own : enemy, attacks ? enemy : own, player_opts(own, as), seed);
    apply_result(result, as, system);
    return result;
}

Battle::Report record(const Battle::Report& result, Side side, int64_t system, const Record& extra) {
    if (!Sim::started() || Sim::state().empty()) return {};

    const Text own = word_of(side);
    Record fleet = FleetLogic::section(), battle = result.copy();
    int64_t number = fleet.whole("battle_seq") + 1;
    merge(battle,
          {{"side", own}, {"player", own}, {"system", system}, {"at", Clock::base_seconds()}, {"seq", number}});
    merge(battle, extra);
    fleet.set("battle_seq", number);
    fleet.set("last_battle", battle);

    const Side winner = result.winner();
    Sim::log_event(winner == Battle::NOBODY ? "log.battle_draw" : winner == side ? "log.battle_win" : "log.battle_lose",
                   {{"repair_dispatch", !result.damaged(side).empty()}});
    if (winner != Battle::NOBODY) StatsLogic::note(winner == side ? StatsLogic::Counter::BattlesWon : StatsLogic::Counter::BattlesLost);
    return battle;
}

Battle::Report last() { return FleetLogic::section().record("last_battle"); }

void annotate_last(const Record& extra) {
    if (Record battle = last(); !battle.empty()) merge(battle, extra);
}

Text source_text(const Battle::Report& battle) {
    const Text source = battle.source(), faction = battle.faction();
    if (source.empty()) return {};

    const int64_t stage = battle.stage();
    const Text told = fill(tr("battle5.src." + source), {{"faction", faction.empty() ? Text() : FactionLogic::name_of(faction)},
                                                         {"target", tr(battle.target())},
                                                         {"level", battle.level()},
                                                         {"stage", stage}});
    const bool staged = source == "lair" && stage >= 1 && stage <= PirateLogic::STAGES;
    return staged ? told + " · " + tr(fmt("pirates.stage.%d", stage - 1)) : told;
}

}
