/*
 * Turns a chat message into an intent, a topic, a mood and a confidence. understand cuts the text
 * and has tokenize make folded words of it; analyze feeds these to a Reading, which scores each
 * word by the lexicon and by what the bank has learned, then adds signs of a question, the
 * filter's verdict and smiles. Reading takes the words in order, because a negation reaches
 * forward, and result is asked for last. The bank belongs to the caller, while the filter is one
 * for the whole program. curious_about uses the same words to pick those worth asking about.
 */
#include "minds/cog_language.h"

#include "minds/CogLexicon.h"
#include "minds/cog_tools.h"

#include "base/text.h"

namespace CogLanguage {

namespace {

using namespace cog;

constexpr size_t MAX_TOKENS = 64, TRACE_MAX = 8, CURIOUS_MAX = 5;
constexpr double INTENT_FROM = 0.5, TOPIC_FROM = 0.3;  // scores below say nothing

// How loud an intent is, and within which mood it stays.
struct Tone { const char* intent; double factor, least, most; };
// The factors settle close calls: one insulting word scores 1.6 and so beats a greeting at the
// start, which has 1.5. The bounds hold whatever the words say, so an insult with a smile still
// has a mood of -0.5 or less.
constexpr Tone TONES[] = {{"insult", 1.6, -1, -0.5}, {"help_request", 1.6, -1, 1}, {"flirt", 1.2, 0.4, 1}, {"thanks", 1.2, 0.4, 1},
                          {"greet", 1, 0.2, 1},      {"brag", 1, 0.3, 1},          {"joke", 1, 0.3, 1},    {"complain", 1, -1, -0.25}};
constexpr std::array ENDINGS{".com", ".ru", ".net", ".org", ".io", ".gg", ".me", ".su", ".xyz"};

Filter filter;

Tone tone_of(const Text& intent) {
    for (const Tone& tone : TONES)
        if (intent == tone.intent) return tone;
    // An intent without a row keeps its plain score and may have any mood from -1 to 1.
    return {"", 1, -1, 1};
}


// --- letters and words

char32_t fold(char32_t c) {
    if (c >= U'A' && c <= U'Z') return c + 32;
    if (c >= U'А' && c <= U'Я') return c + 32;
    // The Cyrillic letters before А lie 0x50 below their small forms, not 32. Ё becomes ё here and
    // then е in the next line, so both spellings are one word.
    if (c >= 0x400 && c <= 0x40f) c += 0x50;
    return c == U'ё' ? U'е' : c;
}

bool is_digit(char32_t c) { return c >= U'0' && c <= U'9'; }

// Expects a folded character: capitals are no letters here, and neither is anything outside a-z
// and а-я.
bool is_letter(char32_t c) { return (c >= U'a' && c <= U'z') || (c >= U'а' && c <= U'я'); }

bool is_link(const Text& chunk) {
    const Text whole = text::lower(chunk);
    if (text::has(whole, "://") || text::starts(whole, "www.") || text::has(whole, "@")) return true;
    if (text::has(whole, ".") && text::has(whole, "/")) return true;

    std::string_view rest = whole;
    // Closing punctuation is taken off first, so that "site.ru!" is still seen to end in ".ru". A
    // bare ".ru" is no link, as something has to stand before the ending.
    rest = rest.substr(0, rest.find_last_not_of(".,!?;:()\"'") + 1);
    return std::any_of(ENDINGS.begin(), ENDINGS.end(),
                       [&](std::string_view end) { return rest.size() > end.size() && text::ends(rest, end); });
}

bool is_short_code(std::string_view chunk) { return chunk.size() > 2 && chunk.front() == ':' && chunk.back() == ':'; }

// Gathers letters until a word is complete.
class Word {
public:
    void add(char32_t c) {
        text::put(letters_, c);
        ++length_;
        has_letter_ |= is_letter(c);
    }
    void finish(List words) {
        // Bare numbers are dropped, and so are single letters except "я". The length is in
        // characters, not bytes, and a word that is too long is left out whole rather than cut.
        const bool counts = has_letter_ && (length_ >= 2 || letters_ == "я") && length_ <= MAX_WORD_LEN;
        if (counts && words.size() < MAX_TOKENS) words.append(letters_);
        *this = {};
    }

private:
    std::string letters_;
    int64_t length_ = 0;
    bool has_letter_ = false;
};

void split_words(std::string_view chunk, List words) {
    Word word;
    while (!chunk.empty()) {
        const char32_t c = fold(text::next(chunk));
        // Apostrophes are skipped without ending the word, so "don't" becomes "dont". Any other
        // sign ends it.
        if (c == U'\'' || c == U'’') continue;
        if (is_digit(c) || is_letter(c)) word.add(c);
        else word.finish(words);
    }
    word.finish(words);
}


// --- one message

double count_of(std::string_view text, std::string_view what) {
    double count = 0;
    // Matches do not overlap: "(((" holds "((" once. `what` must not be empty, or the search would
    // stay where it is forever.
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += what.size()) ++count;
    return count;
}

double smiles_in(const Text& text) {
    const Text small = text::lower(text);
    double sum = 0;
    for (const char* glad : {":)", "=)", "<3", ":d"}) sum += 0.3 * count_of(small, glad);
    for (const char* sad : {":(", "(("}) sum -= 0.3 * count_of(small, sad);
    // Three ":)" would make 0.9 and are held at 0.5. ":((" counts both as ":(" and as "((", which
    // makes -0.6 and is held at -0.5.
    return clamp(sum, -0.5, 0.5);
}

class Reading {
public:
    Reading(const Record& bank, const List& tokens) : known_words_(bank.record("tok")), tokens_(tokens) {
        for (int64_t i = 0; i < int64_t(tokens.size()); ++i) read(tokens.at(i), i == 0);
    }

    void ask(bool marked) {
        intents_.add("ask", marked ? 1.5 : 1.0);
        explain("question");
    }
    void refuse() {
        intents_.add("insult", 1.5);
        explain("filter");
    }

    Understanding result(double smiles, double exposure) const {
        Understanding found;
        double best = 0, second = 0;
        for (const char* intent : INTENTS) {
            const double score = intents_.real(intent) * tone_of(intent).factor;
            // Keeps the runner-up in one pass: when a score of 1.6 follows a best of 1, the 1
            // becomes second before best is replaced. On equal scores the intent that stands first
            // in INTENTS wins.
            second = std::max(second, std::min(score, best));
            if (score <= best) continue;
            found.intent = intent;
            best = score;
        }
        // The loop may have picked an intent on a weak score. Zeroing both scores also sends the
        // confidence below down its path for small talk.
        if (best < INTENT_FROM) {
            found.intent = "smalltalk";
            best = second = 0;
        }
        double loudest = TOPIC_FROM;
        for (const char* topic : TOPICS) {
            if (topics_.real(topic) <= loudest) continue;
            found.topic = topic;
            loudest = topics_.real(topic);
        }

        const Tone tone = tone_of(found.intent);
        found.val = clamp(both((sentiment_ + smiles) * 0.6), tone.least, tone.most);
        found.coverage = content_ ? double(known_) / double(content_) : 0;
        // A rival costs up to half of this part. A lone score of 1.5 gives 0.45 * 1.5 / 2.5 =
        // 0.27; with all words known and no exposure, context adds 0.3 and the confidence is 0.57.
        const double clear = best > 0 ? 0.45 * best / (best + 1) * (1 - 0.5 * second / best) : 0;
        const double context = best > 0 ? 0.3 * found.coverage + 0.2 * exposure : 0.2 * found.coverage + 0.1 * exposure;
        found.confidence = tokens_.empty() ? 0 : unit(clear + context);
        found.unknown = unknown_;
        found.trace = trace_;
        return found;
    }

private:
    void explain(const Text& why) {
        if (trace_.size() < TRACE_MAX) trace_.append(why);
    }

    void read(const Text& token, bool first) {
        const CogLexicon::Meaning meaning = CogLexicon::look_up(token, tokens_.size());
        const Record learned = known_words_.record(token);
        const bool content = !CogLexicon::is_stop_word(token);
        if (content) count(token, meaning.found || !learned.missing());

        for (const Text& intent : meaning.intents) {
            // A greeting weighs more as the first word, where it is most likely meant as one.
            intents_.add(intent, first && intent == "greet" ? 1.5 : 1.0);
            explain(fmt("seed:%s<-%s", intent, token));
        }
        for (const Text& topic : meaning.topics) topics_.add(topic, 1.0);
        if (CogLexicon::is_negator(token)) {
            // The negation reaches the next two words, so "not very good" still turns "good"
            // around. The first word with a mood uses it up, and 0.5 becomes -0.4, since "not
            // good" is milder than "bad".
            negated_ = 2;
            return;
        }
        if (meaning.val != 0) {
            sentiment_ += meaning.val * (negated_ > 0 ? -0.8 : 1);
            negated_ = 0;
        }
        if (content && learned.whole("n") >= LEARN_MIN_N) recall(token, learned, meaning.found);
        if (negated_ > 0) --negated_;
    }

    void count(const Text& token, bool known) {
        ++content_;
        known_ += known;
        if (!known && text::length(token) >= 3) unknown_.append(token);
    }

    // What the bank has learned about a word. Its own mood counts only where nobody else knows the word.
    void recall(const Text& token, const Record& learned, bool in_lexicon) {
        // Trust grows with use and is full at 8 sightings. A word seen 8 times, 6 of them with one
        // intent, adds 0.6 to it; after 4 sightings, 2 with the intent, it adds 0.2. One learned
        // word stays below the 1.0 of a seed word.
        const double seen = learned.real("n"), trust = std::min(1.0, seen / 8);
        if (!in_lexicon) sentiment_ += learned.real("val") * std::min(1.0, seen / 6) * 0.6;
        for (auto [intent, weight] : learned.record("ctx")) {
            const double part = 0.8 * trust * unit(weight.real() / seen);
            intents_.add(intent, part);
            if (part > 0.2) explain(fmt("learned:%s<-%s", intent, token));
        }
        for (auto [topic, weight] : learned.record("topics")) topics_.add(topic, 0.6 * trust * unit(weight.real() / seen));
    }

    Record known_words_, intents_, topics_;
    List tokens_, unknown_, trace_;
    double sentiment_ = 0;
    int negated_ = 0, content_ = 0, known_ = 0;
};

}


bool filter_ok(const Text& text) {
    if (!filter) return true;
    const Value answer = filter(text);
    // An answer in text must match exactly: if the filter returns "hi" for "hi ", the message
    // counts as refused.
    return answer.is_text() ? answer == text : answer.flag(true);
}

bool is_intent(const Text& id) { return is_one_of(id, INTENTS); }

Understanding analyze(const Record& bank, const Text& text, const List& tokens) {
    Reading reading(bank, tokens);
    const bool marked = text::has(text, "?");
    // The sign is looked for in the raw text because the tokens have no punctuation. Without it, a
    // question word at the start or the particle "ли" will do, with the smaller score.
    if (marked || CogLexicon::is_question_word(tokens.at(0)) || (tokens.size() >= 2 && tokens.has("ли"))) reading.ask(marked);
    if (!filter_ok(text)) reading.refuse();
    return reading.result(smiles_in(text), unit(bank.real("n_msgs") / 200));
}


Record create() {
    Record bank;
    migrate(bank);
    return bank;
}

// Adds only what is missing, so it can run on each call and leaves a filled bank as it is.
void migrate(Record bank) {
    if (!bank.has("v")) bank.set("v", 1);
    for (const char* part : {"tok", "bi", "phr"}) bank.ensure_record(part);
    if (!bank.has("n_msgs")) bank.set("n_msgs", 0);
}

void set_filter(Filter chosen) { filter = std::move(chosen); }


Understanding understand(Record bank, const Text& whole) {
    migrate(bank);
    const Text text = text::cut(whole, 0, MAX_TEXT);
    return analyze(bank, text, tokenize(text));
}

List tokenize(const Text& whole) {
    std::string text(text::cut(whole, 0, MAX_TEXT).view());
    // The split below knows only spaces, so words on different lines would otherwise stay one
    // chunk.
    for (char& c : text)
        if (c == '\n' || c == '\t' || c == '\r') c = ' ';

    List words;
    // Links must be sorted out while the chunk is whole; split_words would make "site" and "ru" of
    // "site.ru".
    for (const Text& chunk : text::split(text, " ", false))
        if (!is_link(chunk) && !is_short_code(chunk)) split_words(chunk, words);
    return words;
}

List curious_about(Record bank, const Text& text) {
    constexpr size_t LONG = 100;                       // words that count only in short messages don't here
    migrate(bank);
    List fresh, rare;
    for (Text token : tokenize(text)) {
        const Record known = bank.record("tok").record(token);
        const bool common = CogLexicon::is_stop_word(token) || text::length(token) < 3 || CogLexicon::look_up(token, LONG).found;
        if (common || known.whole("n") >= LEARN_MIN_N || fresh.has(token) || rare.has(token)) continue;
        (known.missing() ? fresh : rare).append(token);
    }
    // Words never seen come first, those seen too seldom after them, and the cut takes from the
    // end. Of 4 new and 3 rare words, all 4 new ones and 1 rare one remain.
    for (const Value& token : rare) fresh.append(token);
    while (fresh.size() > CURIOUS_MAX) fresh.erase(int64_t(fresh.size()) - 1);
    return fresh;
}

}
