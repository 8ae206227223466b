/*
 * Pools what linked characters believe and what they have learned, and moves each of them toward
 * the pooled result. A belief enters through share, which files one estimate per giver; recompute
 * turns the estimates into a value with a confidence, and pull carries that into a member's facts.
 * Learned values go through pool_learning, which files them by giver in qc, lets requeue derive q
 * and qn, and then takes the pooled values back. The figures are derived from what the givers
 * left, so changed estimates or givers need recompute or requeue afterwards. Characters must join
 * first, since all exchange depends on their link.
 */
#include "minds/CogHive.h"

#include "minds/CogRand.h"
#include "minds/cog_tools.h"

#include "base/rows.h"
#include "base/text.h"

namespace CogHive {

namespace {

using namespace cog;

constexpr size_t MAX_MEMBERS = 64, MAX_KEYS = 128, MAX_EST = 32, MAX_Q = 256;
constexpr int64_t MAX_AGENT_Q = 64;                    // values that one character gives at a time
constexpr double LINK_MIN = 0.05;                      // weaker ones neither give nor take
constexpr double SHARE_BASE = 0.7, SHARE_LINK_GAIN = 0.4;
constexpr double PULL_CAP = 0.6, MIN_CONF_PULL = 0.25;
constexpr double MOOD_RATE = 0.05, NEG_BIAS = 1.5;     // low spirits catch on faster
constexpr double Q_RATE = 0.15;
constexpr double BIAS_AMP = 0.03;                      // so that nobody ends with quite the same opinion
constexpr double LEAST = 1e-6;


// Callers test missing() on the result before they write, because the id may belong to no member.
Record member(const Record& hive, const Text& id) { return row_with(id, hive.list("members")); }

double autonomy_of(const Record& agent) { return unit(agent.record("drives"), "autonomy", 0.5); }

// Even a loosely bound member has some say: link 0.15 weighs 0.405, link 1 weighs 1.
double weight_of(const Record& hive, const Text& id) { return 0.3 + 0.7 * link_of(hive, id); }

// What all estimates of one thing come to, and how far they agree.
void recompute(const Record& hive, Record entry) {
    const Record estimates = entry.record("est");
    double trust = 0, weights = 0, sum = 0, squares = 0;
    // The lower bound keeps the sum of weights above zero when every giver has a confidence of 0;
    // the mean and the spread divide by that sum.
    auto weight = [&](const Text& id) { return std::max(unit(estimates.record(id), "conf", 0.5) * weight_of(hive, id), LEAST); };
    const std::vector<Text> givers = sorted_names(estimates);
    for (const Text& id : givers) {
        trust += unit(estimates.record(id), "conf", 0.5);
        weights += weight(id);
        sum += weight(id) * estimates.record(id).real("val");
    }
    entry.set("src_n", givers.size());
    if (givers.empty()) return entry.set("conf", 0.0);

    const double mean = sum / weights;
    for (const Text& id : givers) {
        const double off = estimates.record(id).real("val") - mean;
        squares += weight(id) * off * off;
    }
    // Disagreement is judged by the scale of the thing. Two givers with conf 0.8 and link 1 who
    // say 10 and 12 at scale 4 give mean 11, spread 1 and agree 0.75.
    const double spread = std::sqrt(squares / weights), agree = unit(1 - spread / std::max(entry.real("scale", 1), LEAST));
    entry.set("val", mean);
    entry.set("spread", spread);
    entry.set("agree", agree);
    // Confidence grows with the givers' summed trust but stays below 1: those two reach 0.75 * 1.6
    // / 2.6, about 0.46. A lone giver agrees fully with itself and still gets no further than 0.5.
    entry.set("conf", agree * trust / (trust + 1));
}

// Derives the pooled value of one key and its number of givers anew from qc. When the last giver
// is gone, the key leaves all three records, so that they keep the same keys and the mean is not
// divided by zero.
void requeue(Record hive, const Text& key) {
    const Record given = hive.record("qc").record(key);
    if (given.empty()) {
        for (const char* part : {"qc", "q", "qn"}) hive.record(part).erase(key);
        return;
    }
    double sum = 0, weights = 0;
    for (const Text& id : sorted_names(given)) {
        weights += weight_of(hive, id);
        sum += weight_of(hive, id) * given.real(id);
    }
    hive.ensure_record("q").set(key, sum / weights);
    hive.ensure_record("qn").set(key, given.size());
}

Record new_entry(Record hive, const Text& key, double val, double now) {
    Record known = hive.ensure_record("know");
    // Room is made before the entry goes in, so 127 old ones and the new one keep to MAX_KEYS. A
    // confidence of 0.4 offsets 400 units of age. The new entry has conf 0 until share has filed
    // an estimate and called recompute.
    keep_best(known, MAX_KEYS - 1, [](const Text&, const Value& one) {
        return one.record().real("t") + 1000 * one.record().real("conf");       // to be sure counts like being recent
    });
    known.set(key, Record{{"val", val}, {"conf", 0.0}, {"src_n", 0}, {"t", now}, {"scale", 1.0}, {"est", Record()}});
    return known.record(key);
}


// One fact of a character moves toward what the pool believes. Whether it did.
bool drift(Record fact, const Consensus& pooled, double link, double bias, const Record& agent) {
    const Value held = fact.get("val");
    if (held.kind() != Kind::Nil && !held.is_number()) return false;             // it was taught something else than a number

    // What the character held before the pool first touched it becomes the anchor. It stays fixed
    // through later pulls, so repeated drifting does not wear the character's own view away.
    const double value = held.real(), anchor = fact.real("own", value), autonomy = autonomy_of(agent);
    const double openness = unit(agent.record("persona"), "openness", 0.5);
    // How far one pull goes: link 1, pooled conf 0.5 and openness, autonomy and own conf of 0.5
    // each give 0.5 * 0.4 * 0.75 * 0.7 = 0.105. A fact held with more confidence moves less.
    const double step = clamp(link * pooled.conf * (0.2 + 0.4 * openness) * (1 - 0.5 * autonomy) * (1 - 0.6 * unit(fact, "conf", 0.5)),
                              0.0, PULL_CAP);
    // The aim lies between pool and anchor. With autonomy 0.5 the anchor's share is 0.35, so pool
    // 10 and anchor 20 aim at 13.5 before bias, and a step of 0.105 moves 20 to about 19.32.
    const double own_share = 0.2 + 0.3 * autonomy, target = lerp(pooled.val, anchor, own_share) + bias;
    const double moved = lerp(value, target, step);
    fact.set("own", anchor);
    if (std::fabs(moved - value) <= EQUAL) return false;

    fact.set("val", moved);
    fact.set("n", fact.whole("n") + 1);
    return true;
}

// Files the character's values under its id, so giving again replaces the earlier value instead of
// counting twice. Keys go in order of name, and at most MAX_AGENT_Q of them are taken in one call.
void contribute(Record hive, const Record& agent) {
    const Record learned = agent.record("learn"), values = learned.record("q"), trials = learned.record("n");
    Record pool = hive.ensure_record("qc");
    int64_t given = 0;
    for (const Text& key : sorted_names(values)) {
        if (given == MAX_AGENT_Q) return;
        if ((trials.has(key) && trials.whole(key) < 1) || (!pool.has(key) && pool.size() >= MAX_Q)) continue;

        Record givers = pool.ensure_record(key);
        // A full key still takes a new value from someone who already gives to it; only further
        // givers are passed over.
        if (!givers.has(agent.text("id")) && givers.size() >= MAX_EST) continue;
        givers.set(agent.text("id"), clamp(values.real(key), -1000.0, 1000.0));
        requeue(hive, key);
        ++given;
    }
}

Shared refused(const char* reason, double thr = 0) { return {false, fmt("cog.hive.%s", reason), thr, {}}; }

}


Record create(const Text& id) {
    return {{"id", id}, {"v", 1}, {"members", List()}, {"know", Record()}, {"q", Record()}, {"qn", Record()}, {"qc", Record()},
            {"mood", Record{{"val", 0.0}, {"aro", 0.0}, {"dom", 0.0}}}, {"t", 0.0}};
}

bool join(Record hive, Record agent, double link, Seen seen) {
    const Text id = agent.text("id");
    if (id.empty()) return false;

    const double strength = unit(link);
    // With ByLink, the default link of 0.15 is hidden and LINK_STRONG is seen.
    const bool hidden = seen == Seen::ByLink ? strength < 0.5 : seen == Seen::No;
    agent.set("link", strength);
    // Joining again only renews link and visibility; the trust earned and the time of joining
    // stay, and the list gets no second row.
    if (Record known = member(hive, id); !known.missing()) {
        known.set("link", strength);
        known.set("hidden", hidden);
        return true;
    }
    List members = hive.ensure_list("members");
    if (members.size() >= MAX_MEMBERS) return false;
    members.append(Record{{"id", id}, {"link", strength}, {"hidden", hidden}, {"trust", 0.5}, {"joined", hive.real("t")}});
    return true;
}

void leave(Record hive, const Text& id) {
    if (Record known = member(hive, id); !known.missing()) hive.list("members").remove(known);
    Record beliefs = hive.record("know");
    for (auto [key, value] : beliefs) {
        Record entry = value, estimates = entry.record("est");
        if (!estimates.has(id)) continue;
        estimates.erase(id);
        // A belief that nobody else holds goes with the one who leaves; any other is worked out
        // again from the remaining estimates.
        if (estimates.empty()) beliefs.erase(key);
        else recompute(hive, entry);
    }
    for (auto [key, value] : hive.record("qc")) {
        Record givers = value;
        if (!givers.has(id)) continue;
        givers.erase(id);
        requeue(hive, key);
    }
}

double link_of(const Record& hive, const Text& id) { return unit(member(hive, id), "link"); }

// A stranger counts as hidden, so the answer is 0 for a non-member as well as for a hidden one.
double visible_link(const Record& hive, const Text& id) { return member(hive, id).flag("hidden", true) ? 0 : link_of(hive, id); }

void set_link(Record hive, const Text& id, double link) {
    if (Record known = member(hive, id); !known.missing()) known.set("link", unit(link));
}

// Trust lowers the importance that share asks for; it has no part in the weight of an estimate.
void reward_trust(Record hive, const Text& id, double delta) {
    if (Record known = member(hive, id); !known.missing()) known.set("trust", unit(known.real("trust", 0.5) + or_zero(delta)));
}


Consensus consensus(const Record& hive, const Text& key) {
    const Record entry = hive.record("know").record(key);
    if (entry.missing()) return {};
    return {true, entry.real("val"), entry.real("conf"), entry.whole("src_n"), entry.real("spread"), entry.real("agree"),
            entry.real("scale", 1)};
}

Shared share(Record hive, const Record& agent, const Record& item, double now) {
    const Text id = agent.text("id"), key = item.text("key");
    const Record giver = member(hive, id);
    const double val = item.real("val", NAN), link = link_of(hive, id);
    // The closer and the more trusted, the less important an item has to be. With trust 0.5, link
    // 1 needs 0.4 and link 0.15 needs 0.655.
    const double needed = SHARE_BASE - SHARE_LINK_GAIN * link * (0.5 + 0.5 * unit(giver, "trust", 0.5));
    // The refusals come before anything is written, up to the threshold, and the first that
    // applies is the one reported. A missing val was read as NAN and so ends as bad_item.
    if (giver.missing()) return refused("not_member");
    if (key.empty() || !std::isfinite(val)) return refused("bad_item");
    if (link < LINK_MIN) return refused("no_link");
    if (unit(item, "importance") < needed) return refused("below_threshold", needed);

    Record entry = hive.record("know").record(key);
    if (entry.missing()) entry = new_entry(hive, key, val, or_zero(now));
    entry.set("scale", std::max(item.real("scale", entry.real("scale", 1)), LEAST));
    Record estimates = entry.ensure_record("est");
    if (!estimates.has(id) && estimates.size() >= MAX_EST) return refused("key_full");

    estimates.set(id, Record{{"val", val}, {"conf", unit(item, "conf", 0.5)}, {"t", or_zero(now)}});
    entry.set("t", or_zero(now));
    // The pool's clock only goes forward, even if a call comes with an earlier time; join stamps
    // new members with it.
    hive.set("t", std::max(hive.real("t"), or_zero(now)));
    recompute(hive, entry);
    return {true, {}, 0, consensus(hive, key)};
}

// Takes the pool's beliefs into the character's mem.sem. Known facts go through drift, unknown
// ones are written outright, and the pool itself is left as it is.
int64_t pull(const Record& hive, Record agent) {
    const Text id = agent.text("id");
    const double link = link_of(hive, id);
    if (link < LINK_MIN) return 0;

    Record facts = agent.ensure_record("mem").ensure_record("sem");
    int64_t changed = 0;
    for (const Text& key : sorted_names(hive.record("know"))) {
        const Consensus pooled = consensus(hive, key);
        if (pooled.conf < MIN_CONF_PULL) continue;

        // The bias hangs on id and key alone, so a member leans the same way at each pull and does
        // not jitter. A hash of 0.75 at scale 4 gives 0.5 * 0.03 * 4 = 0.06.
        const double bias = (CogRand::hashf(fmt("%s|%s", id, key)) - 0.5) * 2 * BIAS_AMP * pooled.scale, belief = pooled.val + bias;
        if (facts.has(key)) {
            changed += drift(facts.record(key), pooled, link, bias, agent);
            continue;
        }
        // Hearsay starts with little confidence: pooled 0.5 over link 0.9 gives 0.27. Setting own
        // to the belief gives later drifts an anchor.
        facts.set(key, Record{{"val", belief}, {"conf", pooled.conf * link * 0.6}, {"n", 1}, {"own", belief}, {"src", "hive"}});
        ++changed;
    }
    return changed;
}


int64_t pool_learning(Record hive, Record agent) {
    const double link = link_of(hive, agent.text("id")), rate = Q_RATE * link * (1 - 0.5 * autonomy_of(agent));
    if (link < LINK_MIN) return 0;

    // Giving comes before taking, so the character's latest values are already part of what it
    // moves toward.
    contribute(hive, agent);
    Record values = agent.ensure_record("learn").ensure_record("q");
    int64_t changed = 0;
    for (const Text& key : sorted_names(hive.record("q"))) {
        // One giver is no shared experience, and it may be this very character.
        if (hive.record("qn").whole(key) < 2) continue;
        const double before = values.real(key), after = lerp(before, hive.record("q").real(key), rate);
        if (std::fabs(after - before) <= 1e-12) continue;
        values.set(key, after);
        ++changed;
    }
    return changed;
}

// Few givers count for less: a value of 0.8 from two of them comes out as 0.4, from six as 0.6.
// The key is put together as it comes, so ctx and action must be spelled as in the learn records.
double opinion(const Record& hive, const Text& ctx, const Text& action) {
    const Text key = fmt("%s|%s", ctx, action);
    const double givers = hive.record("qn").real(key);
    return hive.record("q").real(key) * givers / (givers + 2);
}

Record sync_mood(Record hive, const List& agents) {
    double links = 0, valence = 0, arousal = 0;
    auto mood_of = [](Record agent) { return agent.ensure_record("emo").ensure_record("mood"); };
    auto linked = [&](const Record& agent) {
        const double link = link_of(hive, agent.text("id"));
        return link < LINK_MIN ? 0 : link;
    };
    for (Record agent : agents) {
        links += linked(agent);
        valence += linked(agent) * mood_of(agent).real("val");
        arousal += linked(agent) * mood_of(agent).real("aro");
    }
    // With nobody linked there is no mean to form, so the pool keeps its last mood.
    if (links <= 0) return hive.ensure_record("mood");

    const double val = valence / links, aro = arousal / links;
    hive.set("mood", Record{{"val", val}, {"aro", aro}, {"dom", 0.0}});
    // A second pass, so that all move toward the mean of the moods as they were before anyone
    // changed.
    for (Record agent : agents) {
        Record mood = mood_of(agent);
        const double rate = MOOD_RATE * linked(agent), own = mood.real("val");
        // At link 1 a mood of 0.4 facing a pooled 0 moves by 0.075 of the gap, to 0.37; an upward
        // move would take only 0.05 of it.
        mood.set("val", lerp(own, val, rate * (val < own ? NEG_BIAS : 1)));
        mood.set("aro", lerp(mood.real("aro"), aro, rate));
    }
    return hive.record("mood");
}

}
