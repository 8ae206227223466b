#include "rules/bots/Reading.h"

#include "base/numbers.h"
#include "rules/bots/BotData.h"
#include "rules/bots/Wording.h"

namespace {

using Points = std::u32string;

constexpr int MOST_AMOUNTS = 6;
constexpr int64_t SHORTEST_CORRECTED = 4;              // letters

Points points_of(std::string_view text) {
    Points points;
    while (!text.empty()) points += text::next(text);
    return points;
}

std::string text_of(std::u32string_view points) {
    std::string text;
    for (char32_t point : points) text::put(text, point);
    return text;
}

bool has_digit(std::string_view word) { return std::any_of(word.begin(), word.end(), [](char c) { return c >= '0' && c <= '9'; }); }

std::string without_links(std::string_view message) {
    std::string rest;
    for (size_t at = 0; at < message.size(); ++at) {
        bool link = false;
        for (std::string_view start : {"http://", "https://", "www."})
            link = link || (message.substr(at).starts_with(start) && at + start.size() < message.size()
                            && !std::isspace((unsigned char)message[at + start.size()]));
        if (!link) {
            rest += message[at];
            continue;
        }
        while (at < message.size() && !std::isspace((unsigned char)message[at])) ++at;
        rest += ' ';
        if (at < message.size()) rest += message[at];
    }
    return rest;
}

int64_t unit_of(const Points& word) {
    if (word == U"кк" || word == U"m" || word == U"mil") return 1'000'000;
    if (word == U"к" || word == U"k" || word == U"тыс" || word == U"тысяч") return 1000;
    return 0;
}

bool is_figure(char32_t point) { return point >= '0' && point <= '9'; }

size_t figures_in(std::u32string_view text) {
    return size_t(std::find_if_not(text.begin(), text.end(), is_figure) - text.begin());
}

// Whose 3 belongs to the name.
bool ends_with_helium(std::string_view text) {
    if (text.ends_with(' ') || text.ends_with('-')) text.remove_suffix(1);
    constexpr std::string_view NAMES[] = {"he", "helium", "гелий", "гелия", "гелию", "гелием"};
    return std::find(std::begin(NAMES), std::end(NAMES), text.substr(text.rfind(' ') + 1)) != std::end(NAMES);
}

// "12,500" and "12 500" at this place. But "he 3 100" are two numbers.
size_t read_thousands(std::u32string_view text, bool helium, int64_t& value) {
    size_t at = figures_in(text);
    std::string figures = text_of(text.substr(0, at));
    if (at == 0 || at > 3 || text[0] == '0') return 0;
    const size_t first = at;
    while (at < text.size() && figures_in(text.substr(at + 1)) == 3) {
        const std::u32string_view next = text.substr(at + 1, 3);
        const bool apart = text::is_blank(text[at]) && (!helium || figures != "3" || next == U"000");
        if (text[at] != '.' && text[at] != ',' && !apart) break;
        figures += text_of(next);
        at += 4;
    }
    value = Reading::number_in(figures);
    return at > first ? at : 0;
}

// "1.5 k" at this place: how many characters it takes, 0 when there is none.
size_t read_amount(std::u32string_view text, bool helium, int64_t& value) {
    size_t at = 0;
    double whole = 0, part = 0, place = 0.1;
    for (; at < text.size() && is_figure(text[at]); ++at) whole = whole * 10 + double(text[at] - '0');
    if (at == 0) return 0;
    if (at + 1 < text.size() && (text[at] == '.' || text[at] == ',') && is_figure(text[at + 1]))
        for (++at; at < text.size() && is_figure(text[at]); ++at, place /= 10) part += place * double(text[at] - '0');
    if (at < text.size() && text::is_blank(text[at])) ++at;
    Points unit;
    for (; at < text.size() && (text::is_letter(text[at]) || text::is_digit(text[at])); ++at) unit += text[at];
    const int64_t times = unit_of(unit);
    if (times == 0) return read_thousands(text, helium, value);
    value = to_whole(std::min(whole * double(times), double(Reading::LARGEST_AMOUNT))) + to_whole(part * double(times) + 1e-6);
    return at;
}

// Three equal letters and more are one: "приииивет".
std::string without_stretches(const std::string& word) {
    if (has_digit(word)) return word;
    const Points points = points_of(word);
    Points rest;
    for (size_t at = 0; at < points.size();) {
        size_t end = at;
        while (end < points.size() && points[end] == points[at]) ++end;
        rest.append(end - at >= 3 ? 1 : end - at, points[at]);
        at = end;
    }
    return text_of(rest);
}

bool is_clause_mark(char32_t point) { return std::u32string_view(U",.!?;:\n()").find(point) != std::u32string_view::npos; }

std::string in_russian_letters(std::string_view typed) {
    const PhraseIndex& index = BotData::index();
    std::string russian;
    while (!typed.empty()) {
        const auto sound = std::find_if(index.sounds.begin(), index.sounds.end(),
                                        [&](const TypedSound& known) { return typed.starts_with(index.view(known.latin)); });
        if (sound != index.sounds.end()) {
            russian += index.view(sound->russian);
            typed.remove_prefix(sound->latin.count);
        } else text::put(russian, text::next(typed));
    }
    return russian;
}

std::string on_russian_keys(std::string_view typed) {
    const PhraseIndex& index = BotData::index();
    std::string russian;
    while (!typed.empty()) {
        std::string key;
        text::put(key, text::next(typed));
        const Run letter = index.find(Lookup::RussianKey, key);
        russian += letter.count ? index.view(letter) : std::string_view(key);
    }
    return russian;
}

// Words of a message typed on the wrong layout; none when it is not one.
Strings read_wrong_keys(std::string_view message) {
    const PhraseIndex& index = BotData::index();
    const Text lowered = text::lower(message);
    Strings meant;
    int hits = 0, pieces = 0;
    for (const Text& part : text::split(lowered, " ", false)) {
        std::string piece = text::trim(part).c_str();
        const bool comma = piece.find(',') != piece.npos;
        while (!piece.empty() && (piece.back() == '?' || piece.back() == '!' || (piece.back() == '.' && !comma))) piece.pop_back();
        int64_t number;
        if (!piece.empty() && !text::read_whole(piece, number)) {
            ++pieces;
            const std::string russian = Wording::norm(on_russian_keys(piece));
            if (text::length(piece) >= 3 && !index.has(Lookup::EnglishWord, piece) && index.weight(piece) == 0
                && Wording::is_cyrillic(russian) && index.weight(russian) > 0) {
                ++hits;
                piece = russian;
            }
        }
        Wording::words(Wording::norm(piece), [&](std::string_view word) { meant.emplace_back(word); });
    }
    if (hits == 0 || hits * 2 < pieces) meant.clear();
    return meant;
}

Strings read_latin_russian(const Strings& words) {
    const PhraseIndex& index = BotData::index();
    int russian = 0, either = 0, english = 0;
    for (const std::string& word : words) {
        if (Reading::number_in(word) >= 0) continue;
        const bool typed = index.has(Lookup::TypedRussian, word), in_both = index.has(Lookup::InBoth, word);
        either += typed && in_both;
        auto common_russian = [&] {
            const std::string meant = in_russian_letters(word);
            return text::length(word) >= 4 && !index.has(Lookup::EnglishWord, word) && Wording::is_cyrillic(meant)
                && index.weight(meant) >= COMMON_WORD
                && (index.weight(word) < COMMON_WORD || index.has(Lookup::PlainLatin, word));
        };
        if ((typed && !in_both) || common_russian()) ++russian;
        else if (index.has(Lookup::EnglishWord, word) && !in_both) ++english;
    }
    if (russian > 0 && either > 0) ++russian;
    if (russian < 2 && !(russian == 1 && english == 0)) return {};

    Strings meant;
    for (const std::string& word : words) {
        const std::string read = in_russian_letters(word);
        const bool known = Wording::is_cyrillic(read) && (index.weight(read) > 0 || index.has(Lookup::Resource, read));
        meant.push_back(known && Reading::number_in(word) < 0 ? read : word);
    }
    return meant;
}

// The heaviest word one slip away: two letters changed about, one missing, one too many, one wrong. The first kind that
// finds any decides.
template <class Weight> std::string one_slip_away(const std::string& word, bool only_swaps, bool is_short, Weight weight) {
    const Points letters = points_of(word);
    const bool russian = Wording::is_cyrillic(word);
    const char32_t first = russian ? U'а' : U'a', last = russian ? U'я' : U'z';
    std::string best;
    uint32_t most = 1;
    auto attempt = [&](const Points& points) {
        const std::string candidate = text_of(points);
        if (const uint32_t found = weight(candidate); found > most) {
            most = found;
            best = candidate;
        }
    };
    for (size_t i = 0; i + 1 < letters.size(); ++i) {
        Points swapped = letters;
        std::swap(swapped[i], swapped[i + 1]);
        if (swapped != letters) attempt(swapped);
    }
    if (only_swaps || !best.empty()) return best;
    for (size_t i = 0; i <= letters.size(); ++i)
        for (char32_t letter = first; letter <= last; ++letter) attempt(Points(letters).insert(i, 1, letter));
    if (!best.empty()) return best;
    for (size_t i = 0; i < letters.size() && !is_short; ++i) attempt(Points(letters).erase(i, 1));
    if (!best.empty()) return best;
    for (size_t i = is_short; i < letters.size(); ++i)
        for (char32_t letter = first; letter <= last; ++letter)
            if (letter != letters[i]) attempt(Points(letters).replace(i, 1, 1, letter));
    return best;
}

}


std::string Reading::cleaned(std::string_view message) {
    const Points all = points_of(text::lower(without_links(message)));
    std::string text;
    int amounts = 0;
    for (size_t at = 0; at < all.size();) {
        int64_t value = 0;
        const std::u32string_view rest = std::u32string_view(all).substr(at);
        const size_t taken = amounts < MOST_AMOUNTS ? read_amount(rest, ends_with_helium(text), value) : 0;
        if (taken == 0) {
            const size_t end = at + std::max<size_t>(1, figures_in(rest));
            while (at < end) text::put(text, all[at++]);
            continue;
        }
        text += " " + std::to_string(value) + " ";
        at += taken;
        ++amounts;
    }
    return text;
}

Reading::Words Reading::words_of(std::string_view cleaned) {
    Words all;
    std::string word;
    int clause = 0;
    auto end_word = [&] {
        if (word.empty()) return;
        all.words.push_back(without_stretches(word));
        all.clauses.push_back(clause);
        word.clear();
    };
    while (!cleaned.empty()) {
        const char32_t point = text::next(cleaned);
        if (point == U'’' || point == '\'' || point == '`') continue;
        if (Wording::is_letter(point)) {
            text::put(word, point == U'ё' ? U'е' : point);
            continue;
        }
        end_word();
        clause += is_clause_mark(point);
    }
    end_word();
    return all;
}

Reading::Tongue Reading::tongue_of(std::string_view message, const Strings& words, Language otherwise) {
    const PhraseIndex& index = BotData::index();
    int letters = 0, cyrillic = 0;
    double latin = 0;
    for (const std::string& word : words) {
        if (number_in(word) >= 0) continue;
        ++letters;
        if (Wording::is_cyrillic(word)) ++cyrillic;
        else latin += index.has(Lookup::PlainLatin, word) || has_digit(word) ? 0.25 : 1;
    }
    if (letters == 0 || (cyrillic == 0 && latin == 0.25 * letters)) return {otherwise, {}};     // "lol" is said everywhere
    if (cyrillic > 0) {
        const bool russian = cyrillic > latin || (cyrillic == latin && Wording::is_cyrillic(words.back()));
        return {russian ? Language::Russian : Language::English, {}};
    }
    auto meant = read_wrong_keys(message);
    if (meant.empty()) meant = read_latin_russian(words);
    return {meant.empty() ? Language::English : Language::Russian, std::move(meant)};
}

std::string Reading::corrected(const std::string& word) {
    const PhraseIndex& index = BotData::index();
    const auto length = int64_t(text::length(word));
    if (length < SHORTEST_CORRECTED || index.weight(word) >= KNOWN_WORD || index.has(Lookup::SlangWord, word) || has_digit(word))
        return word;
    auto weight = [&](const std::string& other) { return index.weight(other); };
    std::string found = one_slip_away(word, length == SHORTEST_CORRECTED, false, weight);
    const bool marker = index.has(Lookup::RussianWord, word) || index.has(Lookup::EnglishWord, word);
    if (found.empty() && length == SHORTEST_CORRECTED && !marker) {
        found = one_slip_away(word, false, true, weight);
        if (index.weight(found) < KEY_WORD) found.clear();
    }
    return found.empty() ? word : found;
}

std::string Reading::singular(const std::string& word) {
    if (word.size() <= 4 || !word.ends_with('s') || word.ends_with("ss") || Wording::is_cyrillic(word)) return word;
    const std::string one = word.substr(0, word.size() - 1);
    return BotData::index().weight(one) >= KEY_WORD ? one : word;
}

std::string Reading::resource_meant(const std::string& word, bool near_number) {
    const PhraseIndex& index = BotData::index();
    const auto length = int64_t(text::length(word));
    const bool known = index.weight(word) >= KNOWN_WORD;           // "later" is one letter from "water"
    if (known || length < SHORTEST_CORRECTED || (length == SHORTEST_CORRECTED && !near_number)) return {};
    return one_slip_away(word, false, length == SHORTEST_CORRECTED,
                         [&](const std::string& form) { return index.has(Lookup::Resource, form) ? 2u : 0u; });
}

int64_t Reading::number_in(std::string_view word) {
    if (word.empty()) return -1;
    int64_t value = 0;
    for (char c : word) {
        if (c < '0' || c > '9') return -1;
        value = std::min(value * 10 + (c - '0'), LARGEST_AMOUNT);
    }
    return value;
}
