// The words that a character picks up. It understands chat in Russian and English, learns from every message what its
// people mean by their words, and now and then says something the way they do. Whatever it has learned lies in one record
// of its owner's, the bank; one may serve several characters.
#pragma once
#include "base/values.h"

#include <array>
#include <cmath>
#include <functional>

namespace CogLanguage {

inline constexpr std::array INTENTS{"greet", "ask", "help_request", "brag", "complain", "joke", "flirt", "insult", "thanks",
                                    "bye", "smalltalk", "advice"};
inline constexpr std::array TOPICS{"base", "metal", "water", "energy", "raid", "research", "fleet", "vessa", "rating", "clan",
                                   "star", "trade"};

Record create();
void migrate(Record bank);

// What may be said here: answers yes or no, or the text as it should be, which refuses it too. For all banks.
using Filter = std::function<Value(const Text&)>;
void set_filter(Filter filter);


struct Understanding {
    Text intent = "smalltalk", topic;
    double val = 0;                                    // -1 to 1
    bool question = false;
    double confidence = 0, coverage = 0;               // how much of it was known
    List unknown, trace;
};
Understanding understand(Record bank, const Text& text);
List tokenize(const Text& text);
List curious_about(Record bank, const Text& text);     // words that one could ask about


struct Meta {
    Text who;                                          // never kept, only told apart
    Text intent_hint;                                  // what it was, for whom knows
    double outcome_val = NAN;                          // how it went, -1 to 1
};
Understanding observe(Record bank, const Text& text, const Meta& meta, double now);
void forget(Record bank, double now);                  // from time to time

// A line for an intent: sometimes one that several people use, else one of `lines`. The same seed gives the same line.
Text compose(Record bank, const Text& intent, const Text& topic, const Record& persona, const Text& seed, const List& lines = {});

struct Stats { int64_t msgs = 0; size_t tok = 0, bi = 0, phr = 0, reusable = 0; };
Stats stats(Record bank);

}
