#include "rules/bots/BotVoice.h"

#include "base/numbers.h"
#include "base/random.h"

namespace {

constexpr Some<Arch> FORMAL{Arch::Strategist, Arch::Mentor},
    CARELESS{Arch::Troll, Arch::Raider, Arch::Newbie, Arch::Chatty, Arch::Boaster};
constexpr double OWN_TEMPER = 2.2, TYPO_CHANCE = 0.035;
constexpr int64_t FORMAL_LENGTH = 14, TYPO_LENGTH = 8;

// How slowly a captain of each temper answers.
constexpr double SPEED[WORDS<Arch>.size()] = {1, 2, 0.6, 0.9, 1.1, 1, 0.8, 0.8, 1.5, 1.2, 0.9, 1.3, 1.4, 1.2, 0.7};

// Intents in which the captain takes a side of a trade.
bool takes_side(const Text& intent) { return intent == "T_OFFER" || intent == "T_COUNTER" || intent == "T_CONCEDE"; }

struct Candidate {
    const Phrase* phrase;
    const Text* intent;
    double weight;
};

class Choice {
public:
    Choice(const VoiceOptions& options) : options_(options), known_(options.values.known()) {
        for (const List& recent : {options.recent, options.recent_too})
            for (const Value& hash : recent) said_.push_back(hash.whole());
        std::sort(said_.begin(), said_.end());
    }

    void add(const Text& intent, Language language) {
        const Run column = index_.find(Lookup::Column, intent + "|" + word_of(language));
        for (const Phrase& phrase : index_.phrases.subspan(column.from, column.count))
            if (fits(phrase, takes_side(intent))) candidates_.push_back({&phrase, &intent, weight_of(phrase)});
    }

    const Candidate* pick() const {
        if (candidates_.empty()) return nullptr;
        return &BotVoice::drawn(candidates_, BotVoice::chance(options_.seed, "pick"), [](const Candidate& one) { return one.weight; });
    }

private:
    bool fits(const Phrase& phrase, bool takes_side) const {
        const VoiceOptions& o = options_;
        if (phrase.of_mind ? !o.mind && !o.only_mind : o.only_mind) return false;
        if (phrase.arch != Arch::Any && phrase.arch != o.arch) return false;
        if (phrase.stage > o.stage || phrase.stage < o.stage_from) return false;
        if ((phrase.context == Phrase::Reply && !o.reply) || (phrase.context == Phrase::Memory && !o.memory)) return false;
        if (o.without.has(phrase.tone) || (o.only_safe && !phrase.safe)) return false;
        if (!known_.holds(phrase.slots) || !phrase.slots.holds(o.required)) return false;
        if ((o.max_length > 0 && phrase.length > o.max_length) || (o.no_question && phrase.asks)) return false;
        if (o.hour >= 0 && !phrase.hours.fit(o.hour, o.weekday)) return false;
        if (takes_side && !phrase.side.fits(o.sells)) return false;
        if (std::binary_search(said_.begin(), said_.end(), int64_t(phrase.hash))) return false;
        const std::string_view plain = index_.view(phrase.plain);
        auto inside = [&](std::string_view part) { return plain.find(part) != plain.npos; };
        return std::none_of(o.avoid.begin(), o.avoid.end(), inside)
            && (o.must.empty() || std::any_of(o.must.begin(), o.must.end(), inside));
    }

    double weight_of(const Phrase& phrase) const {
        const double length = phrase.length;
        double weight = phrase.tenths / 10.0 * options_.tones[size_t(phrase.tone)];
        if (phrase.arch != Arch::Any) weight *= OWN_TEMPER;
        weight *= length <= 40 ? 1 : length <= 70 ? 0.75 : length <= 100 ? 0.35 : 0.1;
        if (BotVoice::TERSE.has(options_.arch)) weight *= clamp(1.6 - length / 40, 0.35, 1.4);
        if (BotVoice::WORDY.has(options_.arch)) weight *= clamp(0.6 + length / 60, 0.6, 1.5);
        return weight;
    }

    const PhraseIndex& index_ = BotData::index();
    const VoiceOptions& options_;
    Some<Slot> known_;
    std::vector<int64_t> said_;
    std::vector<Candidate> candidates_;
};

// A capital begins each sentence, and "i" is one.
Text with_capitals(std::string_view text) {
    std::string written;
    bool begins = true;
    while (!text.empty()) {
        std::string one;
        const char32_t point = text::next(text);
        text::put(one, point);
        const bool alone = one == "i" && written.ends_with(' ') && (text.empty() || !std::isalpha(uint8_t(text.front())));
        written += begins || alone ? text::upper(one).view() : one;
        if (begins) begins = text::is_blank(point);
        else begins = text.starts_with(' ') && (point == '.' || point == '!' || point == '?');
    }
    return written;
}

bool is_small(char32_t letter) { return (letter >= 'a' && letter <= 'z') || (letter >= U'а' && letter <= U'я'); }

// A letter is missing or comes twice.
Text with_slip(const Text& text, int64_t seed) {
    const int64_t r = BotVoice::roll(seed, "pos"), at = 1 + r % (int64_t(text::length(text)) - 2);
    const Text letter = text::cut(text, at, 1);
    std::string_view one = letter;
    const bool at_edge = text::cut(text, at - 1, 1) == " " || text::cut(text, at + 1, 1) == " ";
    if (at_edge || !is_small(text::next(one))) return text;
    return text::cut(text, 0, at) + (r % 2 ? letter + letter : Text()) + text::cut(text, at + 1);
}

Text styled(const Text& text, const Text& intent, const VoiceOptions& options) {
    if (text::starts(intent, "X_") || text::starts(intent, "BOT_")) return text;
    const auto length = int64_t(text::length(text));
    const Text line = FORMAL.has(options.arch) && length >= FORMAL_LENGTH ? with_capitals(text) : text;
    const bool slips = CARELESS.has(options.arch) && length >= TYPO_LENGTH
        && BotVoice::chance(options.seed, "typo") < TYPO_CHANCE;
    return slips ? with_slip(line, options.seed) : line;
}

}


int64_t BotVoice::roll(int64_t seed, std::string_view salt) { return fnv1a32_points(fmt("%d|%s", seed, salt)); }

double BotVoice::chance(int64_t seed, std::string_view salt) { return double(roll(seed, salt) % 100000) / 100000; }

VoiceLine BotVoice::say(const std::vector<Text>& intents, Language language, const VoiceOptions& options) {
    Choice choice(options);
    for (const Text& intent : intents) choice.add(intent, language);
    const Candidate* picked = choice.pick();
    if (!picked) return {};
    const Text line = fill(BotData::index().view(picked->phrase->text), options.values, language, options.seed);
    return {styled(line, *picked->intent, options), picked->phrase->hash, *picked->intent};
}

double BotVoice::delay_for(std::string_view answer, std::string_view question, Arch arch, int64_t seed) {
    const double typing = 1.5 + 0.07 * double(text::length(answer)) + 0.015 * double(text::length(question));
    return clamp((typing + double(roll(seed, "d") % 400) / 100) * SPEED[size_t(arch)], MIN_DELAY, MAX_DELAY);
}
