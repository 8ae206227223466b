/*
 * Weighs a player's situation and decides whether the character offers help, with which tip and in
 * what tone. assess() lists the problems, gravest first, and offer() takes them through the guard
 * level, the pause since earlier offers and choose(). A made offer is written to the agent's
 * `help` state as pending. reaction() settles it: the answer changes how annoyed the player counts
 * as and what is learned about the problem and the tip. Both flow back into the next offer,
 * through the pause, the needed score and the weights of tips.
 */
#include "minds/CogHelp.h"

#include "minds/CogData.h"
#include "minds/CogHive.h"
#include "minds/CogLearning.h"
#include "minds/CogProtect.h"
#include "minds/CogRand.h"
#include "minds/cog_tools.h"

#include "base/text.h"

namespace CogHelp {

namespace {

using namespace cog;

constexpr double MIN_SEVERITY = 0.25;
constexpr double BASE_GAP = 240, WINDOW = 1800, SEEN_TTL = 7200, ANNOY_HALF_LIFE = 3600;       // seconds
constexpr int64_t MAX_IN_WINDOW = 3;
// MAX_HIST must not drop below MAX_IN_WINDOW, because is_too_soon() can only count the offers the
// history still holds.
constexpr size_t MAX_HIST = 6, MAX_TIPS = 24, MAX_PLAYERS = 8;
constexpr double LEARN_RATE = 0.2;

// The sign of the reward also decides whether reaction() counts the answer as "ok" or "bad". A
// negative annoyance soothes.
constexpr struct Taken { const char* kind; double reward, annoy; } REACTIONS[] = {
    {"accepted", 1, -0.1}, {"helpful", 0.8, -0.1}, {"thanked", 1, -0.15},
    {"ignored", -0.2, 0.05}, {"dismissed", -0.6, 0.2}, {"muted", -1, 0.4}};


// --- what is wrong

void add(std::vector<Problem>& found, const char* id, double severity, const Text& ref = {}) {
    // A problem is listed once, with the higher of its severities, so a low energy stock and a
    // negative balance do not add up. The first `ref` stays.
    for (Problem& known : found)
        if (known.id == id) return (void)(known.severity = std::max(known.severity, unit(severity)));
    found.push_back({id, unit(severity), ref});
}

void check_stocks(const Situation& now, std::vector<Problem>& found) {
    constexpr struct { const char *res, *problem; } NEEDED[] = {{"energy", "energy_low"}, {"metal", "metal_low"}, {"water", "water_low"}};
    for (const auto& [res, problem] : NEEDED) {
        const auto stock = now.res.find(res);
        // Without a capacity there is no fill level, and the division below would be by zero.
        if (stock == now.res.end() || stock->second.cap <= 0) continue;
        const double full = unit(stock->second.have / stock->second.cap);
        const bool falls = stock->second.rate < 0;
        // A falling stock is reported earlier, below 0.4 instead of 0.25. At 0.1 and falling the
        // severity is 0.3 + 0.3 + 0.2 = 0.8; at 0.35 and falling it is 0.3 - 0.2 + 0.2 = 0.3.
        if (full < 0.25 || (falls && full < 0.4)) add(found, problem, 0.3 + (0.25 - full) * 2 + (falls ? 0.2 : 0));
    }
    // Grows with the shortfall but stays below 0.8: missing 20 gives 0.35 + 0.225 = 0.575.
    if (const double missing = -now.energy_balance; missing > 0) add(found, "energy_low", 0.35 + 0.45 * missing / (missing + 20));
    // A full store that is being drained does not count, and several full ones make a single
    // problem.
    for (const auto& [res, stock] : now.res)
        if (stock.cap > 0 && stock.have / stock.cap >= 0.95 && stock.rate >= 0) add(found, "storage_full", 0.4);
}

// Only the most frequent failure counts, and only from the second time on: two make 0.6, four or
// more 0.8. Going through sorted names gives ties a fixed order.
void check_fails(const List& fails, std::vector<Problem>& found) {
    Record counts;
    for (const Value& fail : fails) counts.add(fmt("%s", fail), 1);
    const Text worst = best_of(sorted_names(counts), 0, [&](const Text& fail) { return counts.real(fail); });
    if (counts.whole(worst) >= 2) add(found, "repeat_fail", std::min(0.8, 0.4 + 0.1 * counts.real(worst)), worst);
}


// --- whom it would help

double annoyance(Record state, const Text& player, double now) {
    // The stored value is faded when read and not written back; 0.4 counts as 0.2 an hour later.
    // ensure_record() sets up the player's entry that reaction() then fills.
    Record one = state.record("p").ensure_record(player);
    return unit(one.real("annoy") * faded(age(one, "at", now), ANNOY_HALF_LIFE));
}

struct Feelings { double bond, trust, warm, neg; };

Feelings feelings_for(const Record& agent, const Text& player) {
    const Record felt = agent.record("emo").record("cur"), tie = agent.record("soc").record(player);
    auto sum = [&](std::initializer_list<const char*> emotions) {
        double all = 0;
        for (const char* emotion : emotions) all += unit(felt, emotion);
        // Three emotions share one scale, and a sum of 1.5 is already full.
        return unit(all / 1.5);
    };
    return {unit(agent.record("drives"), "bond", 0.3), tie.missing() ? 0.2 : unit(tie, "trust"),
            sum({"affection", "gratitude", "trust"}), sum({"anger", "frustration", "disgust"})};
}

// The more look on, the less it feels called upon, unless it is spoken to or things are bad.
double onlookers_factor(const Situation& now, double severity) {
    // Four witnesses at severity 0.5 give 1 / 1.5, about 0.67, and 0.83 when the character is
    // spoken to. At severity 1 onlookers make no difference.
    const double factor = 1 / (1 + 0.25 * double(std::max<int64_t>(now.witnesses, 0)) * (1 - severity));
    return now.directed ? (factor + 1) / 2 : factor;
}

// The character's own lessons can shift the score by 0.3 and those of the hive by 0.1. The context
// and "offer" must match what reaction() passes to update(), or nothing learned would be found
// here.
double experience(Record agent, const Text& problem, const Record& hive) {
    const Text ctx = "help." + problem;
    const double own = clamp(CogLearning::value(agent, ctx, "offer"), -0.3, 0.3);
    return own + (hive.empty() ? 0 : clamp(0.1 * CogHive::opinion(hive, ctx, "offer"), -0.1, 0.1));
}

Text pick_tip(Record agent, const Text& problem, double now) {
    const Record state = part(agent, "help"), seen = state.record("tips");
    const List known = CogData::fetch("help_tips").record("problems").record(problem).list("tips");
    List tips;
    std::vector<double> weights;
    // A problem without tips in the catalogue gets one stand-by tip, named after the problem.
    for (Record tip : known.empty() ? List::of(Record{{"id", "cog.help." + problem}}) : known) {
        const Text id = tip.text("id");
        // Tips shown within SEEN_TTL are left out. When this leaves no id to return, choose() goes
        // on to the next problem.
        if (id.empty() || (seen.has(id) && now - seen.real(id) < SEEN_TTL)) continue;
        tips.append(id);
        // What was learned scales the weight between a fifth and double, so a badly received tip
        // can still come up.
        weights.push_back(std::max(tip.real("weight", 1), 0.0) * clamp(1 + CogLearning::value(agent, "tip." + id, "show"), 0.2, 2.0));
    }
    // The seed changes once a minute and with each offer made, so asking again in between does not
    // reroll the tip.
    const Text seed = fmt("%s|%s|%s|%d", agent.text("id"), problem, state.real("last_t"), to_whole(now / 60));
    return CogRand::pick_weighted(tips, weights, seed).text();
}

// The order of the tests decides: severity comes before annoyance, and annoyance before the
// persona.
Text tone_of(const Record& agent, double severity, double annoyed) {
    const double warmth = unit(agent.record("persona"), "warmth", 0.5), temper = unit(agent.record("persona"), "temper", 0.5);
    if (severity >= 0.8) return "urgent_caring";
    if (annoyed > 0.5) return "light";
    if (warmth >= 0.6) return "warm";
    return temper >= 0.6 && warmth < 0.5 ? "brisk" : "calm";
}

double pause_after(double annoyed, double severity) { return BASE_GAP * (1 + 2.5 * annoyed) * (severity >= 0.85 ? 0.5 : 1); }

bool is_too_soon(const Record& state, double annoyed, double severity, double now) {
    int64_t recent = 0;
    // Adds 1 for each offer of the last half hour. Three are allowed, but only one once annoyance
    // exceeds 0.6.
    for (const Value& time : state.list("hist")) recent += now - time.real() <= WINDOW;
    return now - state.real("last_t") < pause_after(annoyed, severity) || recent >= (annoyed > 0.6 ? 1 : MAX_IN_WINDOW);
}

Offer refuse(Offer offer, const char* reason, const char* why) {
    offer.reason = fmt("cog.help.%s", reason);
    offer.trace.set("why", why);
    return offer;
}

void note_offer(Record state, const Offer& offer, const Text& player, double now) {
    Record tips = state.record("tips");
    state.set("last_t", now);
    push(state.list("hist"), now, MAX_HIST);
    tips.set(offer.tip_id, now);
    // Runs after the new tip is entered and ranks by time, so the tips shown longest ago are
    // dropped.
    keep_best(tips, MAX_TIPS, [](const Text&, const Value& time) { return time.real(); });
    // Only one offer waits for an answer; a new one takes the place of an unanswered one.
    state.set("pending", Record{{"problem", offer.problem}, {"tip", offer.tip_id}, {"t", now}, {"player", player}});
}

// The first problem that moves it enough, and for which it has something new to say.
void choose(Offer& offer, Record agent, const Text& player, const Situation& situation, const std::vector<Problem>& problems,
            double annoyed, double now, const Record& hive) {
    const Feelings feel = feelings_for(agent, player);
    // From 0.35 for a player who is not annoyed to 0.6 for one who fully is.
    const double needed = 0.35 + 0.25 * annoyed;
    for (const Problem& problem : problems) {
        // Can stop here because assess() sorts by falling severity: the rest would be no graver.
        if (problem.severity < MIN_SEVERITY) return;
        const double by = onlookers_factor(situation, problem.severity), bias = experience(agent, problem.id, hive);
        // Severity 0.8, bond 0.3, trust 0.2, no feelings and no witnesses give 0.28 + 0.06 + 0.04
        // = 0.38, enough at annoyance 0 but not at 0.2, where 0.4 is needed. Experience is added
        // outside the onlookers' factor, so witnesses do not dampen it.
        const double score = (0.35 * problem.severity + 0.2 * feel.bond + 0.2 * feel.trust + 0.15 * feel.warm - 0.2 * feel.neg) * by + bias;
        if (score < needed) {
            // Keeps the first score that fell short. offer() also reads its presence as "not moved
            // enough"; a problem that fails only for want of a tip leaves no score.
            if (!offer.trace.has("score")) offer.trace.set("score", score);
            offer.trace.set("thr", needed);
            continue;
        }
        offer.tip_id = pick_tip(agent, problem.id, now);
        if (offer.tip_id.empty()) continue;

        offer.help = true;
        offer.problem = problem.id;
        offer.trace.set("score", score);
        offer.trace.set("thr", needed);
        offer.trace.set("factors", Record{{"sev", problem.severity}, {"bond", feel.bond}, {"trust", feel.trust}, {"warm", feel.warm},
                                          {"neg", feel.neg}, {"by", by}, {"bias", bias}, {"annoy", annoyed}});
        return;
    }
}

// Removes entries in order of name, not of age, until MAX_PLAYERS are left, and spares the player
// who has just reacted.
void forget_others(Record players, const Text& keep) {
    for (const Text& id : sorted_names(players))
        if (players.size() > MAX_PLAYERS && id != keep) players.erase(id);
}

}


std::vector<Problem> assess(const Situation& now) {
    std::vector<Problem> found;
    check_stocks(now, found);
    if (now.scouting_idle) add(found, "scouting_idle", 0.35);
    if (now.research_idle) add(found, "research_idle", 0.45);
    if (now.build_idle) add(found, "build_idle", 0.5);
    if (now.raids_lost >= 1) add(found, "raid_lost", 0.3 + 0.15 * double(now.raids_lost));
    if (now.fleet_damaged > 0) add(found, "fleet_damaged", 0.3 + 0.5 * unit(now.fleet_damaged));
    if (now.week_rank_low) add(found, "rating_low", 0.3);
    if (now.rewards_unclaimed > 0) add(found, "rewards_unclaimed", std::min(0.7, 0.2 + 0.1 * double(now.rewards_unclaimed)));
    if (now.level <= 1 || now.day <= 2) add(found, "first_steps", 0.35);
    check_fails(now.fails, found);
    // choose() and offer() rely on the gravest problem being first. The id settles ties, so equal
    // situations give equal lists.
    std::sort(found.begin(), found.end(), [](const Problem& a, const Problem& b) {
        return a.severity != b.severity ? a.severity > b.severity : a.id < b.id;
    });
    return found;
}

Offer offer(Record agent, const Text& player, const Situation& situation, double time, const Record& hive) {
    const double now = or_zero(time);
    Record state = part(agent, "help");
    Offer offer;
    offer.trace = {{"mod", "help"}, {"t", now}, {"who", player}};
    // Comes first, so a guard level of 2 or more stops an offer however grave the problem is.
    if (CogProtect::level_of(agent, player) >= 2) return refuse(offer, "boundary", "boundary");

    const std::vector<Problem> problems = assess(situation);
    if (problems.empty() || problems[0].severity < MIN_SEVERITY) return refuse(offer, "no_problem", "no_problem");

    const double annoyed = annoyance(state, player, now), worst = problems[0].severity;
    if (is_too_soon(state, annoyed, worst, now)) {
        offer.trace.set("gap", pause_after(annoyed, worst));
        return refuse(offer, "cooldown", "cooldown");
    }
    choose(offer, agent, player, situation, problems, annoyed, now, hive);
    if (!offer.help) {
        const bool unmoved = offer.trace.has("score");
        if (!unmoved) offer.trace.set("score", 0.0);
        return refuse(offer, unmoved ? "below_threshold" : "nothing_new", "no_offer");
    }
    offer.tone = tone_of(agent, worst, annoyed);
    for (auto [name, value] : Record{{"why", "offer"}, {"problem", offer.problem}, {"tip", offer.tip_id}}) offer.trace.set(name, value);
    // Only a made offer is noted. A refusal starts no pause and leaves the pending offer as it
    // was.
    note_offer(state, offer, player, now);
    return offer;
}

void reaction(Record agent, const Text& player, const Text& kind, double time) {
    const double now = or_zero(time);
    Record state = part(agent, "help");
    const auto* taken = std::find_if(std::begin(REACTIONS), std::end(REACTIONS), [&](const Taken& one) { return kind == one.kind; });
    // An unknown kind of reaction changes nothing, and the offer stays pending.
    if (taken == std::end(REACTIONS)) return;

    // Has to be worked out before `at` is set below, since the fading is measured from the old
    // time. Accepting at 0.3 leaves 0.2, and the result never goes below 0.
    const double annoyed = unit(annoyance(state, player, now) + taken->annoy);
    Record one = state.record("p").record(player);
    one.set("annoy", annoyed);
    one.set("at", now);
    one.add(taken->reward > 0 ? "ok" : "bad", 1);
    forget_others(state.record("p"), player);

    const Record pending = state.record("pending");
    if (!pending.empty()) {
        CogLearning::update(agent, "help." + pending.text("problem"), "offer", taken->reward, LEARN_RATE);
        CogLearning::update(agent, "tip." + pending.text("tip"), "show", taken->reward, LEARN_RATE);
    }
    // Clearing it keeps a second reaction from teaching the same lesson twice, though that one
    // still changes the annoyance.
    state.set("pending", Record());
}

}
