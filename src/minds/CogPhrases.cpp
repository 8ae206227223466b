// How CogLanguage learns from what it hears, and speaks as others do.
#include "minds/cog_language.h"

#include "minds/CogLexicon.h"
#include "minds/CogRand.h"
#include "minds/cog_tools.h"

#include "base/text.h"

namespace CogLanguage {

namespace {

using namespace cog;

constexpr size_t TOK_MAX = 3000, BI_MAX = 6000, PHR_MAX = 400;
constexpr size_t TOPICS_PER_TOK = 6, CTX_PER_TOK = 8;
constexpr size_t PHR_MIN_TOK = 2, PHR_MAX_TOK = 8, PHR_MAX_LEN = 80, PHR_PER_MSG = 4;
// Bounds the names kept with each phrase; `who_n` therefore stops at this number.
constexpr size_t WHO_TRACK = 4;                        // speakers of a phrase that are told apart
constexpr int64_t REUSE_MIN_EFF = 3;                   // how often, by how many: then it belongs to all
constexpr double REUSE_CAP = 0.25;
constexpr double HOSTILE = -0.3;
constexpr double DAY = 86400;

constexpr std::array UNSAFE{"http", "://", "www.", "@", ".com", ".ru", ".net", ".org", ".io", ".gg", ".me", "discord",
                            "telegram", "whatsapp"};

// Words of these kinds are still learned one by one; only whole phrases are kept from being said
// again.
bool is_never_reused(const Text& intent) { return intent == "insult" || intent == "flirt"; }

// Ways to reach somebody elsewhere are not passed on.
bool is_unsafe(const Text& text) {
    const Text small = text::lower(text);
    int64_t digits = 0, row = 0, longest = 0;
    // Counts digits in all and in the longest unbroken row. "12345" is caught by its row of 5, "12
    // 34 56 7" by its total of 7, since a space ends a row but not the total.
    for (const char c : small.view()) {
        row = c >= '0' && c <= '9' ? row + 1 : 0;
        digits += row > 0;
        longest = std::max(longest, row);
    }
    return longest >= 5 || digits >= 7 ||
           std::any_of(UNSAFE.begin(), UNSAFE.end(), [&](const char* marker) { return text::has(small, marker); });
}


// --- keeping within bounds

double recency(const Record& entry, double now) { return 1 / (1 + std::max(now - entry.real("t"), 0.0) / DAY); }

// The entries with the highest scores stay; sorted once, since there may be hundreds too many.
template <class Score> void prune(Record all, size_t most, Score score) {
    if (all.size() <= most) return;
    // Scores are negated so that the best come first, and equal scores are ordered by name, which
    // makes the choice repeatable. The names are collected beforehand, so nothing is erased while
    // the store is being walked.
    std::vector<std::pair<double, Text>> ranked;
    for (auto [name, value] : all) ranked.emplace_back(-score(value), name);
    std::sort(ranked.begin(), ranked.end());

    for (size_t i = most; i < ranked.size(); ++i) all.erase(ranked[i].second);
}

// A word heard 10 times but last a day ago scores 5, as much as one heard 5 times just now. Pairs
// carry no time and go by their count alone; a phrase gains half a point for each speaker told
// apart.
void prune_all(const Record& bank, size_t tokens, size_t pairs, size_t phrases, double now) {
    prune(bank.record("tok"), tokens, [=](const Value& one) { return one.record().real("n", 1) * recency(one, now); });
    prune(bank.record("bi"), pairs, [](const Value& one) { return one.real(); });
    prune(bank.record("phr"), phrases, [=](const Value& one) {
        return (one.record().real("n", 1) + 0.5 * one.record().real("who_n")) * recency(one, now);
    });
}

// A full store is cut by a tenth, so that this happens seldom.
size_t room_in(const Record& store, size_t most) { return store.size() > most ? most * 9 / 10 : most; }


// --- learning

void bump(Record weights, const Text& name, double by, size_t most) {
    weights.add(name, by);
    // The name just raised is ranked above all others. Otherwise a new topic with weight 1 would
    // be thrown out at once by heavier ones and could never grow.
    keep_best(weights, most, [&](const Text& one, const Value& weight) { return one == name ? 1e18 : weight.real(); });
}

void learn_word(Record words, const Text& token, const Text& topic, const Text& intent, double weight, double val, double now) {
    // A stop word is only counted and dated; topics, intents and value would say nothing about it.
    Record entry = words.record(token);
    if (entry.missing()) {
        entry = {{"n", 0}, {"val", 0.0}, {"topics", Record()}, {"ctx", Record()}, {"t", now}};
        words.set(token, entry);
    }
    entry.add("n", 1);
    entry.set("t", now);
    if (CogLexicon::is_stop_word(token)) return;

    // `n` was raised above, so it is at least 1. The first hearing takes over half the value
    // whole, 0.8 becoming 0.4; later ones weigh 1/n, but from the tenth on a steady 0.1, so the
    // word can still change its colour.
    entry.set("val", lerp(entry.real("val"), val / 2, std::max(0.1, 1 / entry.real("n"))));
    if (!topic.empty()) bump(entry.ensure_record("topics"), topic, 1, TOPICS_PER_TOK);
    // Smalltalk is what an intent falls back to, so it is not held as evidence for a word.
    if (intent != "smalltalk") bump(entry.ensure_record("ctx"), intent, weight, CTX_PER_TOK);
}

// The closing mark stays with its clause. In "Hi?!" the second mark becomes a clause of its own,
// and a last part without a mark is kept unless it is blank.
std::vector<Text> clauses_of(const Text& text) {
    std::vector<Text> clauses;
    std::string clause;
    for (std::string_view rest = text; !rest.empty();) {
        const char32_t c = text::next(rest);
        text::put(clause, c);
        if (std::u32string_view(U".!?;\n…").find(c) == std::u32string_view::npos) continue;
        clauses.emplace_back(clause);
        clause.clear();
    }
    if (!text::trim(clause).empty()) clauses.emplace_back(clause);
    return clauses;
}

// Needs two to eight tokens, at least one of them not a stop word, so bare filler is not
// collected.
bool is_phrase(const List& tokens, const Text& key) {
    bool says_something = false;
    for (Text token : tokens) says_something |= !CogLexicon::is_stop_word(token);
    return tokens.size() >= PHR_MIN_TOK && tokens.size() <= PHR_MAX_TOK && says_something && text::length(key) <= PHR_MAX_LEN;
}

void note_speaker(Record phrase, const Text& speaker) {
    Record speakers = phrase.ensure_record("wh");
    // Once the places are full, newcomers are not noted while those already known go on counting.
    // A nameless speaker is never noted, so phrases heard only from such speakers do not become
    // reusable.
    if (!speaker.empty() && (speakers.has(speaker) || speakers.size() < WHO_TRACK)) speakers.add(speaker, 1);
    phrase.set("who_n", speakers.size());
}

// Whether it is worth keeping.
bool learn_phrase(Record phrases, const Text& clause, const Text& key, Understanding heard, const Text& speaker, double now) {
    Record phrase = phrases.record(key);
    if (is_never_reused(heard.intent)) {
        if (!phrase.missing()) phrase.set("intent", heard.intent);       // nor is it from now on
        return false;
    }
    // Judged by this one hearing: a hostile or filtered clause neither creates the phrase nor adds
    // to its count.
    if (heard.val < HOSTILE || !filter_ok(clause)) return false;

    if (phrase.missing()) {
        phrase = {{"text", key}, {"n", 0}, {"intent", heard.intent}, {"topic", heard.topic}, {"val", 0.0}, {"who_n", 0}, {"wh", Record()}};
        phrases.set(key, phrase);
    }
    phrase.add("n", 1);
    phrase.set("t", now);
    // With the weight 1/n this is the plain mean of all hearings: 0.6 and then 0.2 give 0.4. `n`
    // must be raised first, or the first hearing would divide by zero.
    phrase.set("val", lerp(phrase.real("val"), heard.val, 1 / phrase.real("n")));
    // Only smalltalk gives way to another intent. A phrase once marked as insult or flirt
    // therefore stays marked, however kindly it is used later.
    if (phrase.text("intent") == "smalltalk") phrase.set("intent", heard.intent);
    if (phrase.text("topic").empty()) phrase.set("topic", heard.topic);
    note_speaker(phrase, speaker);
    return true;
}

void learn_phrases(Record bank, const Text& text, const Meta& meta, double now) {
    // Tested on the whole message before it is split, so an address spread over several clauses is
    // still found, and then none of its clauses is kept.
    if (is_unsafe(text)) return;
    // Speakers are stored under a derived key rather than their name; the phrase only needs to
    // tell them apart.
    const Text speaker = meta.who.empty() ? Text() : CogRand::hex8("spk|" + meta.who);
    const std::vector<Text> clauses = clauses_of(text);
    size_t learned = 0;
    for (const Text& clause : clauses) {
        const List tokens = tokenize(clause);
        const Text key = text::join(tokens, " ");
        if (!is_phrase(tokens, key)) continue;

        Understanding heard = analyze(bank, clause, tokens);
        // A hint speaks of the whole message. With several clauses it is unclear which one it
        // means, so each keeps the intent found for it.
        if (clauses.size() == 1 && is_intent(meta.intent_hint)) heard.intent = meta.intent_hint;
        learned += learn_phrase(bank.record("phr"), clause, key, heard, speaker, now);
        // Only clauses that were kept count towards the limit, so rejected ones at the start do
        // not crowd out good ones behind them.
        if (learned == PHR_PER_MSG) return;
    }
}


// --- speaking

int64_t speakers_of(const Record& phrase) {
    // Each speaker counts for two at most. One who says a phrase ten times gives 2 and does not
    // reach REUSE_MIN_EFF, nor do two who say it once each; if one of those repeats it, the sum is
    // 3 and it may be used.
    int64_t count = 0;
    for (auto [speaker, times] : phrase.record("wh")) count += std::min<int64_t>(times.whole(), 2);
    return count;
}

// Intent, value, bounds and filter are tested again here, because the value and intent of a stored
// phrase go on changing after it was let in.
bool is_reusable(const Record& phrase) {
    const Text text = phrase.text("text");
    const size_t words = text::split(text, " ").size();
    return phrase.whole("who_n") >= 2 && speakers_of(phrase) >= REUSE_MIN_EFF && !is_never_reused(phrase.text("intent")) &&
           phrase.real("val") >= HOSTILE && !text.empty() && text::length(text) <= PHR_MAX_LEN && words >= PHR_MIN_TOK &&
           words <= PHR_MAX_TOK && !is_unsafe(text) && filter_ok(text);
}

Text learned_line(const Record& phrases, const Text& intent, const Text& topic, const Text& seed) {
    List lines;
    std::vector<double> weights;
    // Walked in order of name, so that the same seed picks the same line whatever the order in the
    // record.
    for (const Text& key : sorted_names(phrases)) {
        const Record phrase = phrases.record(key);
        if (phrase.text("intent") != intent || !is_reusable(phrase)) continue;
        const Text about = phrase.text("topic");
        lines.append(phrase.text("text"));
        // A phrase with a speaker count of 3 weighs 6 if its topic fits, 3 if either topic is
        // unknown and 0.9 if it is about something else, which makes it rare but not impossible.
        weights.push_back(double(speakers_of(phrase)) * (topic.empty() || about.empty() ? 1 : about == topic ? 2 : 0.3));
    }
    return text::first_upper(CogRand::pick_weighted(lines, weights, seed + "|lang|phr").text());
}

// Grows with experience: after 150 messages and with openness 0.5 it is 0.25 * 0.5 * 0.8 = 0.1.
// Even the most open character with 300 messages or more stays at one in four.
double reuse_share(const Record& bank, const Record& persona) {
    return REUSE_CAP * unit(bank.real("n_msgs") / 300) * (0.6 + 0.4 * unit(persona, "openness", 0.5));
}

}


Understanding observe(Record bank, const Text& whole, const Meta& meta, double time) {
    const double now = or_zero(time);
    const Text text = text::cut(whole, 0, MAX_TEXT);
    // The message is understood before its words are learned, so it does not colour its own
    // reading. A message without tokens is still counted but teaches nothing.
    const Understanding heard = understand(bank, text);
    const List tokens = tokenize(text);
    bank.add("n_msgs", 1);
    if (tokens.empty()) return heard;

    const bool hinted = is_intent(meta.intent_hint);
    // A hint counts in full, a guess only as far as it is trusted, though never below 0.2. In the
    // same way a known outcome takes the place of the value read from the words.
    const double weight = hinted ? 1 : clamp(heard.confidence, 0.2, 1.0);
    const double val = std::isfinite(meta.outcome_val) ? both(meta.outcome_val) : heard.val;
    List seen;
    for (Text token : tokens) {
        // A word repeated within one message counts once, so shouting it does not make it common.
        // Pairs below are counted each time they occur.
        if (seen.has(token)) continue;
        seen.append(token);
        learn_word(bank.record("tok"), token, heard.topic, hinted ? meta.intent_hint : heard.intent, weight, val, now);
    }
    for (int64_t i = 1; i < int64_t(tokens.size()); ++i)
        bank.record("bi").add(fmt("%s %s", tokens.at(i - 1), tokens.at(i)), 1);
    learn_phrases(bank, text, meta, now);
    // Store number 3001 of the words brings them down to 2700, not 3000, so the next few hundred
    // new words cost no sorting.
    prune_all(bank, room_in(bank.record("tok"), TOK_MAX), room_in(bank.record("bi"), BI_MAX), room_in(bank.record("phr"), PHR_MAX), now);
    return heard;
}

void forget(Record bank, double time) {
    constexpr double STALE = 6 * DAY, PHRASE_STALE = 10 * DAY, SINGLE_STALE = 2 * DAY;
    const double now = or_zero(time);
    migrate(bank);
    Record words = bank.record("tok"), pairs = bank.record("bi"), phrases = bank.record("phr");
    for (auto [token, value] : words) {
        const Record entry = value;
        // Age alone removes only words heard too seldom to be trusted; the others leave through
        // prune_all when space runs out.
        if (entry.missing() || (entry.whole("n") < LEARN_MIN_N && now - entry.real("t") > STALE)) {
            words.erase(token);
            continue;
        }
        for (const char* part : {"topics", "ctx"}) {
            Record weights = entry.record(part);
            for (auto [name, weight] : weights) {
                // Fades by 2 percent for each call, not by time, so how often forget is called
                // sets the pace: a weight of 1 that is not renewed lasts about 150 calls.
                if (weight.real() * 0.98 < 0.05) weights.erase(name);
                else weights.set(name, weight.real() * 0.98);
            }
        }
    }
    // Pairs heard once are kept while there is plenty of room, as they may still recur.
    if (pairs.size() > BI_MAX / 2)
        for (auto [pair, count] : pairs)
            if (count.whole() <= 1) pairs.erase(pair);
    for (auto [key, value] : phrases) {
        const Record phrase = value;
        const double unheard = now - phrase.real("t");
        // A phrase with fewer than two speakers gets two days to find another; after that ten days
        // of silence end any phrase.
        if (phrase.missing() || unheard > PHRASE_STALE || (unheard > SINGLE_STALE && phrase.whole("who_n") < 2)) phrases.erase(key);
    }
    // Cuts to the full bounds, without the extra tenth that observe takes off an overfull store.
    prune_all(bank, TOK_MAX, BI_MAX, PHR_MAX, now);
}

// Now and then says something learned, otherwise one of the given `lines`. An unknown intent is
// treated as smalltalk. Each draw adds its own ending to the seed, so the same seed and bank give
// the same answer while the draws stay apart. If no learned phrase fits, the empty line leads on
// to `lines`.
Text compose(Record bank, const Text& intent, const Text& topic, const Record& persona, const Text& seed, const List& lines) {
    migrate(bank);
    const Text wanted = is_intent(intent) ? intent : Text("smalltalk");
    if (!is_never_reused(wanted) && CogRand::chance(seed + "|lang|reuse", reuse_share(bank, persona)))
        if (Text line = learned_line(bank.record("phr"), wanted, topic, seed); !line.empty()) return line;
    return fmt("%s", CogRand::pick(lines, seed + "|lang|bank"));
}

Stats stats(Record bank) {
    migrate(bank);
    size_t reusable = 0;
    // Counts with the same test that compose applies, so it shows how many phrases could really be
    // spoken.
    for (auto [key, phrase] : bank.record("phr")) reusable += is_reusable(phrase);
    return {bank.whole("n_msgs"), bank.record("tok").size(), bank.record("bi").size(), bank.record("phr").size(), reusable};
}

}
