/*
 * Remembers topics under "cur" and works out from them what the character would like to know.
 * on_event counts a meeting, raises knowledge and follows the error; interest then weighs the gap
 * in knowledge, novelty and progress, and question picks the strongest topic. Options and tags are
 * counted in the same store, which gives untried choices a bonus. Readers take the store as it is,
 * while writers go through entry, which makes a missing topic.
 */
#include "minds/CogCuriosity.h"

#include "minds/CogNeuro.h"
#include "minds/cog_tools.h"

#include "base/text.h"

namespace CogCuriosity {

namespace {

using namespace cog;

// clamp_all in CogAgent trims the same stores to bounds of its own, so raising these alone would
// not last.
constexpr size_t MAX_SEEN = 64, MAX_QUEUE = 8;
constexpr int64_t MAX_COUNT = 1000;
constexpr double ASKED_PAUSE = 300, WORTH_ASKING = 0.15;
constexpr double MAX_BONUS = 0.3;
constexpr double FAST = 0.3, SLOW = 0.05;              // how averages of the error follow


Record seen_by(const Record& agent) { return agent.record("cur").record("seen"); }

// Returns the stored record itself, so setting a field changes the memory. An "asked" of -1 means
// not asked yet.
Record entry(Record agent, const Text& topic) {
    Record seen = part(agent, "cur").record("seen");
    if (seen.get(topic).kind() != Kind::Record)
        seen.set(topic, Record{{"n", 0}, {"t", 0.0}, {"k", 0.0}, {"es", 0.0}, {"el", 0.0}, {"lp", 0.0}, {"asked", -1.0}});
    return seen.record(topic);
}

// Callers set the topic's time first; a new topic still at 0 would be the first to go.
void forget_oldest(const Record& agent) {
    keep_best(seen_by(agent), MAX_SEEN, [](const Text&, const Value& one) { return one.record().real("t"); });
}

void count(Record one) { one.set("n", std::min(one.whole("n") + 1, MAX_COUNT)); }

double eagerness(const Record& agent) {
    const double drive = unit(agent.record("drives"), "curiosity", 0.5), nature = unit(agent.record("persona"), "openness", 0.5);
    // A middling character with dopamine at 0.5 comes to 0.95.
    return clamp(0.7 + 0.5 * drive + 0.4 * nature + 0.4 * (CogNeuro::felt(agent, "dopamine") - 0.5) - 0.2, 0.4, 1.6);
}

// A given error comes first, then the size of a surprise. Otherwise novelty stands in: a topic
// never met before counts as 0.5.
double error_of(const Record& event, double novelty) {
    const Record data = event.record("data");
    if (data.has("err")) return unit(std::fabs(data.real("err")));
    return event.text("kind") == "surprise" ? unit(event, "mag", 0.5) : novelty / 2;
}

void learn(Record one, const Text& kind) {
    const bool teaches = kind == "learn" || kind == "discover" || kind == "surprise";
    // The first meeting starts from 0.2: a lesson brings 0.2 + 0.8 * 0.35 = 0.48, anything else
    // 0.28. Later steps close part of what is left, so 1 is not passed.
    const double known = one.real("k") <= 0 ? 0.2 : one.real("k");
    one.set("k", known + (1 - known) * (teaches ? 0.35 : 0.1));
}

// Needs count to have run, as a count of 1 marks the first error, from which both averages start.
// Progress is how far the fast one has dropped below the slow one: errors of 0.5, then 0.1 give
// 0.38 and 0.48, so 0.1. Growing errors give 0.
void follow_error(Record one, double error) {
    const bool first = one.whole("n") == 1;
    const double fast = lerp(first ? error : one.real("es"), error, FAST), slow = lerp(first ? error : one.real("el"), error, SLOW);
    one.set("es", fast);
    one.set("el", slow);
    one.set("lp", std::max(slow - fast, 0.0));
}

Question best_topic(const Record& agent, double now) {
    const Record seen = seen_by(agent);
    Question best;
    // Walking by name, and asking for more than EQUAL, lets the first name win a tie, whatever the
    // order of the store.
    for (const Text& topic : sorted_names(seen)) {
        const double asked = seen.record(topic).real("asked", -1);
        if (now >= 0 && asked >= 0 && now - asked < ASKED_PAUSE) continue;
        if (const double strength = interest(agent, topic); strength > best.strength + EQUAL) best = {topic, {}, strength};
    }
    return best;
}

}


// From a given topic down to the bare kind: a talk tagged music becomes "talk:music". question
// later uses what stands before the colon.
Text topic_of(const Record& event) {
    if (Text topic = event.record("data").text("topic"); !topic.empty()) return topic;
    const Text kind = event.text("kind", "idle"), tag = fmt("%s", event.list("tags").at(0)), who = event.text("who");
    return !tag.empty() ? fmt("%s:%s", kind, tag) : !who.empty() ? fmt("%s:%s", kind, who) : kind;
}

// 1 for a topic never met, 0.625 after one meeting, 0.25 after five.
double novelty(const Record& agent, const Text& topic) { return 1 / (1 + 0.6 * seen_by(agent).record(topic).real("n")); }

double gap(const Record& agent, const Text& topic) {
    const double known = unit(seen_by(agent).record(topic), "k");
    // Highest at half knowledge, and 0 both for the unknown and for the fully known.
    return 4 * known * (1 - known);
}

double interest(const Record& agent, const Text& topic) {
    const double progress = std::min(4 * seen_by(agent).record(topic).real("lp"), 1.0);
    return unit((0.4 * gap(agent, topic) + 0.3 * novelty(agent, topic) + 0.3 * progress) * eagerness(agent));
}

Meeting on_event(Record agent, const Record& event) {
    const Text topic = topic_of(event);
    // Taken before the meeting is counted, or nothing would ever be wholly new.
    const double before = novelty(agent, topic);
    Record one = entry(agent, topic);
    count(one);
    one.set("t", event.real("t"));
    learn(one, event.text("kind"));
    follow_error(one, error_of(event, before));
    forget_oldest(agent);
    return {topic, before, gap(agent, topic), one.real("lp")};
}


Question want(const Record& agent) { return best_topic(agent, -1); }

// With a time of 0 or more the topic is marked as asked, rests for ASKED_PAUSE and leaves the
// queue. A negative time changes nothing and ignores the pause.
Question question(Record agent, double now) {
    Question best = best_topic(agent, now);
    if (best.strength < WORTH_ASKING) return {{}, {}, best.strength};

    if (now >= 0) {
        entry(agent, best.topic).set("asked", now);
        agent.record("cur").list("q").remove(best.topic);
    }
    best.key = "cog.question." + text::split(best.topic, ":")[0];
    return best;
}

Question gap_from_doubt(Record agent, const Text& ctx, double doubt, double now) {
    const Text topic = "ctx:" + ctx;
    Record one = entry(agent, topic);
    one.set("n", std::max<int64_t>(one.whole("n"), 1));
    // Knowledge lands between 0.3 and 0.7, replacing what was there, so the gap is at least 0.84
    // whatever the doubt.
    one.set("k", 0.3 + 0.4 * (1 - unit(doubt)));
    one.set("t", or_zero(now));

    List queue = agent.record("cur").list("q");
    if (!queue.has(topic)) push(queue, topic, MAX_QUEUE);
    forget_oldest(agent);
    return {topic, "cog.question.ctx"};
}


// The prefixes must match those in note_choice, or choices would stay new forever. A fresh tag
// counts 0.7, so it can still draw toward an option chosen often.
double explore_bonus(const Record& agent, const Text& option, const List& tags) {
    double newest = novelty(agent, "opt:" + option);
    for (const Value& tag : tags) newest = std::max(newest, 0.7 * novelty(agent, fmt("tag:%s", tag)));
    return clamp(0.25 * newest * eagerness(agent), 0.0, MAX_BONUS);
}

// Counts the choice without adding knowledge, so novelty falls and the gap stays as it was.
void note_choice(Record agent, const Text& option, const List& tags, double now) {
    auto note = [&](const Text& topic) {
        Record one = entry(agent, topic);
        count(one);
        one.set("t", or_zero(now));
    };
    note("opt:" + option);
    for (const Value& tag : tags) note(fmt("tag:%s", tag));
    forget_oldest(agent);
}

}
