/*
 * Keeps a character's memory in the "mem" part of its record: the lists "wm", "stm" and "ltm" for
 * episodes and the record "sem" for facts. encode weighs an event, puts it on the mind, and then
 * merges it with a recent episode of the same key or stores it in "stm" or, if it is very
 * important, in "ltm". consolidate has to be called from time to time, since only there do
 * episodes move from "stm" to "ltm", faded ones get dropped and repeated ones become facts. Recall
 * ranks the episodes of all three lists against a cue. Times are in seconds and come from the
 * caller, so all calls for one agent must use the same clock.
 */
#include "minds/CogMemory.h"

#include "minds/CogNeuro.h"
#include "minds/cog_tools.h"
#include "rules/mind/drives.h"

#include "base/text.h"

namespace CogMemory {

namespace {

using namespace cog;

// WM_CAP limits how many thoughts are stored, WM_FOCUS how many of them working() hands out.
constexpr size_t WM_CAP = 7, WM_FOCUS = 4, STM_CAP = 24, LTM_CAP = 64, SEM_CAP = 64;
constexpr double WM_TTL = 30;                          // seconds
constexpr double STM_S = 900, LTM_S = 86400, S_MAX = 365 * 86400.0;     // stability: the longer, the slower it fades
constexpr double FACT_HALF_LIFE = 30 * LTM_S;

// Below THRESH_STM an event stays in "wm" alone, from THRESH_LTM on consolidate may keep it for
// long, and from FLASH on a new episode goes straight to "ltm".
constexpr double THRESH_STM = 0.15, THRESH_LTM = 0.35, FLASH = 0.8;     // importance; a flash is never forgotten soon
// The delay runs from the first time an episode was lived ("t"), the merge window from the latest
// ("last").
constexpr double CONSOLIDATE_DELAY = 300, MERGE_WINDOW = 3600;
constexpr double FORGET_STRENGTH = 0.01;
constexpr double SPACING_FRAC = 0.2;                   // of the stability: recalled sooner it hardly helps
constexpr int64_t GENERALIZE_MIN = 3;
constexpr size_t MAX_TAGS = 6;
constexpr int64_t MAX_STR = 40;
// Scores closer than this count as equal, so that rounding does not decide the order.
constexpr double SAME = 1e-12;

constexpr struct { const char *kind, *drive; } KIND_DRIVE[] = {
    {"achieve", "competence"}, {"fail", "competence"}, {"loss", "persist"}, {"gain", "persist"}, {"threat", "persist"},
    {"safe", "persist"}, {"harm", "integrity"}, {"repair", "integrity"}, {"talk", "bond"}, {"compliment", "bond"},
    {"insult", "bond"}, {"flirt", "bond"}, {"gift", "bond"}, {"help_given", "bond"}, {"help_got", "bond"},
    {"betray", "bond"}, {"meet", "bond"}, {"part", "bond"}, {"learn", "curiosity"}, {"discover", "curiosity"},
    {"surprise", "coherence"}};


Text cut(const Value& value) { return text::cut(fmt("%s", value), 0, MAX_STR); }

// The first six different tags are kept as they came and only then sorted. Sorting makes the key
// below independent of the order in which an event names its tags.
List clean_tags(const Record& from) {
    List clean;
    for (const Value& tag : from.list("tags"))
        if (Text name = cut(tag); clean.size() < MAX_TAGS && !name.empty() && !clean.has(name)) clean.append(name);
    clean.sort([](const Value& a, const Value& b) { return a.view() < b.view(); });
    return clean;
}

// Events with the same key count as the same experience. Kind "talk", who "a1" and tags "z", "c",
// "b" give "talk|a1|b,c"; the third tag makes no difference.
Text key_of(const Record& event) {
    const List tags = clean_tags(event);
    List first;
    for (int64_t i = 0; i < std::min<int64_t>(int64_t(tags.size()), 2); ++i) first.append(tags.at(i));
    return fmt("%s|%s|%s", cut(event.get("kind")), cut(event.get("who")), text::join(first, ","));
}

double repetitions(const Record& episode) { return double(std::max<int64_t>(episode.whole("rep", 1), 1)); }

// Importance fading exponentially since the episode was last lived or recalled. With importance
// 0.5 about 0.18 is left after one stability. The floor of 1 second keeps the division sound when
// "s" is zero or negative.
double strength(const Record& episode, double now) {
    return unit(episode, "imp") * steady::exp(-age(episode, "last", now) / std::max(episode.real("s", STM_S), 1.0));
}

// The 0.2 lets even a thought of importance 0 have some activation, so that newer ones still rank
// above older ones.
double activation(const Record& item, double now) { return (0.2 + item.real("imp")) * faded(age(item, "t", now), WM_TTL); }

// Runs from the end so that erasing does not shift the items still to be tested. The list is
// passed by value and must share its contents with the caller's, as it must in the helpers below.
template <class Test> void drop_if(List all, Test goes) {
    for (int64_t i = int64_t(all.size()) - 1; i >= 0; --i)
        if (goes(all.at(i).record())) all.erase(i);
}

// Takes out the weakest one at a time; among equals the earliest goes first.
template <class Worth> void keep_strongest(List all, size_t most, Worth worth) {
    while (all.size() > most) {
        int64_t least = 0;
        for (int64_t i = 1; i < int64_t(all.size()); ++i)
            if (worth(all.at(i)) < worth(all.at(least))) least = i;
        all.erase(least);
    }
}

void evict(List episodes, size_t most, double now) {
    keep_strongest(episodes, most, [=](const Record& one) { return strength(one, now); });
}

// Facts compete by confidence faded with age, so an old certainty can lose its place to a fresh,
// weaker fact.
void evict_facts(Record facts, double now) {
    keep_best(facts, SEM_CAP, [=](const Text&, const Value& value) {
        const Record fact = value;
        return fact.real("conf") * faded(age(fact, "t", now), FACT_HALF_LIFE);
    }, Ties::InOrder);
}


// --- how much an event matters

double emotional_weight(const Record& agent, const Record& event) {
    const Record felt = agent.record("emo").record("cur");
    // Without any record of feelings the peak is 0.3, which makes its term in the arousal below
    // exactly zero.
    double peak = felt.missing() ? 0.3 : 0;
    for (auto [emotion, intensity] : felt) peak = std::max(peak, unit(intensity.real()));
    const double arousal = 0.7 + 0.6 * CogNeuro::felt(agent, "noradrenaline") + 0.2 * (peak - 0.3);
    // Magnitude 0.5 with noradrenaline 0.5 and no recorded feelings gives 0.5 for a valence of 1
    // or -1, but 0.3 for a neutral event.
    return unit(unit(event, "mag", 0.3) * (0.6 + 0.4 * std::fabs(both(event, "val"))) * arousal);
}

// Takes the strongest single concern, not a sum: the goal given in the event's data, the drive
// tied to its kind, or a drive named by one of its tags. A magnitude of 0.5 gives a share of 0.7,
// so a drive at 0.8 makes 0.56.
double goal_weight(const Record& agent, const Record& event) {
    const double share = 0.4 + 0.6 * unit(event, "mag", 0.3);
    double weight = unit(event.record("data"), "goal");
    auto concerns = [&](const Text& drive) { weight = std::max(weight, unit(agent.record("drives"), drive, 0.5) * share); };
    for (const auto& one : KIND_DRIVE)
        if (cut(event.get("kind")) == one.kind) concerns(one.drive);
    for (Text tag : clean_tags(event))
        if (drives::index(tag) < drives::IDS.size()) concerns(tag);
    return weight;
}

// Nobody, or the agent itself, weighs nothing, and a stranger 0.3. A known tie can weigh less than
// a stranger: familiarity 0.2 without affinity or trust makes 0.08.
double social_weight(const Record& agent, const Record& event) {
    const Text who = cut(event.get("who"));
    const Record tie = agent.record("soc").record(who);
    if (who.empty() || who == agent.text("id")) return 0;
    return tie.missing() ? 0.3 : unit(0.4 * tie.real("familiarity") + 0.3 * tie.real("affinity") + 0.3 * tie.real("trust"));
}

// The four dangerous kinds start at 0.6, so harm of magnitude 0.5 weighs 0.8. Other events count
// only when clearly unpleasant, and then at most 0.3, unless their data names a higher threat.
double threat_weight(const Record& event) {
    const Text kind = event.text("kind");
    const double size = unit(event, "mag", 0.3), told = unit(event.record("data"), "threat");
    if (kind == "harm" || kind == "threat" || kind == "betray" || kind == "loss") return std::max(0.6 + 0.4 * size, told);
    return std::max(both(event, "val") < -0.5 ? 0.3 * size : 0, told);
}

// "wm" is left out because it holds copies of episodes that are mostly stored in the other lists
// as well and would be counted twice.
double times_lived(const Record& memory, const Text& key) {
    double times = 0;
    for (const char* store : {"stm", "ltm"})
        for (Record episode : memory.list(store))
            if (episode.text("key") == key) times += double(episode.whole("rep", 1));
    return times;
}


// --- how episodes change

void rehearse(Record episode, double now, bool recalled = false) {
    const double stability = std::max(episode.real("s", STM_S), 1.0), gap = age(episode, "last", now);
    // Repeating too soon adds only 2 percent. With a stability of 900 and a gap of 450 the gain is
    // 0.7, so the stability becomes 1530, or 1800 if the episode was recalled.
    const double gain = gap < SPACING_FRAC * stability ? 0.02 : 0.4 + 0.6 * std::min(gap / stability, 1.0);
    episode.set("s", std::min(S_MAX, stability * (1 + gain + (recalled ? 0.3 : 0))));
    episode.set("last", now);
    episode.set("rep", episode.whole("rep", 1) + 1);
}

// The valence is a running mean: 0.6 lived twice and then 0 gives 0.4. The old count must be read
// before rehearse raises it. Importance takes the higher of the two plus a little for the
// repetition.
void merge(Record episode, const Record& again, double now) {
    const double times = repetitions(episode);
    episode.set("val", (episode.real("val") * times + again.real("val")) / (times + 1));
    episode.set("mag", std::max(episode.real("mag"), again.real("mag")));
    episode.set("imp", std::min(1.0, std::max(episode.real("imp"), again.real("imp")) + 0.05));
    rehearse(episode, now);
}

void forget_old_thoughts(Record memory, double now) {
    drop_if(memory.list("wm"), [=](const Record& item) { return now - item.real("t") > WM_TTL; });
}

// A thought with the same key is refreshed in place, so one experience never fills several of the
// few places.
void put_on_mind(Record memory, const Record& episode, double now) {
    forget_old_thoughts(memory, now);
    List thoughts = memory.list("wm");
    for (Record thought : thoughts) {
        if (thought.text("key") != episode.text("key")) continue;
        thought.set("t", now);
        thought.set("imp", std::max(thought.real("imp"), episode.real("imp")));
        thought.set("val", episode.get("val"));
        thought.set("rep", thought.whole("rep", 1) + 1);
        return;
    }
    // A copy, because encode goes on to store the episode itself and may change its stability.
    thoughts.append(episode.copy());
    keep_strongest(thoughts, WM_CAP, [=](const Record& one) { return activation(one, now); });
}

Record episode_of(const Record& event, double importance, double now) {
    Record episode{{"t", now}, {"last", now}, {"kind", cut(event.get("kind"))}, {"who", cut(event.get("who"))},
                   {"val", both(event, "val")}, {"mag", unit(event, "mag", 0.3)}, {"tags", clean_tags(event)},
                   {"imp", importance}, {"rep", 1}, {"s", STM_S * (1 + 2 * importance)}, {"key", key_of(event)}};
    for (const char* detail : {"ctx", "action"}) {
        // The event's own detail goes before the one in its data, which is used only when the
        // event has none at all. Empty ones are not stored.
        const Value own = event.get(detail), inner = event.record("data").get(detail);
        if (Text told = cut(own.kind() == Kind::Nil ? inner : own); !told.empty()) episode.set(detail, told);
    }
    return episode;
}


// --- what becomes of them

double long_stability(double importance) { return LTM_S * (1 + 3 * importance); }

void keep_for_long(List kept, Record episode) {
    const double importance = episode.real("imp"), times = repetitions(episode);
    for (Record known : kept) {
        if (known.text("key") != episode.text("key")) continue;
        const double before = repetitions(known);
        known.set("val", (known.real("val") * before + episode.real("val") * times) / (before + times));
        known.set("imp", std::max(known.real("imp"), importance));
        known.set("rep", int64_t(before + times));
        known.set("s", std::min(S_MAX, std::max(known.real("s", LTM_S), long_stability(importance)) * (1 + 0.4 * times)));
        known.set("last", std::max(known.real("last"), episode.real("last")));
        return;
    }
    episode.set("s", std::min(S_MAX, long_stability(importance) * (1 + 0.8 * (times - 1))));
    kept.append(episode);
}

// Enough of the same with somebody makes an opinion.
void generalize(Record memory, double now) {
    // Sums count, and valence weighted by count, for each pair of kind and person over both
    // stores.
    Record sums;
    for (const char* store : {"stm", "ltm"})
        for (Record episode : memory.list(store)) {
            const Text kind = episode.text("kind"), who = episode.text("who");
            Record sum = sums.ensure_record(who.empty() ? "avg:" + kind : fmt("avg:%s:%s", kind, who));
            sum.add("n", int64_t(repetitions(episode)));
            sum.add("val", episode.real("val") * repetitions(episode));
        }
    Record facts = memory.record("sem");
    for (auto [key, value] : sums) {
        const Record sum = value;
        const int64_t n = sum.whole("n");
        // An existing fact resting on as many or more cases stays. Episodes get forgotten and
        // their sums shrink, and the poorer sum must not replace the richer one.
        if (n < GENERALIZE_MIN || (facts.has(key) && facts.record(key).whole("n") >= n)) continue;
        // Three cases give a confidence of 0.5, nine give 0.75, and 0.95 is the ceiling.
        const double conf = std::min(0.95, double(n) / double(n + 3));
        facts.set(key, Record{{"val", sum.real("val") / double(n)}, {"conf", conf}, {"n", n}, {"t", now}});
    }
    evict_facts(facts, now);
}


// --- recall

// From 0 to 1; below 0 for a cue that names nothing.
double likeness(const Record& cue, const Record& episode) {
    const Text kind = cue.text("kind"), who = cue.text("who");
    const List tags = clean_tags(cue), own = episode.list("tags");
    double weight = 0, score = 0;
    // Only what the cue names adds to the weight, and the score is divided by it. A cue with the
    // right kind but the wrong person gives 0.35 / 0.65, about 0.54.
    auto count = [&](bool named, double part, double match) {
        if (!named) return;
        weight += part;
        score += part * match;
    };
    int64_t shared = 0;
    for (const Value& tag : tags) shared += own.has(tag);
    count(!kind.empty(), 0.35, kind == episode.text("kind"));
    count(!who.empty(), 0.3, who == episode.text("who"));
    // Measured against the tags of the cue alone, so further tags of the episode do no harm.
    count(!tags.empty(), 0.35, tags.empty() ? 0 : double(shared) / double(tags.size()));
    count(cue.get("val").is_number(), 0.2, 1 - std::min(2.0, std::fabs(cue.real("val") - episode.real("val"))) / 2);
    return weight > 0 ? score / weight : -1;
}

// memory refers to the stored record itself, which is how recall_and_rehearse changes it; copies()
// makes what callers get.
struct Candidate { Record memory; Text store; double strength = 0, score = 0; };

std::vector<Candidate> rank(const Record& agent, const Record& cue, double now, int64_t n) {
    const Record memory = agent.record("mem");
    std::vector<Candidate> found;
    List seen;
    // "wm" must come last: its thoughts are skipped when an episode with the same key was already
    // seen in the lasting stores.
    for (const char* store : {"ltm", "stm", "wm"})
        for (Record one : memory.list(store)) {
            const double like = likeness(cue, one), strong = strength(one, now);
            const bool known = store == std::string_view("wm") && seen.has(one.text("key"));
            seen.append(one.text("key"));
            // A cue that names nothing lets everything through with a likeness of 0.5, so strength
            // alone decides. Otherwise at least 0.15 is needed. Even a nearly faded episode keeps
            // 0.3 of its likeness as score.
            if (!known && (like < 0 || like >= 0.15)) found.push_back({one, store, strong, (like < 0 ? 0.5 : like) * (0.3 + 0.7 * strong)});
        }
    std::vector<Candidate> best;
    while (!found.empty() && int64_t(best.size()) < n) {
        size_t first = 0;
        // Picks the best n one by one; near ties go to the one found earlier, so "ltm" comes
        // before "stm". A comparison with such a tolerance is no valid ordering for std::sort.
        for (size_t i = 1; i < found.size(); ++i)
            if (found[i].score > found[first].score + SAME) first = i;
        best.push_back(found[first]);
        found.erase(found.begin() + int64_t(first));
    }
    return best;
}

List copies(const std::vector<Candidate>& all) {
    List copies;
    for (const Candidate& one : all) {
        Record copy = one.memory.copy();
        copy.set("score", one.score);
        copy.set("store", one.store);
        copy.set("strength", one.strength);
        copy.set("importance", copy.real("imp"));
        copies.append(copy);
    }
    return copies;
}

}


Record ensure(Record agent) { return part(agent, "mem"); }

// The six weights add up to 1. Novelty gives 0.12 the first time and shrinks, while familiarity
// grows to 0.08 by the fourth: together 0.12, then 0.08 after one time and 0.104 after four. Very
// strong emotion lifts the result to a flash whatever the rest says.
double importance(const Record& agent, const Record& event) {
    const double times = times_lived(agent.record("mem"), key_of(event)), emotion = emotional_weight(agent, event);
    const double sum = 0.38 * emotion + 0.12 / (1 + times) + 0.2 * goal_weight(agent, event) +
                       0.08 * std::min(1.0, 0.25 * times) + 0.1 * social_weight(agent, event) + 0.12 * threat_weight(event);
    return unit(emotion >= 0.85 ? std::max(sum, FLASH) : sum);
}

Place encode(Record agent, const Record& event, double now) {
    Record memory = ensure(agent);
    // Has to come before anything is stored, or the event would count itself among the times it
    // was lived before.
    const double weight = importance(agent, event);
    Record episode = episode_of(event, weight, now);
    put_on_mind(memory, episode, now);
    if (weight < THRESH_STM) return {weight, "wm", false};

    // An episode lived again within the hour is strengthened where it lies, even if the new event
    // is a flash.
    for (const char* store : {"ltm", "stm"})
        for (Record known : memory.list(store))
            if (known.text("key") == episode.text("key") && now - known.real("last", now) <= MERGE_WINDOW) {
                merge(known, episode, now);
                return {weight, store, true};
            }

    const bool flash = weight >= FLASH;
    const char* store = flash ? "ltm" : "stm";
    if (flash) episode.set("s", std::min(S_MAX, long_stability(weight)));
    // Stored first and evicted afterwards, so the new episode competes with the old ones for its
    // place.
    memory.list(store).append(episode);
    evict(memory.list(store), flash ? LTM_CAP : STM_CAP, now);
    return {weight, store, false};
}

int64_t consolidate(Record agent, double now) {
    Record memory = ensure(agent);
    List recent = memory.list("stm"), kept = memory.list("ltm"), staying;
    forget_old_thoughts(memory, now);

    int64_t moved = 0;
    for (Record episode : recent) {
        // Important episodes move once they are old enough, however faded they are. The rest, and
        // those still too young, stay until their strength falls below the limit.
        if (episode.real("imp") >= THRESH_LTM && age(episode, "t", now) >= CONSOLIDATE_DELAY) {
            keep_for_long(kept, episode);
            ++moved;
        } else if (strength(episode, now) >= FORGET_STRENGTH) {
            staying.append(episode);
        }
    }
    memory.set("stm", staying);
    // Comes after the move, so episodes just moved are judged by their new, longer stability.
    drop_if(kept, [=](const Record& one) { return strength(one, now) < FORGET_STRENGTH; });
    evict(kept, LTM_CAP, now);
    evict(staying, STM_CAP, now);
    // Last, so that opinions rest on what both stores still hold after forgetting.
    generalize(memory, now);
    return moved;
}


// Changes nothing in the agent; the time comes from the cue or else from the agent's own "t".
List recall(const Record& agent, const Record& cue, int64_t n) {
    return copies(rank(agent, cue, cue.real("now", agent.real("t")), n));
}

List recall_and_rehearse(const Record& agent, const Record& cue, double now, int64_t n) {
    const std::vector<Candidate> best = rank(agent, cue, or_zero(now), n);
    // Copied before rehearsing, so the caller sees the episodes as they were when recalled.
    const List recalled = copies(best);
    for (Candidate one : best) {
        // A thought fades by "t" and needs only that renewed; stored episodes gain stability.
        if (one.store == "wm") one.memory.set("t", or_zero(now));
        else rehearse(one.memory, or_zero(now), true);
    }
    return recalled;
}

// Inserts each thought by falling activation, with near ties in stored order, then cuts the tail.
// Expired thoughts are passed over here and not removed, as the agent is only read.
List working(const Record& agent, double now) {
    List active;
    for (Record thought : agent.record("mem").list("wm")) {
        if (now - thought.real("t") > WM_TTL) continue;
        int64_t place = 0;
        while (place < int64_t(active.size()) && activation(active.at(place), now) >= activation(thought, now) - SAME) ++place;
        active.insert(place, thought.copy());
    }
    while (active.size() > WM_FOCUS) active.erase(int64_t(active.size()) - 1);
    return active;
}

void clear_working(Record agent) { ensure(agent).set("wm", List()); }


Record fact(const Record& agent, const Text& key) {
    // Cut to the same length as in learn_fact, or facts with long names would not be found again.
    return agent.record("mem").record("sem").record(text::cut(key, 0, 2 * MAX_STR)).copy();
}

void learn_fact(Record agent, const Text& key, const Value& val, double conf, double now) {
    const Text name = text::cut(key, 0, 2 * MAX_STR);
    const double trust = clamp(or_zero(conf), 0.0, 0.99);
    // An infinite or undefined number would spoil each later average, so it is refused.
    const bool odd = val.kind() == Kind::Real && !std::isfinite(val.real(NAN));
    if (name.empty() || trust <= 0 || odd) return;

    Record facts = ensure(agent).record("sem"), known = facts.record(name);
    if (known.missing()) {
        facts.set(name, Record{{"val", val}, {"conf", trust}, {"n", 1}, {"t", or_zero(now)}});
        return evict_facts(facts, or_zero(now));
    }

    const Value before = known.get("val");
    // Numbers never contradict, they are averaged: 10 held at 0.6 and 20 told at 0.5 make about
    // 14.5 at confidence 0.8. Other values must be equal to agree. A contradiction told at 0.5
    // lowers 0.6 to 0.2 and keeps the old value; told again, it replaces it, with confidence 0.25.
    const double held = clamp(known.real("conf", 0.5), 0.0, 0.99), doubted = held - 0.8 * trust;
    const bool numbers = before.is_number() && val.is_number(), agrees = numbers || before == val;
    if (numbers) known.set("val", (before.real() * held + val.real() * trust) / (held + trust));
    if (agrees) {
        known.set("conf", std::min(0.99, 1 - (1 - held) * (1 - trust)));
        known.set("n", known.whole("n") + 1);
    } else if (doubted > 0.05) {
        known.set("conf", doubted);
    } else {
        known.set("val", val);
        known.set("conf", std::max(0.1, 0.5 * trust));
        known.set("n", 1);
    }
    known.set("t", or_zero(now));
    evict_facts(facts, or_zero(now));
}

// Counts what is stored, including thoughts that have expired but were not yet cleared away.
Sizes stats(const Record& agent) {
    const Record memory = agent.record("mem");
    return {memory.list("wm").size(), memory.list("stm").size(), memory.list("ltm").size(), memory.record("sem").size()};
}

}
