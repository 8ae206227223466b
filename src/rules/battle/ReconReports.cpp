// How much of the truth a report tells. Its errors are drawn from the target alone, so that sending more scouts after
// the first does not average them away.
#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"
#include "rules/battle/BattleLogic.h"
#include "rules/battle/recon_reports.h"
#include "rules/core/Clock.h"
#include "rules/fleet/FleetLogic.h"

#include <algorithm>

namespace ReconLogic {

namespace {

constexpr double STEP = 0.001;

constexpr double ACCURACY = 0.3, SCOUTS_ADD = 0.3, NEXT_SEES = 0.6, TIER_ADDS = 0.07, MOST_TECH = 0.2, COUNTER_COSTS = 0.25;
constexpr double LEAST_ACCURACY = 0.15, LARGEST_ERROR = 0.6;

// The chance that a scout is lost.
constexpr double LOSS = 0.03, HALF_THREAT = 200, THREAT_ADDS = 0.22, COUNTER_ADDS = 0.3, TIER_SAVES = 0.03, MOST_STEALTH = 0.1;
constexpr double LEAST_LOSS = 0.01, MOST_LOSS = 0.6;

constexpr double LIFETIME = 2400, LIFETIME_BY_TIER = 600;              // seconds
constexpr double GUESSWORK = 0.3, WEAKER_FROM = 1.25, STRONGER_BELOW = 0.8;

double unit(const Text& s) { return double(fmix32(fnv1a32(s))) / 4294967296.0; }

double noise(const Text& s) { return 2 * unit(s) - 1; }

int64_t ships(double estimate) { return std::max<int64_t>(nearest_whole(estimate), 1); }

List sorted_keys(const Record& side) {
    List keys;
    for (auto [key, value] : side) keys.append(key);
    keys.sort([](const Value& a, const Value& b) { return a.view() < b.view(); });
    return keys;
}

Record scaled_loot(const Record& loot, const Text& of, double rel) {
    Record guess;
    for (auto [id, amount] : loot)
        guess.set(id, snapped(amount.real() * (1 + noise(of + ":" + id.view()) * rel), 0.01));
    return guess;
}

Record estimate_side(const Text& tid, int64_t world, const Record& side, double rel) {
    Record guess;
    for (Text key : sorted_keys(side)) {
        double error = noise(fmt("n:%d:%s:%s", world, tid, key)) * rel;
        Value value = side.get(key);
        Record stack = value.record();
        if (stack.missing()) {
            if (value.whole() > 0) guess.set(key, ships(value.real() * (1 + error)));
        } else if (stack.whole("n", 1) > 0) {
            stack = stack.copy();
            stack.set("n", ships(stack.real("n", 1) * (1 + error)));
            stack.set("loot", scaled_loot(stack.record("loot"), fmt("sl:%d:%s:%s", world, tid, key), rel));
            guess.set(key, stack);
        }
    }
    return guess;
}

Record estimate_loot(const Text& tid, int64_t world, const Record& loot, double rel) {
    Record guess;
    for (auto [id, amount] : loot) {
        double seen = amount.real() * (1 + noise(fmt("l:%d:%s:%s", world, tid, id)) * rel);
        guess.set(id, to_whole(std::floor(std::max(seen, 0.0))));
    }
    return guess;
}

Record lines_of_side(const Record& side) {
    Record lines;
    for (auto [key, value] : side) {
        Record stack = value.record();
        if (stack.missing()) lines.add(word_of(FleetLogic::ship(key).line), value.whole());
        else lines.add(stack.text("line", "light"), stack.whole("n", 1));
    }
    return lines;
}

}


Catalogue& catalogue() {
    static Catalogue file("data/recon.json");
    return file;
}


double accuracy_of(int64_t alive, int64_t tier, double tech, double counter) {
    if (alive <= 0) return 0;

    double unseen = 1;
    for (int64_t i = 0; i < alive; ++i) unseen *= NEXT_SEES;
    double accuracy = ACCURACY + SCOUTS_ADD * (1 - unseen) + TIER_ADDS * double(tier) + std::min(tech, MOST_TECH) -
                      COUNTER_COSTS * counter;
    return snapped(clamp(accuracy, LEAST_ACCURACY, MOST_ACCURACY), STEP);
}

double rel_err(double accuracy) { return snapped(LARGEST_ERROR * (1 - accuracy), STEP); }

double loss_chance(double power, double counter, int64_t tier, double stealth) {
    double chance = LOSS + THREAT_ADDS * (power / (power + HALF_THREAT)) + COUNTER_ADDS * counter - TIER_SAVES * double(tier) -
                    std::min(stealth, MOST_STEALTH);
    return snapped(clamp(chance, LEAST_LOSS, MOST_LOSS), STEP);
}

int64_t roll_lost(const Text& key, int64_t n, double p) {
    int64_t lost = 0;
    for (int64_t i = 0; i < n; ++i) lost += unit(fmt("%s:%d", key, i)) < p;
    return lost;
}

double ttl_of(const Text& kind, int64_t tier) {
    return nearest((LIFETIME + LIFETIME_BY_TIER * double(tier)) * catalogue()().record("ttl").record("kind_mult").real(kind, 1));
}


Record scale_side(const Record& side, double k) {
    Record scaled = side.copy();
    for (auto [key, value] : side) {
        if (Record stack = scaled.record(key); stack.missing()) scaled.set(key, ships(value.real() * k));
        else stack.set("n", ships(stack.real("n", 1) * k));
    }
    return scaled;
}

Battle::Guess guess(double ratio, const Text& tid, int64_t world) {
    double seen = ratio * (1 + noise(fmt("r:%d:%s", world, tid)) * GUESSWORK);
    return seen >= WEAKER_FROM ? Battle::Guess::Weaker : seen < STRONGER_BELOW ? Battle::Guess::Stronger : Battle::Guess::Even;
}


Report build_report(const Text& tid, const Target& target, const Look& look) {
    double accuracy = accuracy_of(look.alive, look.tier, look.tech, target.counter), rel = rel_err(accuracy);
    Record side = estimate_side(tid, look.world, target.side, rel);
    double power = target.power * (1 + noise(fmt("p:%d:%s", look.world, tid)) * rel);
    if (!target.side.empty()) power = BattleLogic::strength(side, target.kind);
    return {{"v", 1},
            {"tid", tid},
            {"kind", target.counts_power ? Text("power") : word_of(target.kind)},
            {"at", look.at},
            {"ttl", look.ttl},
            {"expires_at", look.at + look.ttl},
            {"sent", look.sent},
            {"alive", look.alive},
            {"tier", look.tier},
            {"accuracy", accuracy},
            {"rel_err", rel},
            {"source", "local"},
            {"name", target.name},
            {"side", side},
            {"lines", lines_of_side(side)},
            {"loot", estimate_loot(tid, look.world, target.loot, rel)},
            {"power", snapped(power, 0.1)}};
}

double Report::left() const { return std::max(real("expires_at") - Clock::base_seconds(), 0.0); }

}
