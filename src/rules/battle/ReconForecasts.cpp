// Forecasts that know no more than the player: a rough word without a report, and odds with a margin with one.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/core/Answers.h"
#include "rules/core/Sim.h"
#include "rules/factions/ThreatLogic.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace ReconLogic {

using Battle::Forecast;

namespace {

constexpr int64_t RUNS_FOR_MARGIN = 12;
constexpr size_t MAX_FORECASTS = 48;
constexpr double FEWEST = 0.2;                         // of an estimate, however bad it is
constexpr double MIN_ODDS = 0.03, MAX_ODDS = 0.97;
constexpr double STEP = 0.001;

Answers<Forecast>& known_forecasts() {
    static auto& known = *new Answers<Forecast>(MAX_FORECASTS);
    return known;
}

Forecast tagged(Forecast odds, const Knowledge& known) {
    odds.scouted = known.scouted;
    odds.stale = known.stale;
    odds.accuracy = known.report.accuracy();
    odds.left = known.report.left();
    return odds;
}

Battle::Guess compared(const Text& tid, double mine, double foe) { return rough_label(mine / std::max(foe, STEP), tid, Sim::seed()); }

Forecast rough_forecast(const Text& tid, const Target& target, const Record& mine) {
    if (mine.empty()) return {.win = 0, .no_fleet = true};
    return {.guess = compared(tid, BattleLogic::strength(mine, target.kind, target.me),
                              BattleLogic::strength(target.side, target.kind, Battle::foe_of(target.me)))};
}

struct Question {
    Battle::Terms terms;
    bool defends;
    Record mine;
    int64_t seed;

    Forecast ask(const Record& foe, int64_t runs) const {
        return BattleLogic::forecast(defends ? foe : mine, defends ? mine : foe, terms, runs, seed);
    }
};

// Raids answer new defences, and behind the first line of a lair waits a stronger one.
double growth_since(const Report& report, const Target& target) {
    return report.true_power() > 0 ? target.power / report.true_power() : 1;
}

// The margin is what comes out when the enemy is as strong, or as weak, as the report allows. The error is a share of what is
// there, not of what was seen: one ship may have been two.
Forecast estimated_forecast(const Question& question, const Report& report, double growth, int64_t runs) {
    Forecast odds = question.ask(scale_side(report.side(), growth), runs);
    double error = report.rel_err(), low = odds.win, high = low;
    if (!odds.no_fleet) {
        for (auto [scale, more] : {std::pair{1 + error, error}, {std::max(1 - error, FEWEST), 0.0}}) {
            const Record seen = scale_side(report.side(), scale, more);
            double chance = question.ask(scale_side(seen, growth), std::min(RUNS_FOR_MARGIN, runs)).win;
            low = std::min(low, chance);
            high = std::max(high, chance);
        }
    }
    odds.win_low = snapped(low, STEP);
    odds.win_high = snapped(high, STEP);
    odds.seen_loot = report.loot().copy();
    return odds;
}

double odds_of(double mine, double foe) {
    double ratio = mine / std::max(foe, STEP);
    return snapped(clamp(ratio * ratio / (ratio * ratio + 1), MIN_ODDS, MAX_ODDS), STEP);
}

}


void forget_forecasts() { known_forecasts().forget(); }

Forecast forecast_for(const Text& tid, const Record& mine, const Battle::Terms& terms, int64_t runs, int64_t seed) {
    const Target target = truth(tid);
    if (!target.there || target.counts_power) return {};

    const Knowledge known = knowledge(tid);
    if (!known.scouted) return tagged(rough_forecast(tid, target, mine), known);

    Question question{terms, target.me == Battle::DEFENDER, mine, seed};
    question.terms.kind = target.kind;
    const double growth = growth_since(known.report, target);
    Text key = fmt("%s|%s|%s|%s|%s|%d|%d", tid, known.report.at(), growth, canonical(mine), question.terms.signature(), runs, seed);
    return tagged(known_forecasts().get(key, [&] { return estimated_forecast(question, known.report, growth, runs); }), known);
}

Forecast power_odds(const Text& tid, double my_power) {
    const Target target = truth(tid);
    Forecast odds{.power_me = my_power, .counts_power = true};
    if (!target.there) return odds;

    const Knowledge known = knowledge(tid);
    if (!known.scouted) {
        odds.guess = compared(tid, my_power, target.power);
        return tagged(odds, known);
    }
    odds.power_foe = known.report.power();
    double foe = std::max(odds.power_foe, STEP), error = known.report.rel_err();
    odds.win = odds_of(my_power, foe);
    odds.win_low = odds_of(my_power, foe * (1 + error));
    odds.win_high = odds_of(my_power, foe * std::max(1 - error, FEWEST));
    return tagged(odds, known);
}

Forecast pirate_forecast_known(const Text& target_id, const Record& group, int64_t distance) {
    Forecast plain = ExpeditionLogic::pirate_forecast(group, distance);
    if (plain.escort || plain.no_fleet) return plain;

    Record own = ExpeditionLogic::clean(group);
    const int64_t seed = hash_text(fmt("pirates:%d", distance));
    Forecast odds = forecast_for("exp:" + target_id, own, ExpeditionLogic::pirate_opts(own), BattleLogic::RUNS, seed);
    return odds.empty() ? plain : odds;
}

Forecast strike_forecast_known(const Text& fid) {
    Record group = FleetLogic::strike_group();
    Forecast odds = forecast_for("base:" + fid, group, BattleLogic::player_opts(group), BattleLogic::RUNS, hash_text(fid));
    return odds.empty() ? ThreatLogic::strike_preview(fid) : odds;
}

}
