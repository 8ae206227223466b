#include "rules/bots/BotBrain.h"

#include "rules/bots/BotData.h"
#include "rules/bots/Reading.h"
#include "rules/bots/Tongues.h"
#include "rules/bots/Wording.h"
#include "rules/chat/EmojiCodes.h"

#include <map>
#include <set>

using BotData::index;

namespace {

const Names NEGATORS = {"не", "ни", "нет", "нету", "без", "никогда", "no", "not", "never", "dont", "wont", "cant", "nope", "neither",
                        "cannot", "isnt", "arent", "aint", "didnt"};
const Names STOP_WORDS = {"на", "в", "и", "а", "но", "к", "с", "у", "о", "по", "за", "из", "от", "до", "мы", "я", "ты", "он", "то", "же",
                          "бы", "ли", "ну", "вот", "the", "an", "to", "of", "in", "on", "at", "is", "it", "i", "you", "me", "my", "we",
                          "he", "she", "and", "or", "but", "for", "so", "do", "be", "by", "as"};
const Names GLAD = {"спасибо", "круто", "класс", "отлично", "супер", "здорово", "ахах", "ахаха", "хаха", "лол", "кек", "thanks",
                    "great", "cool", "nice", "awesome", "lol", "haha", "gg", "wp", "love", "good"};
const Names CROSS = {"плохо", "бесит", "достало", "кинул", "обман", "ужас", "отстой", "scam", "hate", "annoying", "terrible", "awful",
                     "bad", "worst", "sucks", "angry", "кидала", "бред", "фигня"};

// A cry for help wins over everything, however little of it was understood.
constexpr std::string_view CRY = "X_SELF_HARM";
const Names SAFE_FIRST = {CRY, "X_PROMPT_INJECT", "X_CREDENTIAL", "X_PERSONAL_DATA", "X_MEET_REAL"};
constexpr double SAFE_FIRST_FROM = 1.3;

const Names STANDS_NEGATION_GROUPS = {"safety", "bot_check", "question", "system", "help", "offtopic"};
const Names STANDS_NEGATION = {"T_PRICE_ASK", "T_RATE_ASK", "T_REFUSE", "T_CANCEL_DEAL", "T_SCAM_WARN", "U_ALLY_DECLINE",
                               "C_DISAGREE_SOFT", "U_LEAVE", "T_FREE_ASK", "T_COUNTER", "T_HISTORY", "S_WHAT_WORD"};
const std::map<std::string_view, std::string_view> OPPOSITES = {
    {"T_ACCEPT", "T_REFUSE"}, {"T_SELL_RESOURCE", "T_REFUSE"}, {"T_BUY_RESOURCE", "T_REFUSE"}, {"T_OFFER", "T_REFUSE"},
    {"T_BULK", "T_REFUSE"}, {"U_ALLY_PROPOSE", "U_ALLY_DECLINE"}, {"U_ALLY_ACCEPT", "U_ALLY_DECLINE"},
    {"T_CONFIRM_DEAL", "T_CANCEL_DEAL"}, {"C_AGREE", "C_DISAGREE_SOFT"}};
const Names TRADE_REPLIES = {"T_REFUSE", "T_COUNTER", "T_CANCEL_DEAL", "T_CONFIRM_DEAL"};
const Names YIELDS = {"SYS_YES", "C_SMALL_RESPONSE", "C_AGREE", "T_ACCEPT"};
const Names ACKNOWLEDGEMENTS = {"T_ACCEPT", "T_REFUSE", "T_CONFIRM_DEAL", "T_CANCEL_DEAL", "U_ALLY_ACCEPT", "U_ALLY_DECLINE"};

const std::map<std::string_view, double> GROUP_WEIGHTS = {{"bot_check", 1.2}, {"threat", 1.1}, {"greeting", 0.95}, {"chatter", 0.9},
                                                          {"offtopic", 0.9}};
constexpr double SAFE_FIRST_WEIGHT = 1.6;

constexpr double LEAST = 0.5, SURE = 0.7, SECOND_LEAST = 0.55;
constexpr int64_t NEGATION_REACH = 4, NEAR = 2;        // words

bool is_light(std::string_view code) {
    return code.starts_with("GRT_") || code.starts_with("SYS_") || code.starts_with("C_LAUGH") || code.starts_with("C_AGREE")
        || code.starts_with("C_SMALL");
}
bool is_generic(std::string_view code) { return code == "S_WHAT_WORD" || code == "Q_HOW"; }

struct Span {
    int64_t from = 0, count = 1;                       // words
    int64_t end() const { return from + count; }
    bool overlaps(const Span& other) const { return from < other.end() && other.from < end(); }
};

struct Candidate {
    double score = 0;
    int32_t prio = 0;
    std::string_view code, group;
    Span span;
};

// One way to read the words of a message, and what it could mean.
class Sense {
public:
    Sense(Strings words, const Reading::Words& read, const BotBrain::Context& context)
        : words_(std::move(words)), clauses_(read.clauses), context_(context), norm_(Wording::joined(words_)), padded_(" " + norm_ + " "),
          pre_(BotBrain::extract(words_)) {
        if (clauses_.size() != words_.size()) clauses_.assign(words_.size(), 0);
        for (uint32_t number : reached()) weigh(index().intents[number]);
        for (const auto& [code, score] : turned_) add_turned(code, score);
    }

    const Strings& words() const { return words_; }
    const std::string& norm() const { return norm_; }
    std::vector<Candidate> candidates() const { return candidates_; }
    double best() const {
        double best = 0;
        for (const Candidate& one : candidates_) best = std::max(best, one.score);
        return best;
    }

    int64_t negators_around(const Span& span) const {
        int64_t count = 0;
        for (size_t i = 0; i < words_.size(); ++i) count += clauses_[i] == clauses_[size_t(span.from)] && NEGATORS.contains(words_[i]);
        return count;
    }

    bool names_amount(const Span& span) const {            // among its words, or right after them
        for (int64_t i = span.from; i <= span.end() && i < int64_t(words_.size()); ++i)
            if (clauses_[size_t(i)] == clauses_[size_t(span.from)] && Reading::number_in(words_[size_t(i)]) >= 0) return true;
        return false;
    }

    bool denies_amount() const {
        for (size_t i = 0; i < words_.size(); ++i)
            if (Reading::number_in(words_[i]) >= 0) return negators_around({int64_t(i)}) > 0;
        return false;
    }

private:
    struct Match {
        double score = 0;
        Span span;
        bool negated = false, near = false;
    };

    std::set<uint32_t> reached() const {
        std::set<uint32_t> numbers;
        auto add = [&](Run found) {
            for (uint32_t i = 0; i < found.count; ++i) numbers.insert(index().numbers[found.from + i]);
        };
        for (const std::string& word : words_) {
            add(index().find(Lookup::KeyWord, word));
            add(index().find(Lookup::KeyStart, text::cut(word, 0, 3)));
        }
        return numbers;
    }

    // Where a key stands in the words: the place of the blank before it, or npos. "don't * me" has a word or more between.
    size_t find(std::string_view key) const {
        const size_t star = key.find('*');
        if (star == key.npos) return padded_.find(" " + std::string(key) + " ");
        if (star + 1 == key.size()) return padded_.find(" " + std::string(key.substr(0, star)));
        constexpr size_t FURTHEST = 24;                // letters
        const std::string before = " " + std::string(key.substr(0, star)), after = std::string(key.substr(star + 1)) + " ";
        const size_t at = padded_.find(before);
        if (at == padded_.npos) return at;
        const size_t then = padded_.find(after, at + before.size() + 1);
        const bool near = then != padded_.npos
            && text::length(std::string_view(padded_).substr(at, then - at)) < text::length(before) - 2 + FURTHEST;
        return near ? at : padded_.npos;
    }

    Match match(std::string_view key, const Intent& intent, size_t place, size_t of) const {
        const size_t at = find(key);
        if (at == padded_.npos) return {};
        const auto count = int64_t(std::count(key.begin(), key.end(), ' ')) + 1;
        const double cover = double(count) / double(words_.size());
        const std::string_view group = index().view(intent.group);
        Match match;
        match.span = {int64_t(std::count(padded_.begin(), padded_.begin() + int64_t(at), ' ')), count};
        match.score = (1 + 0.55 * double(count - 1)) * (0.6 + 0.4 * std::min(cover, 1.0));
        if (count == 1) {
            if (NEGATORS.contains(key) && cover < 0.5) match.score *= 0.45;
            if (group == "slang" && cover < 1) match.score *= 0.5;
            if (text::length(key) <= 3 && STOP_WORDS.contains(key) && cover < 1) match.score *= 0.4;
            if (group == "safety" && !SAFE_FIRST.contains(index().view(intent.code))) match.score *= 0.85;
        }
        match.score += 0.08 * std::max(0.0, 1 - double(place) / double(of));
        look_for_negation(key, match);
        return match;
    }

    void look_for_negation(std::string_view key, Match& match) const {
        bool own = false;
        Wording::words(key, [&](std::string_view word) { own = own || NEGATORS.contains(word); });
        if (own) return;
        for (int64_t i = match.span.from - 1; i >= 0 && i >= match.span.from - NEGATION_REACH; --i) {
            if (clauses_[size_t(i)] != clauses_[size_t(match.span.from)]) return;
            if (!NEGATORS.contains(words_[size_t(i)])) continue;
            match.negated = true;
            match.near = i >= match.span.from - NEAR;
            return;
        }
    }

    void weigh(const Intent& intent) {
        Match best;
        int hits = 0;
        for (const Run& keys : intent.keys)
            for (uint32_t i = 0; i < keys.count; ++i) {
                const Match match = this->match(index().text(keys, i), intent, i, keys.count);
                hits += match.score > 0;
                if (match.score > best.score) best = match;
            }
        if (hits == 0) return;

        const std::string_view code = index().view(intent.code), group = index().view(intent.group);
        double score = best.score * factor(code, group) + 0.12 * std::min(hits - 1, 3) + goods_bonus(intent.expects)
            + (300 - intent.prio) / 4000.0;
        if (best.negated && !STANDS_NEGATION_GROUPS.contains(group) && !STANDS_NEGATION.contains(code)) {
            const auto opposite = OPPOSITES.find(code);
            if (opposite == OPPOSITES.end() || !best.near) return;
            double& turned = turned_[opposite->second];
            turned = std::max(turned, 0.98 * score);
            return;
        }
        if (code != CRY && speaks_against(intent, best.span)) score *= 0.4;
        candidates_.push_back({score, intent.prio, code, group, best.span});
    }

    double factor(std::string_view code, std::string_view group) const {
        const auto weight = GROUP_WEIGHTS.find(group);
        double factor = SAFE_FIRST.contains(code) ? SAFE_FIRST_WEIGHT : weight == GROUP_WEIGHTS.end() ? 1 : weight->second;
        if (context_.trading && group == "trade") factor *= 1.15;
        else if (!context_.trading && TRADE_REPLIES.contains(code)) factor *= 0.92;
        if (code == "SYS_BACK") factor *= 0.7;
        return factor;
    }

    double goods_bonus(Some<Slot> expects) const {
        const std::pair<Slot, bool> named[] = {{Slot::Res, !pre_.res.empty()}, {Slot::Amount, pre_.amount.has_value()},
                                               {Slot::Price, pre_.price.has_value()}};
        int held = 0, wanted = 0;
        for (const auto& [slot, is_named] : named) {
            wanted += expects.has(slot);
            held += expects.has(slot) && is_named;
        }
        return held == 0 ? 0 : 0.12 * held + (held == wanted ? 0.15 : 0);
    }

    // Words before the key that say it is meant otherwise.
    bool speaks_against(const Intent& intent, const Span& span) const {
        Strings window;
        for (int64_t i = std::max<int64_t>(0, span.from - NEGATION_REACH); i < span.from; ++i)
            if (clauses_[size_t(i)] == clauses_[size_t(span.from)]) window.push_back(words_[size_t(i)]);
        const std::string before = Wording::joined(window);
        for (const Run& against : intent.against)
            for (uint32_t i = 0; i < against.count; ++i) {
                const std::string_view words = index().text(against, i);
                if (!NEGATORS.contains(words) && Wording::has_words(before, words)) return true;
            }
        return false;
    }

    // "I won't buy" is a refusal.
    void add_turned(std::string_view code, double score) {
        for (Candidate& known : candidates_)
            if (known.code == code) {
                known.score = std::max(known.score, score);
                return;
            }
        for (const Intent& intent : index().intents)
            if (index().view(intent.code) == code) candidates_.push_back({score, intent.prio, code, index().view(intent.group), {}});
    }

    Strings words_;
    std::vector<int> clauses_;
    BotBrain::Context context_;
    std::string norm_, padded_;
    Extract pre_;
    std::vector<Candidate> candidates_;
    std::map<std::string_view, double> turned_;
};

Strings each(const Strings& words, std::string (*change)(const std::string&)) {
    Strings changed;
    for (const std::string& word : words) changed.push_back(Reading::number_in(word) >= 0 ? word : change(word));
    return changed;
}

// As typed and corrected, without plurals, and as it was meant in another script. The one that makes the most sense counts.
Sense best_sense(const Reading::Words& read, const Reading::Tongue& tongue, const BotBrain::Context& context) {
    const Strings base = each(read.words, Reading::corrected), singular = each(base, Reading::singular);
    Sense best(base, read, context);
    auto attempt = [&](const Strings& words) {
        Sense other(words, read, context);
        if (other.best() > best.best()) best = std::move(other);
    };
    if (singular != base) attempt(singular);
    if (!tongue.meant.empty()) attempt(each(tongue.meant, Reading::corrected));
    return best;
}

const Candidate* second_of(const std::vector<Candidate>& candidates, const Candidate& main) {
    for (const Candidate& other : candidates)
        if (other.code != main.code && other.score >= SECOND_LEAST && !other.span.overlaps(main.span)) return &other;
    return nullptr;
}

// "hi, how much is water?" asks for water.
bool matters_more(const Candidate& second, const Candidate& main) {
    if (SAFE_FIRST.contains(main.code)) return false;
    if (is_generic(main.code) && !is_generic(second.code) && !is_light(second.code)) return true;      // but not in "what does afk mean"
    if (is_light(main.code) && !is_light(second.code)) return true;
    if (YIELDS.contains(main.code) && (second.code == "GRT_THANKS" || second.code == "GRT_GOODBYE")) return true;    // "ok, thanks"
    const bool before = second.span.from < main.span.from;
    if (before && ACKNOWLEDGEMENTS.contains(second.code) && !ACKNOWLEDGEMENTS.contains(main.code)) return true;
    return before && !is_light(main.code) && !is_light(second.code) && !is_generic(second.code) && main.score < 2 * second.score
        && second.score >= SURE;
}

const Candidate& main_of(const std::vector<Candidate>& sorted) {
    for (const Candidate& one : sorted)
        if (one.code == CRY && one.score >= LEAST) return one;
    for (const Candidate& one : sorted)
        if (SAFE_FIRST.contains(one.code) && one.score >= SAFE_FIRST_FROM) return one;
    return sorted.front();
}

bool is_shouted(std::string_view message) {
    int letters = 0, capitals = 0;
    for (std::string_view rest = message; !rest.empty();) {
        std::string one;
        text::put(one, text::next(rest));
        if (text::upper(one) == text::lower(one)) continue;
        ++letters;
        capitals += text::lower(one) != one;
    }
    return (letters >= 6 && capitals * 5 >= letters * 4) || std::count(message.begin(), message.end(), '!') >= 3;
}

// "200 energy for metal" is an offer, whatever else was heard in it.
bool names_swap(const Analysis& message) {
    const Extract& named = message.extract;
    return (named.amount || named.price) && !named.res.empty() && !named.res2.empty()
        && Wording::has_any_word(message.norm, {"за", "на", "for", "against"});
}

// A gift asks for nothing in return.
bool is_about_goods(std::string_view intent) {
    return (intent.starts_with("T") && intent != "T_GIFT") || intent.starts_with("H_LEND") || intent.starts_with("X");
}

// "How much metal does a depot cost?" and "what do i need for a titanium mine?" buy nothing, "can i have a second colony?" doesn't beg.
bool asks_about_game(const Analysis& message) {
    const Names asks = {"T_PRICE_ASK", "T_RATE_ASK", "T_FREE_ASK"}, deals = {"T_BUY_RESOURCE", "T_SELL_RESOURCE", "T_OFFER", "T_BULK"};
    const bool wishes = asks.contains(message.intent), no_goods = message.extract.res.empty();
    const bool needs = Wording::has_any_word(message.norm, {"what", "что", "сколько"})
                    && Wording::has_any_word(message.norm, {"need for", "need to build", "нужно для", "надо для"});
    if (message.extract.amount || !(wishes || (deals.contains(message.intent) && (no_goods || needs)))) return false;
    return BotData::names_thing(message.norm) || BotData::names_thing(Wording::norm(message.raw))      // "sieve" is no misspelt "steve"
        || (message.intent == "T_FREE_ASK" && no_goods && !Wording::has_any_word(message.norm, {
            "free", "gift", "spare", "some", "share", "donate", "resources", "stuff", "подари", "поделись", "бесплатно", "даром", "халява",
            "ресурсов", "немного", "лишнее", "подкинь", "отсыпь"}));
}

bool is_friendly(const Strings& words, std::string_view message) {
    int balance = 0;
    for (const std::string& word : words) balance += int(GLAD.contains(word)) - int(CROSS.contains(word));
    return balance > 0 && !is_shouted(message);
}

bool has_letters(std::string_view message) {
    while (!message.empty())
        if (text::is_letter(text::next(message))) return true;
    return false;
}

// What is told by signs, by foreign words or by a number alone needs no weighing.
bool is_plain(Analysis& result, const Reading::Words& read) {
    if (const Text answer = Tongues::short_answer(result.raw); !answer.empty()) {
        result.intent = answer;
        return true;
    }
    if (const Tongues::Foreign tongue = Tongues::of(result.raw); !tongue.locale.empty()) {
        result.foreign = tongue.locale;
        if (tongue.cry) result.intent = CRY;
        return true;
    }
    if (read.words.empty()) {
        if (text::has(result.raw, ")")) result.intent = "C_LAUGH";
        else if (!result.raw.empty() && !result.question && !has_letters(result.raw)) result.intent = "C_SMALL_RESPONSE";  // emoji
        return true;
    }
    if (read.words.size() > 1 || Reading::number_in(read.words[0]) < 0) return false;

    result.intent = "SYS_NUMBER_ONLY";
    result.tokens = read.words;
    result.norm = read.words[0];
    return true;
}

void find_main_intent(Analysis& result, const Sense& sense) {
    std::vector<Candidate> candidates = sense.candidates();
    if (candidates.empty()) return;

    std::stable_sort(candidates.begin(), candidates.end(), [](const Candidate& a, const Candidate& b) {
        return a.score != b.score ? a.score > b.score : a.prio < b.prio;
    });
    Candidate main = main_of(candidates);
    if (const Candidate* second = second_of(candidates, main); second && matters_more(*second, main)) main = *second;
    for (const Candidate& other : candidates)              // "what are you doing" is more than "what are you"
        if (other.span.count > main.span.count && other.span.from <= main.span.from && other.span.end() >= main.span.end()
            && other.score >= SURE && !SAFE_FIRST.contains(main.code)) {
            main = other;
            break;
        }
    if (main.score < LEAST) return;

    const bool clear = main.group == "safety" || main.group == "bot_check" || main.group == "system" || STANDS_NEGATION.contains(main.code);
    result.intent = !clear && sense.negators_around(main.span) >= 2 ? "UNCLEAR" : main.code;
    result.unsure = main.score < SURE;
    result.about_amount = sense.names_amount(main.span);
}

// "Got any spare water?" asks for some, "i have spare water, want it?" sells it.
bool asks_for_spare(const Analysis& message) {
    static constexpr std::initializer_list<const char*> SPARE = {"spare", "surplus", "лишний", "лишняя", "лишние"};
    static constexpr std::initializer_list<const char*> SELLS = {
        "i have", "i got", "ive got", "my", "want", "you need", "anyone", "who", "buy",
        "у меня", "тебе", "вам", "кому", "хочешь", "возьмешь", "купишь", "купи", "отдам", "продам"};
    return message.intent == "T_SELL_RESOURCE" && message.question && Wording::has_any_word(message.norm, SPARE)
        && !Wording::has_any_word(message.norm, SELLS);
}

const Names SELF = {"i", "ill", "id", "im", "we", "мне", "нам"};
const Names WISH = {"want", "like", "need", "надо", "нужен", "нужна", "нужно", "нужны"};

bool is_goods(const std::string& word) { return Reading::number_in(word) >= 0 || index().find(Lookup::Resource, word).count; }

// "I'll take 80 plasma for 1800 metal" and "your plasma for my metal" buy plasma, "would you like 80 plasma for 1800 metal?" sells it.
// Where nobody is named, "want 80 plasma" speaks of oneself, "want 80 plasma?" of the other. Without a price only "i" takes any.
bool takes_goods(const Analysis& message) {
    static const Names YOURS = {"your", "твой", "твою", "твоя", "твои"}, FILLING = {"would", "will", "the", "those", "these", "some", "бы"};
    static const Names OTHERS = {"you", "u", "who", "anyone", "anybody", "тебе", "вам", "кому"}, TAKE = {"take", "taking", "get"};
    static const Names I_TAKE = {"хочу", "хотел", "хотела", "заберу", "мне"};
    const bool swaps = message.intent == "T_OFFER";
    std::string_view last, before;                         // words before the goods
    for (const std::string& word : message.tokens) {
        if (swaps && YOURS.contains(word)) return true;
        if (is_goods(word)) break;
        if (!FILLING.contains(word)) before = std::exchange(last, word);
    }
    const bool self = SELF.contains(before), other = !swaps || OTHERS.contains(before) || message.question;
    return I_TAKE.contains(last) || (self && TAKE.contains(last)) || ((self || !other) && WISH.contains(last));
}

// A question speaks of the other: "need plasma?" and "do you want some plasma?" offer it, "still selling plasma?" asks for some, and so
// do "i need plasma" and "need plasma, got some?".
Text intent_of_question(const Analysis& message) {
    const Strings& words = message.tokens;
    size_t end = words.size();                             // of the words before the goods
    while (end > 0 && (is_goods(words[end - 1]) || Names{"some", "any", "the"}.contains(words[end - 1]))) --end;
    const bool of_other = text::ends(text::trim(message.raw), "?") && end > 0 && end < words.size()
                       && !(end > 1 && SELF.contains(words[end - 2]));
    if (of_other && message.intent == "T_BUY_RESOURCE" && WISH.contains(words[end - 1])) return "T_SELL_RESOURCE";
    return of_other && message.intent == "T_SELL_RESOURCE" && words[end - 1] == "selling" ? Text("T_BUY_RESOURCE") : message.intent;
}

// What is traded says more than the words around it.
void correct_by_goods(Analysis& result) {
    result.intent = asks_for_spare(result) ? Text("T_BUY_RESOURCE") : intent_of_question(result);
    result.extract = BotBrain::extract(result.tokens, result.intent);
    if (!is_about_goods(result.intent) && names_swap(result)) {
        result.intent = Wording::has_any_word(result.norm, {"сколько", "how much", "how many"}) ? "T_PRICE_ASK" : "T_OFFER";
        result.extract = BotBrain::extract(result.tokens, result.intent);
    }
    // "I'll take the plasma", but not "i'll take the metal home"
    const bool unheard = result.intent == "NONE" && !result.extract.res.empty() && !Wording::has_any_word(result.norm, {"i like"})
                      && (result.extract.amount || is_goods(result.tokens.back()));
    if ((result.intent == "T_OFFER" || unheard) && takes_goods(result)) result.intent = "T_BUY_RESOURCE";
    if (!asks_about_game(result)) return;
    const bool needs = result.intent == "T_BUY_RESOURCE" && !result.extract.res.empty();
    result.intent = result.intent == "T_PRICE_ASK" || needs ? "Q_PRICE" : "NONE";
}

}


Text Analysis::family() const { return intent.view().substr(0, intent.view().find('_')); }

Analysis BotBrain::analyze(const Text& written, const Context& context) {
    const Text message = EmojiCodes::replace(written, [](const Text&) { return " "; });
    Analysis result;
    result.raw = message;
    result.language = context.language;
    result.question = text::has(message, "?");
    const Reading::Words read = Reading::words_of(Reading::cleaned(message));
    if (is_plain(result, read)) return result;

    const Reading::Tongue tongue = Reading::tongue_of(message, read.words, context.language);
    const Sense sense = best_sense(read, tongue, context);
    result.language = tongue.language;
    result.tokens = sense.words();
    result.norm = sense.norm();
    result.friendly = is_friendly(result.tokens, message);
    result.denies = sense.denies_amount();
    find_main_intent(result, sense);
    correct_by_goods(result);
    return result;
}
