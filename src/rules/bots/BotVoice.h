// How captains speak: which phrase fits a captain now, filled with what it names, in the captain's own manner. The same seed
// gives the same line.
#pragma once
#include "rules/bots/BotData.h"

// What a phrase may name; an empty text or 0 is not known.
struct SlotValues {
    Text nick, res, building, ship, planet, system, clan, tech;
    int64_t amount = 0, n = 0;
    Goods price;

    Some<Slot> known() const;
    void tell(const Terms& terms, bool sells);         // as a captain would name them who sells, or buys
};

struct VoiceOptions {
    Arch arch = Arch::Any;
    int64_t seed = 0;
    SlotValues values;
    List recent, recent_too;                           // hashes of what was said lately
    int64_t max_length = 0;                            // letters; 0 for any
    int64_t stage = 0, stage_from = 0;                 // of the story clan
    int64_t hour = -1, weekday = 0;                    // local; words of time don't matter at -1
    Some<Slot> required;
    Some<Tone> without;
    std::array<double, WORDS<Tone>.size()> tones{1, 1, 1, 1, 1, 1};      // how a mood shifts them
    std::vector<std::string_view> must, avoid;         // one of these parts; none of these
    std::optional<bool> sells;                         // in a negotiation: the captain's side
    bool reply = false, memory = false;
    bool no_question = false, only_safe = false;
    bool mind = false, only_mind = false;
};

struct VoiceLine {
    Text text;
    int64_t hash = 0;                                  // of the phrase as it was written
    Text intent;

    bool empty() const { return text.empty(); }
};

namespace BotVoice {

constexpr double MIN_DELAY = 2, MAX_DELAY = 25;        // seconds
constexpr Some<Arch> TERSE{Arch::Silent, Arch::Raider, Arch::Troll}, WORDY{Arch::Strategist, Arch::Mentor, Arch::Chatty};

int64_t roll(int64_t seed, std::string_view salt);
double chance(int64_t seed, std::string_view salt);    // 0 <= x < 1

// The item at `chance` when each takes a share by its weight.
template <class Items, class Weight> const auto& drawn(const Items& items, double chance, Weight weight) {
    double rest = 0;
    for (const auto& item : items) rest += weight(item);
    rest *= chance;
    for (const auto& item : items)
        if (rest -= weight(item); rest <= 0 && weight(item) > 0) return item;
    return *std::prev(std::end(items));
}

VoiceLine say(const std::vector<Text>& intents, Language language, const VoiceOptions& options);
Text fill(std::string_view phrase, const SlotValues& values, Language language, int64_t seed = 0);
Text amount_text(int64_t amount, Language language, int64_t seed);      // "2.5k", as people type

// Answers that are known rather than chosen.
VoiceLine kb_answer(const std::vector<std::string>& tokens, Language language, const VoiceOptions& options);
VoiceLine slang_answer(const Text& word, Language language, const VoiceOptions& options);

// A captain never says that it is human, and a cry for help always gets an answer.
VoiceLine bot_check(const Text& intent, int64_t repeats, bool in_clan, Language language, const VoiceOptions& options);
VoiceLine safety_reply(Language language, const VoiceOptions& options);
bool says_bot(std::string_view text);
bool claims_human(std::string_view text);

double delay_for(std::string_view answer, std::string_view question, Arch arch, int64_t seed);

}
