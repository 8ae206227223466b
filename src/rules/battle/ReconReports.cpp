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

// Where the catalogue is silent.
const Record DEFAULTS{
    {"accuracy", Record{{"base", 0.3},
                        {"scout_gain", 0.3},
                        {"scout_decay", 0.6},
                        {"per_tier", 0.07},
                        {"tech_cap", 0.2},
                        {"counter_weight", 0.25},
                        {"floor", 0.15},
                        {"cap", 0.95}}},
    {"error", Record{{"max_rel", 0.6}}},
    {"loss", Record{{"base", 0.03},
                    {"threat_ref", 200},
                    {"threat_weight", 0.22},
                    {"counter_weight", 0.3},
                    {"per_tier", 0.03},
                    {"tech_cap", 0.1},
                    {"floor", 0.01},
                    {"cap", 0.6}}},
    {"ttl", Record{{"base_seconds", 2400}, {"per_tier", 600}}},
    {"rough", Record{{"noise", 0.3}, {"equal_high", 1.25}, {"equal_low", 0.8}}},
    {"counter",
     Record{{"exp_per_dist", 0.08}, {"base_per_level", 0.15}, {"mega", 0.4}, {"mega_core", 0.2}, {"cap", 0.85}}},
    {"flight",
     Record{{"base_seconds", 150}, {"per_dist", 75}, {"tier_cut", 0.08}, {"max_cut", 0.3}, {"min_seconds", 90}}},
    {"send", Record{{"min", 1}, {"max", 6}}},
};

double unit(const Text& s) { return double(fnv(s)) / 4294967296.0; }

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
        if (stack.missing()) lines.add(word_of(BattleLogic::line_of(key)), value.whole());
        else lines.add(stack.text("line", "light"), stack.whole("n", 1));
    }
    return lines;
}

}


Catalogue& catalogue() {
    static Catalogue file("data/recon.json");
    return file;
}

double setting(const char* part, const char* name) {
    return catalogue()().record(part).real(name, DEFAULTS.record(part).real(name));
}

int64_t fnv(const Text& s) { return fmix32(fnv1a32(s)); }


double accuracy_of(int64_t alive, int64_t tier, double tech, double counter) {
    if (alive <= 0) return 0;

    double unseen = 1;
    for (int64_t i = 0; i < alive; ++i) unseen *= setting("accuracy", "scout_decay");
    double accuracy = setting("accuracy", "base") + setting("accuracy", "scout_gain") * (1 - unseen) +
                      setting("accuracy", "per_tier") * double(std::max<int64_t>(tier, 0)) +
                      clamp(tech, 0.0, setting("accuracy", "tech_cap")) -
                      setting("accuracy", "counter_weight") * clamp(counter, 0.0, 1.0);
    return snapped(clamp(accuracy, setting("accuracy", "floor"), setting("accuracy", "cap")), STEP);
}

double rel_err(double accuracy) {
    return snapped(setting("error", "max_rel") * (1 - clamp(accuracy, 0.0, 1.0)), STEP);
}

double loss_chance(double power, double counter, int64_t tier, double stealth) {
    power = std::max(power, 0.0);
    double threat = power / (power + setting("loss", "threat_ref"));
    double chance = setting("loss", "base") + setting("loss", "threat_weight") * threat +
                    setting("loss", "counter_weight") * clamp(counter, 0.0, 1.0) -
                    setting("loss", "per_tier") * double(std::max<int64_t>(tier, 0)) -
                    clamp(stealth, 0.0, setting("loss", "tech_cap"));
    return snapped(clamp(chance, setting("loss", "floor"), setting("loss", "cap")), STEP);
}

int64_t roll_lost(const Text& key, int64_t n, double p) {
    int64_t lost = 0;
    for (int64_t i = 0; i < n; ++i) lost += unit(fmt("%s:%d", key, i)) < p;
    return lost;
}

double ttl_of(const Text& kind, int64_t tier) {
    double seconds = setting("ttl", "base_seconds") + setting("ttl", "per_tier") * double(std::max<int64_t>(tier, 0));
    return nearest(seconds * catalogue()().record("ttl").record("kind_mult").real(kind, 1));
}


Record scale_side(const Record& side, double k, double more) {
    Record scaled = side.copy();
    for (auto [key, value] : side) {
        if (Record stack = scaled.record(key); stack.missing()) scaled.set(key, ships(value.real() * k + more));
        else stack.set("n", ships(stack.real("n", 1) * k + more));
    }
    return scaled;
}

Battle::Guess rough_label(double ratio, const Text& tid, int64_t world) {
    double seen = ratio * (1 + noise(fmt("r:%d:%s", world, tid)) * setting("rough", "noise"));
    if (seen >= setting("rough", "equal_high")) return Battle::Guess::Weaker;
    return seen < setting("rough", "equal_low") ? Battle::Guess::Stronger : Battle::Guess::Even;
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
