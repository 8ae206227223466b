// Texts as captains compare them: small letters and digits, single blanks between words.
#pragma once
#include "base/text.h"

#include <set>
#include <string>
#include <vector>

using Names = std::set<std::string_view>;              // words, or codes of intents
using Strings = std::vector<std::string>;

namespace Wording {

bool is_letter(char32_t point);                        // of a word; capitals are none
bool is_cyrillic(std::string_view text);               // some letter of it
bool has_any(std::string_view text, std::initializer_list<const char*> parts);
std::string norm(std::string_view text, bool keep_star = false);
std::string joined(const Strings& words);

bool has_words(std::string_view normed, std::string_view words);       // as whole words, in this order
bool has_any_word(std::string_view normed, std::initializer_list<const char*> phrases);

// Calls `each` with every word of a normed text.
template <class Each> void words(std::string_view normed, Each each) {
    while (!normed.empty()) {
        const size_t end = std::min(normed.find(' '), normed.size());
        if (end > 0) each(normed.substr(0, end));
        normed.remove_prefix(std::min(end + 1, normed.size()));
    }
}

}
