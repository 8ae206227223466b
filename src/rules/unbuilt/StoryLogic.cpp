// The story has no chapters.
#include "rules/story/StoryLogic.h"

namespace StoryLogic {

Text advance() { return {}; }

int64_t chapter() { return 0; }
int64_t total() { return 0; }
Record next_chapter() { return {}; }
Text objective_hint() { return {}; }
int64_t unclaimed_count() { return 0; }

void note(const Text&, double) {}
// note() keeps nothing, so this stays 0 however often it was called.
double counter(const Text&) { return 0; }
// The three keys are present with 0 rather than missing, so callers can compare them without
// testing for each.
Record scores() { return {{"symbiosis", 0.0}, {"empire", 0.0}, {"ascension", 0.0}}; }

}
