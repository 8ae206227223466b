// Enumerations, and the words by which saved games, catalogues and texts know them.
#pragma once
#include "base/values.h"

#include <algorithm>
#include <array>

// The place of a word in a list, or `otherwise`.
template <class Term, size_t count>
Term named(const std::array<const char*, count>& words, std::string_view word, Term otherwise) {
    for (size_t i = 0; i < count; ++i)
        if (words[i] == word) return Term(i);
    return otherwise;
}

// Whether a word is among these: a list of words, or some in braces.
template <class Words = std::initializer_list<const char*>> bool is_one_of(std::string_view word, const Words& words) {
    return std::find(std::begin(words), std::end(words), word) != std::end(words);
}

// Beside an enumeration stands its list, in the same order: template <> inline constexpr std::array WORDS<Tone>{"dry", "warm"};
template <class Term> inline constexpr std::array<const char*, 0> WORDS{};

template <class Term> Text word_of(Term term) { return WORDS<Term>[size_t(term)]; }
template <class Term> Term named(std::string_view word, Term otherwise) { return named(WORDS<Term>, word, otherwise); }
