// How a message is read before its sense is looked for: cut into words, its language told, misspelt words set right.
#pragma once
#include "rules/bots/Speech.h"

#include <string>
#include <vector>

namespace Reading {

struct Words {
    std::vector<std::string> words;
    std::vector<int> clauses;                          // the same number for words of one clause
};

// Russian comes also in Latin letters, or typed while the keyboard was on the English layout. What was read so stands in
// `meant`, word by word.
struct Tongue {
    Language language;
    std::vector<std::string> meant;
};

constexpr int64_t LARGEST_AMOUNT = 1'000'000'000'000;

std::string cleaned(std::string_view message);         // small letters, no links, "1.5k" and "1,500" as 1500
Words words_of(std::string_view cleaned);
Tongue tongue_of(std::string_view message, const std::vector<std::string>& words, Language otherwise);

std::string corrected(const std::string& word);        // by the vocabulary; the word itself when it is known or hopeless
std::string singular(const std::string& word);         // of English key words
std::string resource_meant(const std::string& word, bool near_number);       // a known form one slip away; or ""
int64_t number_in(std::string_view word);              // digits; -1 for others

}
