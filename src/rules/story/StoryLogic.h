// The chapters of the story, what opens them, and how it ends. Owner of the section `story`.
#pragma once
#include "base/values.h"

namespace StoryLogic {

Text advance();                            // the chapter that opened, or ""

int64_t chapter();                         // how many are open
int64_t total();
Record next_chapter();
Text objective_hint();
int64_t unclaimed_count();

void note(const Text& counter, double amount = 1);
double counter(const Text& name);
Record scores();                           // {symbiosis, empire, ascension}

}
