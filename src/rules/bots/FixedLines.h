// What captains say in set words, where no phrase must be chosen: data/bots/fixed.json.
#pragma once
#include "rules/bots/Speech.h"

Text fixed_line(const char* name, Language language);
Text fixed_line(const char* name, Language language, int64_t seed);     // one of several
