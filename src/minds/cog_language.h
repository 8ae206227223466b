// What the files of CogLanguage share.
#pragma once
#include "minds/CogLanguage.h"

namespace CogLanguage {

constexpr int64_t MAX_TEXT = 500, MAX_WORD_LEN = 24;
constexpr int64_t LEARN_MIN_N = 3;                     // messages in which a word was seen before it means anything

bool filter_ok(const Text& text);
bool is_intent(const Text& id);
Understanding analyze(const Record& bank, const Text& text, const List& tokens);

}
