/*
 * Learns from rewards what an action is worth in a situation and turns steady winners into habits.
 * update is the one way in: it corrects the value of a pair, its count and its running error, then
 * trims the store and reviews the habit of that situation. The readers build on this: expect
 * blends a pair's own value with that of similar situations, best_action compares options by it,
 * and habit falls back on a situation that is alike. q, n and pe share one key made of situation
 * and action, which clean keeps free of extra bars.
 */
#include "minds/CogLearning.h"

#include "minds/CogNeuro.h"
#include "minds/cog_tools.h"

#include "base/text.h"

#include <limits>

namespace CogLearning {

namespace {

using namespace cog;

constexpr int64_t HABIT_N = 10;                        // trials
constexpr double HABIT_PE = 0.12, HABIT_MIN_Q = 0.1, HABIT_MARGIN = 0.05;       // no surprises, worth it, clearly best
constexpr double HABIT_BREAK_PE = 0.4, HABIT_BREAK_GAP = 0.3;
constexpr double HABIT_GEN_SIM = 0.67;                 // so alike must another situation be
constexpr double PE_EMA = 0.2, UNKNOWN_PE = 0.5;
constexpr size_t MAX_KEYS = 160, MAX_HABITS = 48;
constexpr double NONE = -std::numeric_limits<double>::infinity();

// The bar separates the two halves of a key, so it may not occur inside a name. Names that agree
// in their first 64 characters become one.
Text clean(const Text& name) { return text::replace(text::cut(name, 0, 64), "|", "/"); }

Text pair_key(const Text& ctx, const Text& action) { return fmt("%s|%s", clean(ctx), clean(action)); }

struct Pair { Text ctx, action; };

Pair split_key(const Text& key) {
    const std::string_view whole = key;
    const size_t bar = whole.rfind('|');
    return bar == whole.npos ? Pair{key, {}} : Pair{whole.substr(0, bar), whole.substr(bar + 1)};
}


struct Ranking { Text best; double best_q = NONE, second_q = NONE; };

// Finds the best and second-best value of one situation, given in its cleaned form. Equal values
// go by the action's name, so the result does not hang on the order of the record. With a single
// action, second_q stays at minus infinity and any margin is met.
Ranking rank(const Record& values, const Text& ctx) {
    Ranking ranking;
    for (auto [key, value] : values) {
        const Pair pair = split_key(key);
        const double q = value.real();
        if (pair.ctx != ctx) continue;
        if (q > ranking.best_q || (q == ranking.best_q && pair.action < ranking.best))
            ranking = {pair.action, q, ranking.best_q};
        else
            ranking.second_q = std::max(ranking.second_q, q);
    }
    return ranking;
}

bool is_habit(const Record& learned, const Text& key) {
    const Pair pair = split_key(key);
    return learned.record("habit").has(pair.ctx) && learned.record("habit").text(pair.ctx) == pair.action;
}

// The least tried and least telling pair goes, never a habit.
void trim(Record learned) {
    Record values = learned.record("q"), trials = learned.record("n");
    // Trials decide first, the size of the value only between equal trials. A strongly negative
    // value is thus kept as long as a strongly positive one.
    auto weight = [&](const Text& key) { return std::pair(trials.whole(key), std::fabs(values.real(key))); };
    while (values.size() > MAX_KEYS) {
        Text victim;
        for (auto [key, value] : values)
            if (!is_habit(learned, key) && (victim.empty() || weight(key) < weight(victim))) victim = key;
        if (victim.empty()) return;
        // The three parts lose the key together; a leftover count or error would pass to the same
        // pair if it came back.
        for (const char* part : {"q", "n", "pe"}) learned.record(part).erase(victim);
    }
}

void refresh_habit(Record learned, const Text& ctx) {
    const Record values = learned.record("q"), errors = learned.record("pe");
    Record habits = learned.record("habit");
    const Ranking ranking = rank(values, ctx);
    if (ranking.best_q == NONE) return;

    if (habits.has(ctx)) {
        const Text key = fmt("%s|%s", ctx, habits.text(ctx));
        const double q = values.real(key);
        // Keeping a habit is easier than forming one, so it does not flicker. At 0.5 it survives a
        // rival at 0.75 and falls to one at 0.85, while a new habit must itself lead by 0.05.
        const bool pays = values.has(key) && q > 0 && errors.real(key, UNKNOWN_PE) <= HABIT_BREAK_PE &&
                          ranking.best_q - q <= HABIT_BREAK_GAP;
        if (pays) return;
        // A broken habit does not end the call; the best action may take its place at once if it
        // meets the stricter terms.
        habits.erase(ctx);
    }
    const Text key = fmt("%s|%s", ctx, ranking.best);
    // The error starts at 0.5 and loses a fifth with each trial that brings no surprise. It passes
    // below 0.12 after 7 of these, but 10 trials are needed all the same.
    const bool proven = learned.record("n").whole(key) >= HABIT_N && errors.real(key, UNKNOWN_PE) <= HABIT_PE;
    const bool best = ranking.best_q >= HABIT_MIN_Q && ranking.best_q - ranking.second_q >= HABIT_MARGIN;
    if (proven && best && habits.size() < MAX_HABITS) habits.set(ctx, ranking.best);
}


// What the same action has brought in situations like this.
struct Estimate { double value = 0, weight = 0; };

Estimate from_similar(const Record& learned, const Text& ctx, const Text& action) {
    const List tags = tags_of(ctx);
    double sum = 0, weights = 0;
    for (auto [key, value] : learned.record("q")) {
        const Pair pair = split_key(key);
        if (pair.action != clean(action) || pair.ctx == clean(ctx)) continue;
        // Situations count by likeness and by experience, with full weight from 3 trials on.
        // Sharing 2 of 4 tags after 3 trials weighs 0.5, after 1 trial about 0.17.
        const double weight = similarity(tags, tags_of(pair.ctx)) * std::min(1.0, learned.record("n").real(key) / 3);
        weights += weight;
        sum += weight * value.real();
    }
    return weights > 0 ? Estimate{sum / weights, weights} : Estimate();
}

}


Record ensure(Record agent) { return part(agent, "learn"); }

List tags_of(const Text& ctx) {
    List tags;
    // Commas and colons both separate, so "raid:night,base" gives three tags. Each is kept once,
    // as similarity counts them like members of a set.
    for (const Text& part : text::split(text::replace(clean(ctx), ",", ":"), ":"))
        if (Text tag = text::trim(part); !tag.empty() && !tags.has(tag)) tags.append(tag);
    return tags;
}

double similarity(const List& a, const List& b) {
    if (a.empty() || b.empty()) return 0;
    size_t shared = 0;
    for (const Value& tag : a) shared += b.has(tag);
    // Shared tags over all distinct tags: three and two tags with two in common give 2 / 3. The
    // lists must hold no duplicates, or the count goes wrong.
    return double(shared) / double(a.size() + b.size() - shared);
}


double update(Record agent, const Text& ctx, const Text& action, double reward, double rate, const Text& next_ctx, double gamma) {
    Record learned = ensure(agent), values = learned.record("q"), errors = learned.record("pe");
    const Text key = pair_key(ctx, action);
    // Read before the new value is stored, so a next situation equal to this one is judged by what
    // was known until now. One without known actions adds nothing.
    const double best_next = next_ctx.empty() ? NONE : rank(values, clean(next_ctx)).best_q;
    const double future = best_next == NONE ? 0 : unit(gamma) * best_next;
    // With 0.2 known, reward 1, gamma 0.9 and 0.5 as the best that may follow, the error is 1 +
    // 0.45 - 0.2 = 1.25, and a rate of 0.2 lifts the value to 0.45.
    const double before = values.real(key), error = both(reward) + future - before;

    values.set(key, clamp(before + unit(rate) * error, -2.0, 2.0));
    learned.record("n").add(key, 1);
    errors.set(key, lerp(errors.real(key, UNKNOWN_PE), std::fabs(error), PE_EMA));
    // Trimming comes first, so a pair that was just dropped cannot become a habit.
    trim(learned);
    refresh_habit(learned, clean(ctx));
    return error;
}

double value(const Record& agent, const Text& ctx, const Text& action) {
    return agent.record("learn").record("q").real(pair_key(ctx, action));
}

int64_t trials(const Record& agent, const Text& ctx, const Text& action) {
    return agent.record("learn").record("n").whole(pair_key(ctx, action));
}

double confidence(const Record& agent, const Text& ctx, const Text& action) {
    const double tried = double(trials(agent, ctx, action));
    // Three trials give 0.5, nine give 0.75.
    return tried / (tried + 3);
}

double expect(const Record& agent, const Text& ctx, const Text& action) {
    const double own = value(agent, ctx, action), tried = double(trials(agent, ctx, action));
    const Estimate similar = from_similar(agent.record("learn"), ctx, action);
    // Never tried here, so only similar situations speak, toned down while they weigh little: a
    // value of 0.8 with weight 0.5 counts as 0.4. Without any, the result is 0.
    if (tried <= 0) return similar.value * similar.weight / (similar.weight + 0.5);
    // Own experience takes over as it grows: after 2 trials it has half the say, so own 0.2 and
    // similar 0.8 give 0.5.
    return similar.weight <= 0 ? own : lerp(similar.value, own, tried / (tried + 2));
}


Text habit(const Record& agent, const Text& ctx) {
    const Record habits = agent.record("learn").record("habit");
    if (habits.has(clean(ctx))) return habits.text(clean(ctx));

    const List tags = tags_of(ctx);
    // Only without a habit for this very situation does a similar one count. Sorted names keep the
    // order of the search fixed.
    return habits.text(best_of(sorted_names(habits), HABIT_GEN_SIM - 2 * EQUAL,
                               [&](const Text& known) { return similarity(tags, tags_of(known)); }));
}

Text best_action(const Record& agent, const Text& ctx, const List& options) {
    Text best;
    double most = NONE;
    for (const Value& option : options) {
        const Text action = fmt("%s", option);
        const double worth = expect(agent, ctx, action);
        // On a tie the earlier option stays. An empty list gives an empty text.
        if (worth <= most) continue;
        best = action;
        most = worth;
    }
    return best;
}


double rate_from(const Record& agent, double base) {
    const double focus = CogNeuro::felt(agent, "acetylcholine"), drive = CogNeuro::felt(agent, "dopamine");
    // Levels of 0.5 for both leave the base as it is; at 1 and 1 a base of 0.2 becomes 0.308. The
    // lower bound keeps learning from stopping.
    return clamp(base * (0.6 + 0.8 * focus) * (0.9 + 0.2 * drive), 0.01, 1.0);
}

// A disappointment shows at half its size: an error of -0.6 gives -0.3, while 0.6 stays 0.6.
double dopamine_from_rpe(double rpe) { return clamp(or_zero(rpe) * (rpe < 0 ? 0.5 : 1), -1.0, 1.0); }

}
