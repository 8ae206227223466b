// Why something is refused, in words: by the first family of texts that knows the code, else by what can be said of any
// refusal. Nothing for no code.
#pragma once
#include "rules/core/Destination.h"

struct Refusal {
    Refusal(const Text& text = {}, const Destination& way = {}) : text(text), way(way) {}

    Text text;
    Destination way;                                   // to what is missing
};

Text refusal_text(const Text& code, std::initializer_list<const char*> families, const Record& values = {});
