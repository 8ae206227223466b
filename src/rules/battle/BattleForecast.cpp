// What to expect of a battle: the same one, fought out many times over.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/battle_terms.h"

#include <algorithm>
#include <map>

namespace BattleLogic {

using namespace Battle;

namespace {

constexpr int64_t MAX_RUNS = 64;
constexpr int64_t SEED_STEP = 7919;                    // apart from each other for neighbouring seeds
constexpr double NO_FOE = 999;                         // how many times stronger one is than nobody
constexpr double BETTER = 0.0001;

struct Threshold {
    double from;
    const char* verdict;
};

constexpr Threshold VERDICTS[] = {{0.95, "crushing"}, {0.7, "favored"}, {0.4, "even"}, {0.1, "risky"}, {0, "hopeless"}};

// Sums over all runs, stack by stack.
struct Tally {
    std::vector<int64_t> lost, destroyed, towed, worst;

    explicit Tally(size_t stacks) : lost(stacks), destroyed(stacks), towed(stacks), worst(stacks) {}

    void add(const std::vector<Fate>& fates) {
        for (size_t i = 0; i < fates.size(); ++i) {
            lost[i] += fates[i].knocked_out;
            destroyed[i] += fates[i].destroyed;
            towed[i] += fates[i].towed;
            worst[i] = std::max(worst[i], fates[i].knocked_out);
        }
    }
};

Record mean_of(const Army& army, const std::vector<int64_t>& sums, int64_t runs) {
    Record mean;
    for (size_t i = 0; i < army.size(); ++i)
        if (sums[i] > 0) mean.set(army[i].key, double(sums[i]) / double(runs));
    return mean;
}

Record most_of(const Army& army, const std::vector<int64_t>& most) {
    Record worst;
    for (size_t i = 0; i < army.size(); ++i)
        if (most[i] > 0) worst.set(army[i].key, most[i]);
    return worst;
}

int64_t promoted(const std::vector<Fate>& fates) {
    int64_t n = 0;
    for (const Fate& fate : fates) n += fate.promoted[0] + fate.promoted[1] + fate.promoted[2];
    return n;
}

Record price_of(const Record& ships) {
    Record price, whole;
    for (auto [id, n] : ships)
        for (auto [resource, amount] : FleetLogic::ship(id).record("cost"))
            price.add(resource, amount.real() * n.real());
    for (auto [resource, amount] : price)
        if (int64_t units = to_whole(std::floor(amount.real())); units > 0) whole.set(resource, units);
    return whole;
}

Record line_shares(const Army& army, Battle::Kind kind, Side side) {
    Record shares;
    double total = 0;
    for (const Stack& stack : army) {
        double own = power({stack}, kind, side);
        shares.add(stack.line, own);
        total += own;
    }
    if (total <= 0) return {};
    for (auto [line, share] : shares) shares.set(line, snapped(share.real() / total, 0.001));
    return shares;
}

Text main_line(const Record& shares) {
    Text most;
    for (const char* line : LINES)
        if (shares.real(line) > shares.real(most)) most = line;
    return most;
}

// The line whose smallest ship trades best against such a mix. Light ships are no answer to anything.
Text counter_line(const Record& foe_shares, const Text& kind = "space") {
    Text best;
    double best_value = 0;
    Battle::Kind war = kind_of(kind);
    for (const char* line : {"agile", "lance", "heavy"}) {
        Army ship = muster({{Text(line) + "_1", 1}});
        if (ship.empty() || foe_shares.empty()) continue;

        double offence = 0, defence = 0;
        for (auto [other, share] : foe_shares) {
            offence += share.real() * counter(war, ATTACKER, line_index(line), line_index(other));
            defence += share.real() * counter(war, DEFENDER, line_index(other), line_index(line));
        }
        double value = Battle::fire(ship[0], war, ATTACKER) * toughness(ship[0], war, ATTACKER) * offence /
                       std::max(defence, 0.001);
        if (value <= best_value + BETTER) continue;
        best_value = value;
        best = line;
    }
    return best;
}

// Raiders are called "raid_heavy_2"; of machines the battle tells it; garrisons and leaders of pirates are heavy.
Text line_in(const Record& battle, const Text& key) {
    if (!FleetLogic::ship(key).empty()) return line_of(key);
    for (const Text& part : text::split(key, "_"))
        if (line_index(part) != OTHER) return part;
    return battle.text("line", "heavy");
}

Record compare(const Armies& armies, const Terms& terms, Side me) {
    Side foe = foe_of(me);
    double own = power(armies[me], terms.kind, me), other = power(armies[foe], terms.kind, foe);
    Record foe_lines = line_shares(armies[foe], terms.kind, foe);
    Text kind = KINDS[terms.kind == Battle::Kind::Siege];
    return {{"me", me == ATTACKER ? "attacker" : "defender"},
            {"kind", kind},
            {"power_me", snapped(own, 0.1)},
            {"power_foe", snapped(other, 0.1)},
            {"ratio", other > 0 ? snapped(own / std::max(other, 0.001), 0.001) : NO_FOE},
            {"my_lines", line_shares(armies[me], terms.kind, me)},
            {"foe_lines", foe_lines},
            {"foe_main", main_line(foe_lines)},
            {"advice", counter_line(foe_lines, kind)}};
}

void add_chances(Record odds, int64_t wins, int64_t draws, int64_t runs) {
    odds.set("win_chance", double(wins) / double(runs));
    odds.set("draw_chance", double(draws) / double(runs));
    odds.set("lose_chance", double(runs - wins - draws) / double(runs));
}

void play_out(Record odds, const Armies& armies, const Terms& terms, Side me, int64_t runs, int64_t seed) {
    const Army &mine = armies[me], &foes = armies[foe_of(me)];
    Tally own(mine.size()), kills(foes.size());
    int64_t wins = 0, draws = 0, rounds = 0, risen = 0;
    double left = 0;
    std::map<Text, double> loot;
    for (int64_t i = 0; i < runs; ++i) {
        Outcome outcome = Battle::fight(armies, terms, seed * SEED_STEP + i);
        draws += outcome.winner == NOBODY;
        rounds += int64_t(outcome.rounds.size());
        left += outcome.share_left[me];
        own.add(outcome.fates[me]);
        kills.add(outcome.fates[foe_of(me)]);
        if (outcome.winner != me) continue;

        ++wins;
        risen += promoted(outcome.fates[me]);
        for (const Goods& goods : loot_of(foes, outcome.fates[foe_of(me)])) loot[goods.id] += goods.amount;
    }

    Record gains, destroyed = mean_of(mine, own.destroyed, runs);
    for (const auto& [id, amount] : loot) gains.set(id, amount / double(runs));
    add_chances(odds, wins, draws, runs);
    odds.set("avg_rounds", double(rounds) / double(runs));
    odds.set("exp_left", snapped(left / double(runs), 0.0001));
    odds.set("exp_lost", mean_of(mine, own.lost, runs));
    odds.set("exp_destroyed", destroyed);
    odds.set("exp_damaged", mean_of(mine, own.towed, runs));
    odds.set("worst_lost", most_of(mine, own.worst));
    odds.set("exp_kills", mean_of(foes, kills.lost, runs));
    odds.set("risk_cost", price_of(destroyed));
    odds.set("exp_loot", gains);
    odds.set("exp_promoted", snapped(double(risen) / double(runs), 0.01));
    odds.set("verdict", verdict(double(wins) / double(runs)));
}

}


Record forecast(const Record& attacker, const Record& defender, const Text& kind, const Record& opts, int64_t runs,
                int64_t seed) {
    runs = clamp<int64_t>(runs, 1, MAX_RUNS);
    Armies armies = muster_both(attacker, defender, opts);
    Terms terms = terms_of(kind, opts);
    Side me = terms.player == DEFENDER ? DEFENDER : ATTACKER;

    Record odds = compare(armies, terms, me);
    odds.set("runs", runs);
    if (!armies[me].empty()) {
        play_out(odds, armies, terms, me, runs, seed);
        return odds;
    }
    bool lost = !armies[foe_of(me)].empty();
    add_chances(odds, 0, lost ? 0 : 1, 1);
    odds.set("verdict", "no_fleet");
    return odds;
}

Record simulate(const Record& attacker, const Record& defender, const Text& kind, int64_t runs, int64_t seed,
                const Record& opts) {
    runs = std::max<int64_t>(runs, 1);
    Armies armies = muster_both(attacker, defender, opts);
    Terms terms = terms_of(kind, opts);
    Tally attack(armies[ATTACKER].size()), defence(armies[DEFENDER].size());
    int64_t wins = 0, draws = 0, rounds = 0;
    for (int64_t i = 0; i < runs; ++i) {
        Outcome outcome = Battle::fight(armies, terms, seed * SEED_STEP + i);
        wins += outcome.winner == ATTACKER;
        draws += outcome.winner == NOBODY;
        rounds += int64_t(outcome.rounds.size());
        attack.add(outcome.fates[ATTACKER]);
        defence.add(outcome.fates[DEFENDER]);
    }
    return {{"win_chance", double(wins) / double(runs)},
            {"draw_chance", double(draws) / double(runs)},
            {"avg_rounds", double(rounds) / double(runs)},
            {"avg_losses", Record{{"attacker", mean_of(armies[ATTACKER], attack.lost, runs)},
                                  {"defender", mean_of(armies[DEFENDER], defence.lost, runs)}}}};
}

Lesson lesson(const Record& battle, const Text& foe_side) {
    Record shares;
    for (const char* fate : {"survivors", "losses"})
        for (auto [key, n] : battle.record(fate).record(foe_side))
            shares.add(line_in(battle, key), n.real());
    return {main_line(shares), counter_line(shares, battle.text("kind", "space"))};
}

Text verdict(double win_chance) {
    for (const Threshold& step : VERDICTS)
        if (win_chance >= step.from) return step.verdict;
    return "hopeless";
}

}
