#include "rules/bots/Wording.h"

bool Wording::is_letter(char32_t point) {
    return (point >= 'a' && point <= 'z') || (point >= '0' && point <= '9') || (point >= U'а' && point <= U'я') || point == U'ё'
        || point == U'є' || point == U'і' || point == U'ї' || point == U'ґ';
}

bool Wording::is_cyrillic(std::string_view text) {
    while (!text.empty()) {
        const char32_t point = text::next(text);
        if (point >= 0x400 && point <= 0x4FF) return true;
    }
    return false;
}

bool Wording::has_any(std::string_view text, std::initializer_list<const char*> parts) {
    return std::any_of(parts.begin(), parts.end(), [&](const char* part) { return text::has(text, part); });
}

std::string Wording::norm(std::string_view text, bool keep_star) {
    const Text lowered = text::lower(text);
    std::string_view rest = lowered;
    std::string words;
    bool apart = false;
    while (!rest.empty()) {
        char32_t point = text::next(rest);
        if (point == U'’' || point == '\'' || point == '`') continue;
        if (point == U'ё') point = U'е';
        if (!is_letter(point) && !(keep_star && point == '*')) {
            apart = !words.empty();
            continue;
        }
        if (std::exchange(apart, false)) words += ' ';
        text::put(words, point);
    }
    return words;
}

std::string Wording::joined(const Strings& words) {
    std::string all;
    for (const std::string& word : words) all += (all.empty() ? "" : " ") + word;
    return all;
}

bool Wording::has_words(std::string_view normed, std::string_view words) {
    if (words.empty()) return false;
    for (size_t at = normed.find(words); at != normed.npos; at = normed.find(words, at + 1)) {
        const size_t end = at + words.size();
        if ((at == 0 || normed[at - 1] == ' ') && (end == normed.size() || normed[end] == ' ')) return true;
    }
    return false;
}

bool Wording::has_any_word(std::string_view normed, std::initializer_list<const char*> phrases) {
    return std::any_of(phrases.begin(), phrases.end(), [&](const char* phrase) { return has_words(normed, phrase); });
}
