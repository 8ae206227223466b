// Battles between records: what the rest of the game sends into them, and what it gets back.
#include "rules/battle/BattleLogic.h"

#include "base/numbers.h"
#include "rules/battle/Battle.h"
#include "rules/core/Sim.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/ResearchLogic.h"

#include <algorithm>

namespace BattleLogic {

using namespace Battle;

namespace {

constexpr double RETREAT_DEFAULT = 0.5;
constexpr double STEP = 0.01;

Record two_sided(const Value& attacker, const Value& defender) {
    return {{"attacker", attacker}, {"defender", defender}};
}

// An Exchange holds what the shooter's own fire lost to the other side's shields, so the absorbed
// and hull values are taken crosswise: if the defender deals 100 and 30 are absorbed, the attacker
// gets 30 as "attacker_abs" and 70 as "attacker_hull". Damage, hull and shield left stay with
// their own side.
Record round_record(int64_t number, const std::array<Exchange, 2>& round) {
    auto two = [](double v) { return snapped(v, STEP); };
    const Exchange &attack = round[ATTACKER], &defence = round[DEFENDER];
    return {{"n", number},
            {"attacker_dmg", two(attack.dealt)},
            {"defender_dmg", two(defence.dealt)},
            {"attacker_hp", two(attack.hull)},
            {"defender_hp", two(defence.hull)},
            {"attacker_sh", two(attack.shield)},
            {"defender_sh", two(defence.shield)},
            {"attacker_abs", two(defence.absorbed)},
            {"defender_abs", two(attack.absorbed)},
            {"attacker_hull", two(std::max(defence.dealt - defence.absorbed, 0.0))},
            {"defender_hull", two(std::max(attack.dealt - attack.absorbed, 0.0))}};
}

Record shield_record(const Outcome& outcome, Side side) {
    return {{"max", snapped(outcome.shield_max[side], STEP)},
            {"left", snapped(outcome.shield_left[side], STEP)},
            {"absorbed", snapped(outcome.shield_absorbed[side], STEP)}};
}

// The loads come from loot_of() and sum_of(), already rounded down, so turning them into whole
// numbers loses nothing.
Record record_of(const Load& load) {
    Record amounts;
    for (const Goods& goods : load) amounts.set(goods.id, to_whole(goods.amount));
    return amounts;
}

// Everything that is told stack by stack.
struct SideReport {
    Record losses, survivors, damaged, destroyed, ranks, rank_hits, promotions;

    // Army and fates must come from the same fight, as they are matched by index.
    SideReport(const Army& army, const std::vector<Fate>& fates) {
        for (size_t i = 0; i < army.size(); ++i) add(army[i], fates[i]);
    }

private:
    void add(const Stack& stack, const Fate& fate) {
        // Zeros are not written, so a key missing from a list means none of that stack.
        auto note = [&](Record& list, int64_t n) { if (n > 0) list.set(stack.key, n); };
        note(losses, fate.knocked_out);
        note(survivors, fate.left);
        note(damaged, fate.towed);
        note(destroyed, fate.destroyed);
        // The ranks as they were when the battle began, before hits and promotions.
        if (stack.ranks) ranks.set(stack.key, FleetLogic::rank_list(*stack.ranks));
        // Written for catalogue ships even when their ranks are unknown; fate_of() then counted
        // them as the lowest.
        if (stack.in_catalogue && fate.knocked_out > 0)
            rank_hits.set(stack.key, Record{{"destroyed", FleetLogic::rank_list(fate.ranks_destroyed)},
                                            {"damaged", FleetLogic::rank_list(fate.ranks_towed)}});
        const auto& up = fate.promoted;
        if (up[0] + up[1] + up[2] > 0) promotions.set(stack.key, List::of(up[0], up[1], up[2]));
    }
};

}


Line line_of(const Text& ship) { return FleetLogic::ship(ship).line; }

// The side makes no difference here, because counter() ignores the shooter in space.
double counter_factor(Line line, Line against) { return counter(Battle::Kind::Space, ATTACKER, line, against); }

// Musters both sides, fights once and writes down the result. The seed goes into the report, but
// repeating the battle also takes the same fleets and terms.
Battle::Report resolve(const Record& attacker, const Record& defender, const Terms& terms, int64_t seed) {
    Armies armies = muster_both(attacker, defender, terms);
    Outcome outcome = fight(armies, terms, seed);

    List rounds;
    for (const auto& round : outcome.rounds) rounds.append(round_record(int64_t(rounds.size()) + 1, round));
    SideReport attack(armies[ATTACKER], outcome.fates[ATTACKER]), defence(armies[DEFENDER], outcome.fates[DEFENDER]);
    // Loot is what the loser's destroyed ships yield, so a draw brings none. Debris is left in any
    // case, from both sides.
    Side loser = outcome.winner == NOBODY ? NOBODY : foe_of(outcome.winner);
    return {{"kind", word_of(terms.kind)},
            {"seed", seed},
            {"rounds", rounds},
            {"winner", outcome.winner == NOBODY ? Text("draw") : word_of(outcome.winner)},
            {"losses", two_sided(attack.losses, defence.losses)},
            {"survivors", two_sided(attack.survivors, defence.survivors)},
            {"damaged", two_sided(attack.damaged, defence.damaged)},
            {"destroyed", two_sided(attack.destroyed, defence.destroyed)},
            {"ranks", two_sided(attack.ranks, defence.ranks)},
            {"rank_hits", two_sided(attack.rank_hits, defence.rank_hits)},
            {"promotions", two_sided(attack.promotions, defence.promotions)},
            {"loot", loser == NOBODY ? Record() : record_of(loot_of(armies[loser], outcome.fates[loser]))},
            {"debris", Record{{"res", record_of(sum_of(armies, outcome, &Stack::wreck))},
                              {"mat", record_of(sum_of(armies, outcome, &Stack::wreck_materials))}}},
            {"player", word_of(terms.player)},
            {"first_strike", word_of(terms.first_strike)},
            {"retreat", word_of(outcome.retreat)},
            {"spot", two_sided(outcome.spotters[ATTACKER], outcome.spotters[DEFENDER])},
            {"attacker_left", outcome.share_left[ATTACKER]},
            {"defender_left", outcome.share_left[DEFENDER]},
            {"shield", two_sided(shield_record(outcome, ATTACKER), shield_record(outcome, DEFENDER))}};
}


// Gathers what research and ranks add to the player's fleet. The terms apply to one side only, the
// one named here as player.
Terms player_opts(const Record& fleet, Side side, Battle::Kind kind) {
    Record ranks;
    if (Sim::started())
        for (auto [key, n] : fleet)
            if (FleetLogic::is_combat(key))
                ranks.set(FleetLogic::canonical(key), FleetLogic::rank_list(FleetLogic::ranks_active(key)));

    bool strikes_first = ResearchLogic::effect("first_strike") > 0 || FleetLogic::node_done("mil_tactics");
    double retreat = ResearchLogic::effect("auto_retreat");
    // An effect of 1 or more is a switch and not a share, so it turns into the default of 0.5; a
    // share such as 0.3 stays. The finished node gives the same default when research sets
    // nothing.
    if (retreat >= 1 || (retreat <= 0 && FleetLogic::node_done("cyb_shipmind"))) retreat = RETREAT_DEFAULT;
    // The attack bonuses multiply, and the 1 is taken off because strengthen() adds it again: 1.2
    // * 1.1 - 1 = 0.32. First strike goes to the player or to nobody, never to the foe.
    return {.kind = kind,
            .player = side,
            .first_strike = strikes_first ? side : NOBODY,
            .retreat = std::max(retreat, 0.0),
            .atk = (1 + ResearchLogic::effect("fleet_atk")) * PowerLogic::mult(PowerLogic::Attack) - 1,
            .hull = ResearchLogic::effect("fleet_hull"),
            .shield = ResearchLogic::effect("fleet_shield"),
            .ranks = ranks};
}

// Mustered with default terms and measured without shields, so it compares bare fleets and not
// what the player's bonuses make of them.
double strength(const Record& side, Battle::Kind kind, Side as) { return power(muster(side), kind, as, false); }

}
