/*
 * Scores each option from seven weighted sources, sorts the candidates strongest first and picks
 * one by habit, by a clear lead or by slower weighing. deliberate drives this: candidates, then
 * stakes, then choose, which calls think and attend only if neither shortcut applies. The order
 * that candidates returns is a precondition for choose, think and attend. State lives in the
 * character's own record: each decision leaves a trace and an entry in "ws", and reflect later
 * reads those entries to adjust coherence. prime, intuit_learn and sub_decay maintain two stores
 * that feed the scoring.
 */
#include "minds/CogWorkspace.h"

#include "minds/CogCuriosity.h"
#include "minds/CogNeuro.h"
#include "minds/CogRand.h"
#include "minds/cog_tools.h"

#include "base/text.h"

namespace CogWorkspace {

namespace {

using namespace cog;

constexpr size_t OPTIONS_MAX = 12, HIST_MAX = 16, TRACE_MAX = 8, PRIME_MAX = 32, INTUIT_MAX = 64;
constexpr double IGNITE = 0.55;                        // what it takes to come to attention
constexpr double STAKES_FAST = 0.3, STAKES_HABIT = 0.6, MARGIN_FAST = 0.12;
constexpr double DOUBT_BELOW = 0.45;
constexpr double PRIME_HALF_LIFE = 120, INTUIT_HALF_LIFE = 86400, FAINT = 0.01;

// The weights add up to 1, so sources between -1 and 1 move a strength by at most 1 from its start
// at 0.5. The ids must match the names that sources_of fills in.
constexpr struct { const char* id; double weight; } SOURCES[] = {
    {"drive", 0.35}, {"emo", 0.15}, {"habit", 0.2}, {"mem", 0.1}, {"intuit", 0.1}, {"prime", 0.05}, {"hive", 0.05}};

// A positive weight lets the feeling speak for options with that tag, a negative one against them.
// Fear at 0.5 takes 0.35 from a "risk" option and gives 0.4 to a "flee" one.
const Record& tag_emotions() {
    static const Record table = read_json(R"({
        "social": {"affection": 0.6, "joy": 0.4, "loneliness": 0.5, "fear": -0.2},
        "talk": {"affection": 0.4, "joy": 0.4, "loneliness": 0.5},
        "help": {"gratitude": 0.5, "affection": 0.4, "joy": 0.3},
        "explore": {"interest": 0.7, "boredom": 0.5, "awe": 0.3, "fear": -0.4},
        "risk": {"fear": -0.7, "anger": 0.3, "interest": 0.2, "calm": -0.2},
        "rest": {"calm": 0.6, "sadness": 0.2, "frustration": 0.3, "joy": -0.1},
        "fight": {"anger": 0.7, "fear": -0.5, "calm": -0.3},
        "flee": {"fear": 0.8, "calm": -0.3},
        "safe": {"fear": 0.5, "calm": 0.3}})");
    return table;
}


// Learned values, hunches and the hive are all looked up under this key, so a change of format
// would cut off what is already stored.
Text key_of(const Text& ctx, const Text& option) { return fmt("%s|%s", ctx, option); }

bool is_risky(const List& tags) { return tags.has("risk") || tags.has("irreversible") || tags.has("harm"); }

double persona_risk(const Record& agent) { return unit(agent.record("persona"), "risk", 0.5); }

// Both at 0.5 give 0.5; both at 1 give 0.5 + 0.3 + 0.2 = 1, and both at 0 give 0.
double focus_of(const Record& agent) {
    return unit(0.5 + 0.6 * (CogNeuro::felt(agent, "acetylcholine") - 0.5) + 0.4 * (CogNeuro::felt(agent, "noradrenaline") - 0.5));
}


// --- what speaks for an option

double by_drives(const Record& agent, const Option& option) {
    double sum = 0;
    // The lower a drive stands, the more a change to it counts: +0.4 is worth 0.42 at a level of
    // 0.2, but 0.1 at a level of 1. A drive the character lacks counts as 0.5.
    for (auto [drive, change] : option.effects) sum += change.real() * (1.25 - unit(agent.record("drives"), drive, 0.5));
    return both(sum);
}

double by_emotions(const Record& agent, const Option& option) {
    const Record felt = agent.record("emo").record("cur");
    double sum = 0;
    // Tags add up, so fear at 0.5 gives an option tagged "risk" and "fight" -0.35 - 0.25 = -0.6.
    // The sum can pass 1 with more tags, hence the clamp at the end.
    for (const Value& tag : option.tags)
        for (auto [emotion, weight] : tag_emotions().record(fmt("%s", tag))) sum += felt.real(emotion) * weight.real();
    return both(sum);
}

double by_habit(const Record& agent, const Text& ctx, const Option& option) {
    const Record learned = agent.record("learn");
    const bool usual = learned.record("habit").text(ctx) == option.id;
    // Being the usual choice outweighs what was learned: a habit with a learned value of -1 still
    // gets 0.3, while another option gets 0.7 at best.
    return both((usual ? 1 : 0) + 0.7 * both(learned.record("q"), key_of(ctx, option.id)));
}

double by_memory(const Record& agent, const Text& ctx, const Option& option) {
    double sum = 0;
    for (const char* store : {"stm", "ltm"})
        for (Record episode : agent.record("mem").list(store)) {
            // An episode without a context counts as one from the present context.
            const bool same = episode.text("action") == option.id && episode.text("ctx", ctx) == ctx;
            bool alike = false;
            for (const Value& tag : episode.list("tags")) alike |= option.tags.has(tag);
            const double weight = same ? 1.5 : alike ? 1 : 0;
            // An episode that doesn't say how it went counts as mildly good, 0.3, and one without
            // an importance as half important.
            sum += weight * unit(episode.real("imp", episode.real("importance", 0.5))) * both(episode, "val", 0.3);
        }
    // One episode of the same action with full importance and value gives 1.5 / 2 = 0.75; two of
    // them reach the limit of 1.
    return both(sum / 2);
}

// Takes the strongest single prime of the id and the tags, not their sum, so many tags give no
// advantage. A negative result becomes 0.
double by_prime(const Record& agent, const Option& option) {
    const Record primes = agent.record("sub").record("prime");
    double most = primes.real(option.id);
    for (const Value& tag : option.tags) most = std::max(most, primes.real(fmt("%s", tag)));
    return unit(most);
}

Record sources_of(const Record& agent, const Text& ctx, const Option& option, const Record& hive) {
    const Text key = key_of(ctx, option.id);
    return {{"drive", by_drives(agent, option)}, {"emo", by_emotions(agent, option)}, {"habit", by_habit(agent, ctx, option)},
            {"mem", by_memory(agent, ctx, option)}, {"intuit", both(agent.record("sub").record("intuit"), key)},
            {"prime", by_prime(agent, option)}, {"hive", both(hive.record("q"), key) * unit(agent, "link", 0.3)}};
}

// Best first. Values within EQUAL of each other are ordered by id, so rounding noise or the order
// of the options given doesn't decide between them.
template <class Strength> void sort_by(std::vector<Candidate>& all, Strength strength) {
    std::stable_sort(all.begin(), all.end(), [=](const Candidate& a, const Candidate& b) {
        const double lead = strength(a) - strength(b);
        return std::fabs(lead) > EQUAL ? lead > 0 : a.id < b.id;
    });
}


// --- how sure, and why

double confidence(const Record& agent, double best, double next, bool alone, const Record& sources) {
    // A smooth step over the lead: 0.5 at a lead of 0.08, about 0.35 at none. A lone option has no
    // rival to measure against and is given a lead of 0.2, about 0.72.
    const double margin = alone ? 0.2 : best - next, clear = 1 / (1 + steady::exp(-8 * (margin - 0.08)));
    int64_t speak = 0, favour = 0;
    for (auto [source, value] : sources) {
        // Sources weaker than 0.05 are silent; the agreement is the share of the others that are
        // in favour, such as 3 of 4.
        speak += std::fabs(value.real()) >= 0.05;
        favour += value.real() >= 0.05;
    }
    const double agreement = speak ? double(favour) / double(speak) : 0.5;
    // With a lead of 0.08, agreement of 0.75 and cortisol at 0.5 this is 0.3 + 0.3 = 0.6. Cortisol
    // at its extremes of 0 and 1 shifts it by 0.05 either way.
    return unit(0.6 * clear + 0.4 * agreement - 0.1 * (CogNeuro::felt(agent, "cortisol") - 0.5));
}

List reasons(const Record& sources) {
    std::vector<std::pair<Text, double>> parts;
    for (const auto& source : SOURCES) parts.emplace_back(source.id, sources.real(source.id) * source.weight);
    // Sorted with the sign, so what speaks against the option comes last. Habit at 0.9 gives 0.18
    // and goes before drive at 0.4, which gives 0.14.
    std::stable_sort(parts.begin(), parts.end(), [](const auto& a, const auto& b) {
        return std::fabs(a.second - b.second) > EQUAL ? a.second > b.second : a.first < b.first;
    });
    List names;
    for (size_t i = 0; i < 2; ++i)
        if (std::fabs(parts[i].second) > 1e-6) names.append(parts[i].first);
    return names;
}

Record log(Record agent, const Record& entry) {
    push(agent.ensure_list("trace"), entry, TRACE_MAX);
    return entry;
}


// --- the three ways

struct Choice {
    Candidate winner;
    const char* route = "";
    double conf = 0;
    // Filled by think alone; after a habit or a fast choice it stays empty, and so does "att" in
    // the trace.
    std::vector<Candidate> attended;
};

Choice by_route(const Record& agent, const Candidate& winner, const char* route, double next, bool alone) {
    return {winner, route, confidence(agent, winner.strength, next, alone, winner.src), {}};
}

Choice think(Record agent, const std::vector<Candidate>& all, const std::vector<Option>& options) {
    Choice choice{{}, "conscious", 0, attend(agent, all)};
    // At a persona risk and dopamine of 0.5 the penalty is 0.075. More dopamine lowers it, and a
    // persona risk of 1 removes it.
    const double caution = 0.15 * (1 - persona_risk(agent)) * (1 - 0.5 * (CogNeuro::felt(agent, "dopamine") - 0.5));
    // The running confidence is that of earlier decisions, as remember runs after the choice. The
    // less there was, the more curiosity counts: its factor is 1 at 0.5 and 1.5 at 0.
    const double lack = 1 - agent.record("ws").record("meta").real("conf", 0.5);
    // A copy, so that choice.attended keeps the order and scores of attention while these are
    // scored anew.
    std::vector<Candidate> weighed = choice.attended;
    for (Candidate& one : weighed) {
        const Option& option = options[one.idx];
        // The drive source is mapped from -1..1 to 0..1. A risky option with score 0.6, drive 0.5
        // and caution 0.075 gets 0.36 + 0.3 - 0.075 = 0.585 before the bonus.
        one.score = 0.6 * one.score + 0.4 * (0.5 + 0.5 * one.src.real("drive")) - (is_risky(option.tags) ? caution : 0) +
                    CogCuriosity::explore_bonus(agent, option.id, option.tags) * (0.5 + lack);
    }
    sort_by(weighed, [](const Candidate& one) { return one.score; });

    const bool alone = all.size() == 1;
    // When several were candidates but one came to attention, there is no second score; the lead
    // in strength over the runner-up then stands in for it. weighed[0] exists because attend
    // admits the first of a list that isn't empty.
    const double best = weighed[0].score, margin = all[0].strength - (alone ? 0 : all[1].strength);
    choice.winner = weighed[0];
    choice.conf = confidence(agent, best, weighed.size() > 1 ? weighed[1].score : best - margin, alone, weighed[0].src);
    return choice;
}

Choice choose(Record agent, const Text& ctx, const std::vector<Candidate>& all, const std::vector<Option>& options, double risk) {
    const Text usual = agent.record("learn").record("habit").text(ctx);
    const bool alone = all.size() == 1;
    const double second = alone ? 0 : all[1].strength;
    // The habit may stand anywhere in the list. If it isn't the strongest, it is measured against
    // the one that is, so its lead is zero or negative and the confidence falls.
    for (size_t i = 0; i < all.size() && !usual.empty() && risk < STAKES_HABIT; ++i)
        if (all[i].id == usual) return by_route(agent, all[i], "habit", i == 0 ? second : all[0].strength, alone);
    // Strengths of 0.70 and 0.61 are too close and go to think, even when little is at stake. A
    // lone option is compared with 0.
    if (risk < STAKES_FAST && all[0].strength - second >= MARGIN_FAST) return by_route(agent, all[0], "fast", second, alone);
    return think(agent, all, options);
}

void remember(Record agent, const Text& ctx, const Option& option, const Decision& decision, double now) {
    Record space = part(agent, "ws"), meta = space.record("meta");
    // Moves a fifth of the way: from 0.5 with a decision at 0.8 to 0.56.
    meta.set("conf", lerp(meta.real("conf"), decision.conf, 0.2));
    meta.add(decision.conscious ? "n_slow" : "n_fast", 1);
    // Effects and tags are copied, so the history shares nothing with the caller's options.
    // reflect reads "fx", "tags" and "conf" from here.
    push(space.list("hist"), Record{{"ctx", ctx}, {"pick", option.id}, {"conf", shown(decision.conf)}, {"fx", option.effects.copy()},
                                    {"tags", option.tags.copy()}}, HIST_MAX);
    space.set("last", Record{{"t", now}, {"pick", option.id}, {"conscious", decision.conscious}, {"conf", decision.conf}});
}

Record trace_of(const Text& ctx, const Decision& decision, const List& why, const std::vector<Candidate>& all, const Choice& choice,
                double now) {
    List strongest, attended;
    // Lists the three strongest by strength, before any weighing, so a habit that ranked fourth is
    // picked without appearing here.
    for (size_t i = 0; i < std::min<size_t>(all.size(), 3); ++i)
        strongest.append(Record{{"id", all[i].id}, {"s", shown(all[i].strength)}});
    for (const Candidate& one : choice.attended) attended.append(one.id);
    return {{"t", now}, {"level", decision.conscious ? "conscious" : "sub"}, {"ctx", ctx}, {"pick", decision.pick},
            {"conf", shown(decision.conf)}, {"stakes", shown(decision.stakes)}, {"why", why}, {"cands", strongest}, {"att", attended}};
}


// --- looking back

struct Past { Record net; double risky = 0, unsure = 0, count = 0; };

// Adds up effects per drive with their signs, so gains and losses cancel out. The callers divide
// by count, so the list must not be empty; reflect makes sure of three at least.
Past look_back(const List& decisions) {
    Past past;
    for (Record one : decisions) {
        for (auto [drive, change] : one.record("fx")) past.net.add(drive, change.real());
        past.risky += is_risky(one.list("tags"));
        past.unsure += one.real("conf", 1) < DOUBT_BELOW;
        ++past.count;
    }
    return past;
}

List contradictions_in(const Record& agent, const Past& past) {
    List found;
    // Sorted names keep the findings in the same order, however the net was filled.
    for (const Text& drive : sorted_names(past.net))
        if (unit(agent.record("drives"), drive) >= 0.6 && past.net.real(drive) < -0.2)
            found.append(Record{{"kind", "drive"}, {"id", drive}, {"net", shown(past.net.real(drive))}});
    // Works both ways: 12 risky choices of 16 at a persona risk of 0.2 give 0.55, and none at 0.9
    // gives -0.9. The default persona of 0.5 can't pass the limit.
    const double daring = past.risky / past.count - persona_risk(agent);
    if (std::fabs(daring) > 0.5) found.append(Record{{"kind", "persona"}, {"id", "risk"}, {"net", shown(daring)}});
    return found;
}

}


Decision deliberate(Record agent, const Text& ctx, const std::vector<Option>& options, double now, const Record& hive) {
    // Completes "ws" first, because think and remember read fields of it directly.
    Record space = part(agent, "ws");
    const std::vector<Candidate> all = candidates(agent, ctx, options, hive);
    Decision decision;
    // With nothing to choose from only a trace is left; history, counters and focus stay as they
    // were.
    if (all.empty()) {
        decision.trace = log(agent, {{"t", now}, {"level", "sub"}, {"ctx", ctx}, {"pick", ""}, {"why", List::of("empty")}});
        return decision;
    }

    decision.stakes = stakes(options);
    const Choice choice = choose(agent, ctx, all, options, decision.stakes);
    decision.pick = choice.winner.id;
    decision.conf = choice.conf;
    decision.conscious = choice.route == std::string_view("conscious");
    // Little at stake leaves no question behind, so a fast choice never raises doubt and a habit
    // does so from STAKES_FAST on.
    decision.doubt = decision.conf < DOUBT_BELOW && (decision.conscious || decision.stakes >= STAKES_FAST);
    // Only attend sets the focus; without this the one from an earlier conscious decision would
    // linger.
    if (!decision.conscious) space.set("focus", List());

    List why = List::of(choice.route);
    if (choice.route != std::string_view("habit"))
        for (const Value& reason : reasons(choice.winner.src)) why.append(reason);
    if (decision.doubt) {
        const CogCuriosity::Question question = CogCuriosity::gap_from_doubt(agent, ctx, 1 - decision.conf, now);
        decision.ask = {{"topic", question.topic}, {"key", question.key}};
        why.append("doubt");
    }
    decision.trace = log(agent, trace_of(ctx, decision, why, all, choice, now));
    // idx refers to the caller's options, not to the sorted candidates.
    const Option& chosen = options[choice.winner.idx];
    // Noted after the choice, so explore_bonus in think was asked before this pick was on record.
    CogCuriosity::note_choice(agent, chosen.id, chosen.tags, now);
    remember(agent, ctx, chosen, decision, now);
    return decision;
}

std::vector<Candidate> candidates(Record agent, const Text& ctx, const std::vector<Option>& options, const Record& hive) {
    std::vector<Candidate> all;
    // Options beyond OPTIONS_MAX are not scored and can't be picked, though stakes counts them.
    for (size_t i = 0; i < std::min(options.size(), OPTIONS_MAX); ++i) {
        const Record sources = sources_of(agent, ctx, options[i], hive);
        // Starts undecided: a drive of 0.4 and a habit of 1 lead to 0.5 + 0.14 + 0.2 = 0.84.
        double strength = 0.5;
        for (const auto& source : SOURCES) strength += source.weight * sources.real(source.id);
        all.push_back({options[i].id, i, unit(strength), sources});
    }
    sort_by(all, [](const Candidate& one) { return one.strength; });
    return all;
}

std::vector<Candidate> attend(Record agent, const std::vector<Candidate>& strongest_first) {
    // Noradrenaline lowers the threshold: 0.6 at 0, 0.5 at 1.
    const double focus = focus_of(agent), needed = IGNITE - 0.1 * (CogNeuro::felt(agent, "noradrenaline") - 0.5);
    std::vector<Candidate> all = strongest_first, attended;
    for (Candidate& one : all) {
        // The noise depends on the id and the character's whole-number time, so asking again at
        // the same time gives the same result.
        const double noise = CogRand::hashf(fmt("attn|%s|%d", one.id, to_whole(agent.real("t")))) - 0.5;
        // Focus dampens the noise and lifts or lowers all alike, which moves them against the
        // threshold rather than against each other.
        one.score = unit(one.strength + noise * 0.04 * (1.5 - focus) + 0.1 * (focus - 0.5));
    }
    sort_by(all, [](const Candidate& one) { return one.score; });

    List ids;
    for (Candidate& one : all) {
        if (attended.size() >= capacity(agent)) break;
        // At a first score of 0.8, one at 0.6 drops to 0.57 and still passes 0.55, while one at
        // 0.58 drops to 0.547 and doesn't.
        if (!attended.empty()) one.score -= 0.15 * (all[0].score - one.score);       // the first one drowns out the others
        one.ignited = one.score >= needed;
        // The first is admitted even below the threshold, with ignited false, so think has
        // something to weigh.
        if (!attended.empty() && !one.ignited) continue;
        attended.push_back(one);
        ids.append(one.id);
    }
    part(agent, "ws").set("focus", ids);
    return attended;
}

size_t capacity(const Record& agent) { return CogNeuro::felt(agent, "cortisol") > 0.8 ? 2 : 3; }

// Takes the option with the largest total change, gains and losses alike: 0.2 and -0.15 give 0.42,
// and 0.72 if any option is risky. A risky tag alone gives 0.3, which already rules out the fast
// route for all options.
double stakes(const std::vector<Option>& options) {
    double worst = 0;
    bool risky = false;
    for (const Option& option : options) {
        double sum = 0;
        for (auto [drive, change] : option.effects) sum += std::fabs(change.real());
        worst = std::max(worst, sum);
        risky |= is_risky(option.tags);
    }
    return unit(worst * 1.2 + (risky ? 0.3 : 0));
}


Reflection reflect(Record agent, double now) {
    Record space = part(agent, "ws"), state = agent.ensure_record("l0");
    const double coherence = state.real("coh", 0.8);
    Record trace{{"t", now}, {"level", "reflect"}, {"ctx", "self"}, {"pick", ""}};
    if (space.list("hist").size() < 3) {
        trace.set("why", List::of("too_little_history"));
        return {{}, coherence, coherence, log(agent, trace)};
    }

    const Past past = look_back(space.list("hist"));
    const List contradictions = contradictions_in(agent, past);
    // One contradiction and 4 unsure decisions of 16 give 1 - 0.2 - 0.05 = 0.75. Coherence then
    // goes a quarter of the way, from 0.8 to 0.7875.
    const double target = unit(1 - 0.2 * double(contradictions.size()) - 0.2 * past.unsure / past.count);
    state.set("coh", unit(lerp(coherence, target, 0.25)));
    trace.set("why", List::of(fmt("contradictions:%d", contradictions.size())));
    trace.set("conf", shown(space.record("meta").real("conf")));
    return {contradictions, target, state.real("coh"), log(agent, trace)};
}


void prime(Record agent, const Text& key, double amount) {
    Record primes = part(agent, "sub").record("prime");
    primes.set(key, unit(primes.real(key) + or_zero(amount)));
    // A new key goes straight away again if it is the weakest in a full store.
    keep_best(primes, PRIME_MAX, [](const Text&, const Value& one) { return one.real(); });
}

void intuit_learn(Record agent, const Text& ctx, const Text& option, double outcome) {
    Record hunches = part(agent, "sub").record("intuit");
    const Text key = key_of(ctx, option);
    // Moves 15% towards the outcome: two outcomes of 1 take a new hunch to 0.15 and then to
    // 0.2775.
    hunches.set(key, both(lerp(hunches.real(key), both(outcome), 0.15)));
    // Ranked by size without the sign, so strong bad hunches are kept like strong good ones.
    keep_best(hunches, INTUIT_MAX, [](const Text&, const Value& one) { return std::fabs(one.real()); });
}

void sub_decay(Record agent, double seconds) {
    constexpr struct { const char* store; double half_life; } STORES[] = {{"prime", PRIME_HALF_LIFE}, {"intuit", INTUIT_HALF_LIFE}};
    for (const auto& [name, half_life] : STORES) {
        Record store = part(agent, "sub").record(name);
        for (auto [key, value] : store) {
            // span caps a longer absence at MAX_DT, ten hours. A prime of 0.8 is 0.4 after two
            // minutes.
            const double left = value.real() * faded(span(seconds), half_life);
            // Faint entries are dropped, so they don't take up room in the limited stores.
            if (std::fabs(left) < FAINT) store.erase(key);
            else store.set(key, left);
        }
    }
}

}
