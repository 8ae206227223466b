// Forecasts that know no more than the player: a rough word without a report, and odds with a margin with one.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/ExpeditionLogic.h"
#include "rules/battle/ReconLogic.h"
#include "rules/battle/recon_config.h"
#include "rules/core/Answers.h"
#include "rules/core/Sim.h"
#include "rules/factions/ThreatLogic.h"

#include <algorithm>

namespace ReconLogic {

namespace {

constexpr int64_t RUNS = 16;
constexpr size_t MAX_FORECASTS = 48;
constexpr double FEWEST = 0.2;                         // of an estimate, however bad it is
constexpr double MIN_ODDS = 0.03, MAX_ODDS = 0.97;
constexpr double STEP = 0.001;

Answers<Record>& known_forecasts() {
    static auto& known = *new Answers<Record>(MAX_FORECASTS);
    return known;
}

Record tagged(Record odds, const Text& tid, const Knowledge& known) {
    odds.set("tid", tid);
    odds.set("knowledge", known.scouted ? "recon" : "rough");
    odds.set("stale", known.stale);
    odds.set("accuracy", known.accuracy);
    odds.set("expires_in", known.left);
    odds.set("rel_err", known.rel_err);
    return odds;
}

Text rough_word(const Text& tid, double mine, double foe) {
    return rough_label(mine / std::max(foe, STEP), tid, Sim::seed());
}

Record rough_forecast(const Text& tid, const Record& target, const Record& mine) {
    Text kind = target.text("kind"), me = target.text("me", "attacker");
    Record odds{{"runs", 0}, {"me", me}, {"kind", kind}};
    if (mine.empty()) {
        odds.set("verdict", "no_fleet");
        odds.set("win_chance", 0.0);
        return odds;
    }
    bool defends = me == "defender";
    double own = BattleLogic::strength(mine, kind, defends),
           foe = BattleLogic::strength(target.record("side"), kind, !defends);
    odds.set("verdict", "unknown");
    odds.set("rough", rough_word(tid, own, foe));
    return odds;
}

struct Question {
    Text kind;
    bool defends;
    Record mine, opts;
    int64_t seed;

    Record ask(const Record& foe, int64_t runs) const {
        return defends ? BattleLogic::forecast(foe, mine, kind, opts, runs, seed)
                       : BattleLogic::forecast(mine, foe, kind, opts, runs, seed);
    }
};

// The margin is what comes out when the enemy is as strong, or as weak, as the report allows.
Record estimated_forecast(const Question& question, const Record& report, int64_t runs) {
    Record side = report.record("side"), odds = question.ask(side, runs);
    double error = report.real("rel_err"), low = odds.real("win_chance"), high = low;
    if (error > 0 && !(odds.get("verdict") == "no_fleet")) {
        int64_t fewer = std::min(cfg().whole("spread_runs", 12), runs);
        for (double scale : {1 + error, std::max(1 - error, FEWEST)}) {
            double chance = question.ask(scale_side(side, scale), fewer).real("win_chance");
            low = std::min(low, chance);
            high = std::max(high, chance);
        }
    }
    odds.set("win_low", snapped(low, STEP));
    odds.set("win_high", snapped(high, STEP));
    odds.set("recon_loot", report.record("loot").copy());
    odds.set("report_at", report.real("at"));
    return odds;
}

double odds_of(double mine, double foe) {
    double ratio = mine / std::max(foe, STEP);
    return snapped(clamp(ratio * ratio / (ratio * ratio + 1), MIN_ODDS, MAX_ODDS), STEP);
}

}


void forget_forecasts() { known_forecasts().forget(); }

Record forecast_for(const Text& tid, const Record& mine, const Record& opts, int64_t runs, int64_t seed) {
    Record target = truth(tid);
    if (!target.flag("ok") || target.text("kind") == "power") return {};

    const Knowledge known = knowledge(tid);
    if (!known.scouted) return tagged(rough_forecast(tid, target, mine), tid, known);

    Text key = fmt("%s|%s|%s|%s|%d|%d", tid, known.report.get("at"), canonical(mine), canonical(opts), runs, seed);
    Question question{target.text("kind"), target.text("me") == "defender", mine, opts, seed};
    Record odds = known_forecasts().get(key, [&] { return estimated_forecast(question, known.report, runs); });
    return tagged(odds.copy(), tid, known);
}

Record power_odds(const Text& tid, double my_power) {
    Record target = truth(tid);
    if (!target.flag("ok")) return {};

    const Knowledge known = knowledge(tid);
    Record odds{{"kind", "power"}};
    if (!known.scouted) {
        odds.set("rough", rough_word(tid, my_power, target.real("power")));
        return tagged(odds, tid, known);
    }
    double foe = known.report.real("power"), guess = std::max(foe, STEP), error = known.rel_err;
    odds.set("win_chance", odds_of(my_power, guess));
    odds.set("win_low", odds_of(my_power, guess * (1 + error)));
    odds.set("win_high", odds_of(my_power, guess * std::max(1 - error, FEWEST)));
    odds.set("power_foe", foe);
    return tagged(odds, tid, known);
}

Record pirate_forecast_known(const Text& target_id, const Record& group, int64_t distance) {
    Record plain = ExpeditionLogic::pirate_forecast(group, distance);
    if (plain.flag("escort") || plain.get("verdict") == "no_fleet") return plain;

    Record own = ExpeditionLogic::clean(group);
    Record odds = forecast_for("exp:" + target_id, own, ExpeditionLogic::pirate_opts(own), RUNS,
                               hash_text(fmt("pirates:%d", distance)));
    if (odds.empty()) return plain;
    odds.set("escort", false);
    return odds;
}

Record strike_forecast_known(const Text& fid, double fraction) {
    Record group = ThreatLogic::strike_group(fraction);
    Record odds = forecast_for("base:" + fid, group, BattleLogic::player_opts(group), RUNS, hash_text(fid));
    return odds.empty() ? ThreatLogic::strike_preview(fid, fraction) : odds;
}

}
