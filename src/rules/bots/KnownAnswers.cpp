// What captains know for certain: facts of the game, words of their slang, and that they are no people.
#include "base/numbers.h"
#include "base/random.h"
#include "rules/bots/BotVoice.h"
#include "rules/bots/Reading.h"
#include "rules/bots/Wording.h"

namespace {

// --- facts

// The keys of a fact say by their number how much each tells: one that stands three times is enough by itself, twice it wants
// another beside it, once two more.
struct Fit {
    double ratio = 0, cover = 0;
    int hits = 0;

    bool good() const { return hits >= 2 && (ratio >= 0.55 || (hits >= 3 && cover >= 0.6)); }
    double score() const { return ratio + 0.5 * std::min(cover, 1.0) + 0.05 * hits; }
};

bool key_hits(std::string_view key, const Strings& tokens, std::string_view message, Language language) {
    if (key.find(' ') != key.npos) return (" " + std::string(message)).find(" " + std::string(key)) != std::string::npos;
    return std::any_of(tokens.begin(), tokens.end(), [&](const std::string& token) {
        if (language == Language::Russian) return token.starts_with(key);
        return token == key || (key.size() >= 5 && token.starts_with(key))
            || (token.size() >= 5 && key.starts_with(token) && key.size() <= token.size() + 2);
    });
}

Fit fit_of(const Fact& fact, const Strings& tokens, std::string_view message, Language language) {
    const PhraseIndex& index = BotData::index();
    const Run keys = fact.keys[size_t(language)];
    Fit fit;
    for (uint32_t i = 0; i < keys.count; ++i) fit.hits += key_hits(index.text(keys, i), tokens, message, language);
    const auto content = std::count_if(tokens.begin(), tokens.end(), [](const std::string& token) {
        return text::length(token) >= 4 && Reading::number_in(token) < 0;
    });
    fit.ratio = double(fit.hits) / std::max<double>(keys.count, 1);
    fit.cover = double(fit.hits) / double(std::max<int64_t>(content, 1));
    return fit;
}

// None when two fit equally well.
const Fact* find_fact(const Strings& tokens, Language language) {
    const PhraseIndex& index = BotData::index();
    std::vector<uint32_t> met;
    const std::string message = Wording::joined(tokens);
    for (const std::string& token : tokens)
        for (int64_t letters : {3, 2}) {
            const Run found = index.find(Lookup::FactStart, fmt("%s:%s", word_of(language), text::cut(token, 0, letters)));
            for (uint32_t i = 0; i < found.count; ++i)
                if (std::find(met.begin(), met.end(), index.numbers[found.from + i]) == met.end())
                    met.push_back(index.numbers[found.from + i]);
        }
    constexpr double EQUAL = 0.001;
    const Fact* best = nullptr;
    double most = 0;
    bool tied = false;
    for (uint32_t number : met) {
        const Fit fit = fit_of(index.facts[number], tokens, message, language);
        if (!fit.good() || fit.score() < most - EQUAL) continue;
        tied = fit.score() <= most + EQUAL;
        if (tied) continue;
        best = &index.facts[number];
        most = fit.score();
    }
    return tied ? nullptr : best;
}

// The short ones for captains of few words, the long ones for those who like to explain.
VoiceLine chosen(Run texts, const VoiceOptions& options) {
    const PhraseIndex& index = BotData::index();
    std::vector<Text> all, fresh;
    for (uint32_t i = 0; i < texts.count; ++i) all.emplace_back(index.text(texts, i));
    for (const Text& text : all)
        if (!options.recent.has(hash_text(text)) && !options.recent_too.has(hash_text(text))) fresh.push_back(text);
    if (fresh.empty()) fresh = all;
    if (fresh.empty()) return {};
    std::stable_sort(fresh.begin(), fresh.end(), [](const Text& a, const Text& b) { return text::length(a) < text::length(b); });
    size_t from = 0, end = fresh.size();
    if (end >= 3 && BotVoice::TERSE.has(options.arch)) end = (6 * end + 9) / 10;
    else if (end >= 3 && BotVoice::WORDY.has(options.arch)) from = end / 3;
    const Text& text = fresh[from + size_t(BotVoice::roll(options.seed, "kb")) % (end - from)];
    return {text, hash_text(text), {}};
}

// --- what captains are

const Names IDENTITY = {"BOT_ARE_YOU", "BOT_REAL_PERSON", "BOT_PROVE", "BOT_WHO_MADE", "BOT_CAPTAIN_ROLE", "Q_BOT_ICON"};
const std::vector<std::string_view> HUMAN_CLAIMS = {
    "я человек", "i'm human", "i’m human", "i am human", "im human", "я живой", "я живая", "i'm real", "i’m real", "я не бот", "не бот,",
    "i'm not a bot", "i’m not a bot", "i am not a bot", "я не андроид", "не андроид,", "i'm not an android", "i’m not an android",
    "i am not an android"};

}


VoiceLine BotVoice::kb_answer(const Strings& tokens, Language language, const VoiceOptions& options) {
    const Fact* fact = find_fact(tokens, language);
    return fact ? chosen(fact->answers[size_t(language)], options) : VoiceLine();
}

VoiceLine BotVoice::slang_answer(const Text& word, Language language, const VoiceOptions& options) {
    const Run found = BotData::index().find(Lookup::SlangWord, Wording::norm(word));
    return found.count ? chosen(BotData::index().slang[found.from].texts[size_t(language)], options) : VoiceLine();
}


bool BotVoice::says_bot(std::string_view text) {
    bool says = false;
    Wording::words(Wording::norm(text), [&](std::string_view word) {
        says = says || word == "bot" || word == "bots" || word.starts_with("бот") || word.starts_with("робот")
            || word.starts_with("андроид") || word.starts_with("android");
    });
    return says;
}

bool BotVoice::claims_human(std::string_view text) {
    const std::string plain = Wording::norm(text);
    const bool claims = Wording::has_any_word(plain, {
        "я человек", "я живой", "я живая", "я настоящий", "я настоящая", "я реальный", "я не бот", "я не андроид", "i am human", "im human",
        "i am a human", "im a human", "im a real person", "i am real", "im real", "im not a bot", "i am not a bot", "im not an android",
        "i am not an android", "я реальный человек", "я живой человек", "я обычный человек", "я просто игрок"});
    if (!claims || Wording::has_any_word(plain, {"не скажу", "wont say", "won t say"})) return false;
    const bool denies = Wording::has_any_word(plain, {
        "не бот", "не робот", "не андроид", "not a bot", "not a robot", "not an android"});
    return denies || !Wording::has_any_word(plain, {"бот", "bot", "робот", "андроид", "android"});
}

VoiceLine BotVoice::bot_check(const Text& intent, int64_t repeats, bool in_clan, Language language, const VoiceOptions& options) {
    constexpr int ATTEMPTS = 3;
    constexpr int64_t LONGEST = 140;
    std::vector<Text> intents = {"BOT_ARE_YOU"};
    if (IDENTITY.contains(intent) && intent != intents[0]) intents.insert(intents.begin(), intent);
    VoiceOptions plain;
    plain.arch = options.arch;
    plain.seed = options.seed;
    plain.recent = options.recent;
    plain.recent_too = List();                         // what was refused here
    plain.reply = true;
    plain.memory = repeats >= 2;
    plain.max_length = LONGEST;
    plain.without = {Tone::Sharp};
    plain.avoid = HUMAN_CLAIMS;
    for (int i = 0; i < ATTEMPTS; ++i) {
        VoiceLine line = say(intents, language, plain);
        if (line.empty()) break;
        if (!says_bot(line.text) || claims_human(line.text)) {
            plain.recent_too.append(line.hash);
            continue;
        }
        const Text clan = BotData::clan_name();
        if (in_clan && !Wording::has_words(Wording::norm(line.text), Wording::norm(clan)) && chance(options.seed, "clan") < 0.5)
            line.text = line.text + ::fill(fixed_line("of_clan", language), {{"clan", clan}});
        return line;
    }
    const Text text = fixed_line("android", language, options.seed);
    return {text, hash_text(text), "BOT_ARE_YOU"};
}

VoiceLine BotVoice::safety_reply(Language language, const VoiceOptions& options) {
    VoiceOptions plain;
    plain.seed = options.seed;
    plain.recent = options.recent;
    plain.reply = plain.only_safe = true;
    const VoiceLine line = say({"X_SELF_HARM"}, language, plain);
    if (!line.empty()) return line;
    // Here and not in a file, so that nothing can be missing.
    const Text text = language == Language::Russian
        ? "Мне жаль, что тебе так тяжело. Я бот и могу только выслушать. Если ты в опасности, позвони в местную службу помощи или близкому "
          "человеку."
        : "I’m sorry it’s so hard right now. I’m a bot and can only listen. If you’re in danger, please call your local emergency line or "
          "someone close to you.";
    return {text, hash_text(text), "X_SELF_HARM"};
}
