#include "rules/bots/Tongues.h"

#include "base/catalogue.h"
#include "base/text.h"
#include "rules/bots/BotData.h"
#include "rules/bots/Wording.h"

namespace {

Catalogue tongues("data/bots/tongues.json");

std::vector<Text> words_of(std::string_view text) {
    std::vector<Text> words;
    std::string word;
    auto end_word = [&] {
        if (!word.empty()) words.emplace_back(std::exchange(word, {}));
    };
    while (!text.empty()) {
        const char32_t point = text::next(text);
        if (text::is_letter(point)) text::put(word, point);
        else end_word();
    }
    end_word();
    return words;
}

// By its letters: kana are Japanese, Hangul Korean, Han alone Chinese.
Text by_letters(std::string_view text) {
    Text found;
    while (!text.empty()) {
        const char32_t point = text::next(text);
        if (point >= 0x3040 && point <= 0x30FF) return "ja";
        if (point >= 0xAC00 && point <= 0xD7A3) return "ko";
        if (point >= 0x4E00 && point <= 0x9FFF) found = "zh";
    }
    return found;
}

// By its small words, when more of them are there than English and Russian ones.
Text by_words(std::string_view text) {
    if (Wording::is_cyrillic(text)) return {};
    const std::vector<Text> words = words_of(text);
    const PhraseIndex& index = BotData::index();
    const auto known = std::count_if(words.begin(), words.end(), [&](const Text& word) {
        return index.has(Lookup::EnglishWord, word) || index.has(Lookup::TypedRussian, word);
    });
    Text found;
    int64_t most = std::max<int64_t>(known, words.size() > 3);        // one word says little in a long message
    for (auto [locale, tongue] : tongues()) {
        const List own = tongue.record().list("words");
        const int64_t hits = std::count_if(words.begin(), words.end(), [&](const Text& word) { return own.has(word); });
        if (hits <= most) continue;
        most = hits;
        found = locale;
    }
    return found;
}

}


Tongues::Foreign Tongues::of(const Text& message) {
    const Text small = text::lower(message);
    for (auto [locale, tongue] : tongues())
        for (Text cry : tongue.record().list("cries"))
            if (text::has(small, cry)) return {locale, true};
    const Text locale = by_letters(small);
    return {locale.empty() ? by_words(small) : locale};
}

Text Tongues::short_answer(const Text& message) {
    const std::vector<Text> said = words_of(text::lower(message));
    for (auto [locale, tongue] : tongues())
        for (const auto& [answers, intent] : {std::pair("yes", "SYS_YES"), std::pair("no", "SYS_NO")})
            for (Text answer : tongue.record().list(answers))
                if (said == words_of(answer)) return intent;
    return {};
}
