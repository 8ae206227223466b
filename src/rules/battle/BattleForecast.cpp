// What to expect of a battle: the same one, fought out many times over.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/Battle.h"
#include "rules/battle/BattleLogic.h"

#include <algorithm>
#include <map>

using namespace Battle;

namespace {

constexpr int64_t MAX_RUNS = 64;
constexpr int64_t SEED_STEP = 7919;                    // apart from each other for neighbouring seeds
constexpr double BETTER = 0.0001;
constexpr double CHANCES[] = {0.1, 0.4, 0.7, 0.95};    // from which a battle is risky, even, favored and crushing

// Sums over all runs, stack by stack.
struct Tally {
    // One entry per stack, at the index of its fate. The worst is kept for each stack on its own,
    // so together they may describe a loss that no single run had.
    std::vector<int64_t> lost, destroyed, worst;

    explicit Tally(size_t stacks) : lost(stacks), destroyed(stacks), worst(stacks) {}

    void add(const std::vector<Fate>& fates) {
        for (size_t i = 0; i < fates.size(); ++i) {
            lost[i] += fates[i].knocked_out;
            destroyed[i] += fates[i].destroyed;
            worst[i] = std::max(worst[i], fates[i].knocked_out);
        }
    }
};

// Stacks without losses are left out. With runs at 1 the sums pass through unchanged, which
// play_out() uses for the worst case.
Record mean_of(const Army& army, const std::vector<int64_t>& sums, int64_t runs) {
    Record mean;
    for (size_t i = 0; i < army.size(); ++i)
        if (sums[i] > 0) mean.set(army[i].key, double(sums[i]) / double(runs));
    return mean;
}

int64_t promoted(const std::vector<Fate>& fates) {
    int64_t n = 0;
    for (const Fate& fate : fates) n += fate.promoted[0] + fate.promoted[1] + fate.promoted[2];
    return n;
}

// Takes fractions of ships, as means are, and rounds down only the total for each resource: half a
// ship at 100 metal costs 50.
Record price_of(const Record& ships) {
    Record price, whole;
    for (auto [id, n] : ships)
        for (auto [resource, amount] : FleetLogic::ship(id).cost)
            price.add(resource, amount.real() * n.real());
    for (auto [resource, amount] : price)
        if (int64_t units = to_whole(std::floor(amount.real())); units > 0) whole.set(resource, units);
    return whole;
}

// Weighs each stack by its power as if it fought alone. Shares are snapped, so they may miss 1 by
// a little; an army without power gives zeros throughout.
Mix mix_of(const Army& army, Battle::Kind kind, Side side) {
    Mix mix = {};
    double total = 0;
    for (const Stack& stack : army) {
        double own = power({stack}, kind, side);
        mix[stack.line] += own;
        total += own;
    }
    for (double& share : mix) share = total > 0 ? snapped(share / total, 0.001) : 0;
    return mix;
}

Line main_line(const Mix& mix) {
    // The search stops before OTHER, so that line is named only if the rest have nothing: 0.1
    // light beside 0.9 others still gives light. Ties go to the earlier line.
    auto most = std::max_element(mix.begin(), mix.begin() + OTHER);
    return *most > 0 ? Line(most - mix.begin()) : OTHER;
}

// The line whose smallest ship trades best against such a mix. Light ships are no answer to anything.
Line counter_line(const Mix& foes, Battle::Kind kind) {
    Line best = OTHER;
    double best_value = 0;
    for (Line line : {AGILE, LANCE, HEAVY}) {
        // One ship with default terms, so the advice does not depend on the player's bonuses.
        Army ship = muster({{word_of(line) + "_1", 1}});
        if (ship.empty()) continue;

        double offence = 0, defence = 0;
        for (size_t other = 0; other < foes.size(); ++other) {
            offence += foes[other] * counter(kind, ATTACKER, line, Line(other));
            defence += foes[other] * counter(kind, DEFENDER, Line(other), line);
        }
        // Against nothing but heavy ships in space, agile ones have offence 1.5 and defence 0.75,
        // which doubles their own worth, while lances have 0.75 and 1.5, which halves it. The
        // floor avoids dividing by zero for an empty mix.
        double value = Battle::fire(ship[0], kind, ATTACKER) * toughness(ship[0], kind, ATTACKER) * offence / std::max(defence, 0.001);
        // A near tie keeps the line tried earlier, so the order of the loop matters.
        if (value <= best_value + BETTER) continue;
        best_value = value;
        best = line;
    }
    return best;
}

// Raiders are called "raid_heavy_2"; of machines the battle tells it; garrisons and leaders of pirates are heavy.
Line line_in(const Report& battle, const Text& key) {
    // The catalogue goes first, so that the parts of a name are searched only for ships it does
    // not know.
    if (!FleetLogic::ship(key).empty()) return BattleLogic::line_of(key);
    for (const Text& part : text::split(key, "_"))
        if (Line line = named(part, OTHER); line != OTHER) return line;
    return named(battle.text("line"), HEAVY);
}

Forecast compare(const Armies& armies, Battle::Kind kind, Side me) {
    Side foe = foe_of(me);
    Forecast odds;
    odds.power_me = snapped(power(armies[me], kind, me), 0.1);
    odds.power_foe = snapped(power(armies[foe], kind, foe), 0.1);
    odds.foes = mix_of(armies[foe], kind, foe);
    odds.foe_main = main_line(odds.foes);
    odds.advice = counter_line(odds.foes, kind);
    return odds;
}

void play_out(Forecast& odds, const Armies& armies, const Terms& terms, Side me, int64_t runs, int64_t seed) {
    const Army &mine = armies[me], &foes = armies[foe_of(me)];
    Tally own(mine.size());
    int64_t wins = 0, draws = 0, rounds = 0, risen = 0;
    double left = 0;
    std::map<Text, double> loot;
    for (int64_t i = 0; i < runs; ++i) {
        // Runs of neighbouring seeds do not overlap: seed 1 uses 7919 to 7982 at most, seed 2
        // starts at 15838.
        Outcome outcome = Battle::fight(armies, terms, seed * SEED_STEP + i);
        draws += outcome.winner == NOBODY;
        rounds += int64_t(outcome.rounds.size());
        left += outcome.share_left[me];
        own.add(outcome.fates[me]);
        // Loot and promotions come from victories only but are divided by all runs below, so 100
        // metal won in half of them shows as 50.
        if (outcome.winner != me) continue;

        ++wins;
        risen += promoted(outcome.fates[me]);
        for (const Goods& goods : loot_of(foes, outcome.fates[foe_of(me)])) loot[goods.id] += goods.amount;
    }

    const double all = double(runs);
    odds.win = double(wins) / all;
    odds.draw = double(draws) / all;
    odds.lose = double(runs - wins - draws) / all;
    odds.rounds = double(rounds) / all;
    odds.hull_left = snapped(left / all, 0.0001);
    odds.lost = mean_of(mine, own.lost, runs);
    odds.worst_lost = mean_of(mine, own.worst, 1);
    // Only destroyed ships are priced; towed ones count in the losses but not here.
    odds.risk_cost = price_of(mean_of(mine, own.destroyed, runs));
    odds.promoted = snapped(double(risen) / all, 0.01);
    for (const auto& [id, amount] : loot) odds.loot.set(id, amount / all);
}

}


Verdict Forecast::verdict() const {
    if (no_fleet) return Verdict::NoFleet;
    // Counts the thresholds reached: a chance of 0.5 passes 0.1 and 0.4 and gives the third value
    // after NoFleet. CHANCES has to ascend in step with the order of Verdict.
    return Verdict(1 + std::count_if(std::begin(CHANCES), std::end(CHANCES), [this](double from) { return win >= from; }));
}


namespace BattleLogic {

Forecast forecast(const Record& attacker, const Record& defender, const Terms& terms, int64_t runs, int64_t seed) {
    Armies armies = muster_both(attacker, defender, terms);
    // Without a player the forecast is told from the attacker's side.
    Side me = terms.player == DEFENDER ? DEFENDER : ATTACKER;
    Forecast odds = compare(armies, terms.kind, me);
    if (!armies[me].empty()) {
        // At least one run, as play_out() divides by their number.
        play_out(odds, armies, terms, me, clamp<int64_t>(runs, 1, MAX_RUNS), seed);
        return odds;
    }
    // Without own ships nothing is fought: it is a sure draw if the foe has none either, otherwise
    // a sure loss.
    odds.no_fleet = true;
    odds.win = 0;
    odds.draw = armies[foe_of(me)].empty();
    odds.lose = 1 - odds.draw;
    return odds;
}

Lesson lesson(const Report& battle, Side foe) {
    // Survivors and losses together are all that the foe brought. These are counts of ships and
    // not shares, which does not matter to counter_line(), since it weighs offence against
    // defence.
    Mix ships = {};
    for (const Record& part : {battle.survivors(foe), battle.losses(foe)})
        for (auto [key, n] : part) ships[line_in(battle, key)] += n.real();
    return {main_line(ships), counter_line(ships, battle.kind())};
}

}
