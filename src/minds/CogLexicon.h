// What words mean to everybody, in Russian and English, before anybody has learned anything.
#pragma once
#include "base/values.h"

#include <vector>

namespace CogLexicon {

struct Meaning {
    bool found = false;
    std::vector<Text> intents, topics;                 // one may stand there twice
    double val = 0;                                    // -1 to 1
};
Meaning look_up(const Text& token, size_t tokens);     // in a message of so many

bool is_stop_word(const Text& token);
bool is_negator(const Text& token);
bool is_question_word(const Text& token);

}
