#include "screens/story/StoryPages.h"

#include "base/text.h"

namespace StoryPages {

namespace {

// In letters. Scripts without blanks say more with each.
struct Size { size_t least, most; };
constexpr Size SPACED = {75, 180}, UNSPACED = {32, 105};

bool is_one_of(std::u32string_view letters, char32_t letter) { return letters.find(letter) != letters.npos; }

char32_t first_of(std::string_view text) { return text.empty() ? U' ' : text::next(text); }

// "3.5" goes on, "3. " does not.
bool ends_sentence(char32_t letter, std::string_view rest) {
    return letter == U'.' ? is_one_of(U" \n»”’\"", first_of(rest)) : is_one_of(U"。！？!?", letter);
}

// Each with the closing quotes and blanks behind it.
std::vector<Text> sentences(std::string_view rest) {
    std::vector<Text> found;
    std::string open;
    while (!rest.empty()) {
        char32_t letter = text::next(rest);
        text::put(open, letter);
        if (!ends_sentence(letter, rest) && !text::ends(open, "\n\n")) continue;

        while (!rest.empty() && is_one_of(U"»”’」』\" \n\r\t", first_of(rest))) text::put(open, text::next(rest));
        found.push_back(open);
        open.clear();
    }
    if (!open.empty()) found.push_back(open);
    return found;
}

size_t letters_on(const Text& page) { return text::length(text::trim(page)); }

}


std::vector<Text> split(const Text& chapter) {
    const Size size = text::has(chapter, " ") ? SPACED : UNSPACED;
    std::vector<Text> pages;
    Text open;
    auto turn = [&] { pages.push_back(std::exchange(open, {})); };
    for (const Text& sentence : sentences(chapter)) {
        if (letters_on(open) >= size.least && text::length(open) + text::length(sentence) > size.most) turn();
        open = open + sentence;
        if (text::has(sentence, "\n\n") && letters_on(open) >= size.least) turn();
    }
    bool is_scrap = letters_on(open) < size.least / 2;
    if (pages.empty() || (!open.empty() && !is_scrap)) turn();
    else pages.back() = pages.back() + open;
    return pages;
}

}
