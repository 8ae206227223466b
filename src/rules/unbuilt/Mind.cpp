// Characters have no mind: they remember nothing and feel nothing.
#include "rules/mind/BotMind.h"
#include "rules/mind/MindAppraisal.h"
#include "rules/mind/MindCore.h"
#include "rules/mind/MindDrives.h"
#include "rules/mind/MindMemory.h"
#include "rules/mind/MindThought.h"

// Each definition is qualified by its own scope, since one file serves several headers and a
// single namespace block would not fit them all.
bool BotMind::enabled() { return false; }

bool MindCore::has_a(const Text&) { return false; }
void MindCore::migrate() {}

void MindDrives::satisfy(const Text&, const Text&, double, const Text&) {}

// All three keys are present, so a caller can read them without testing for them first. The nested
// Record is empty, so a loop over "by_drive" runs zero times.
Record MindAppraisal::appraise(const Text&, const Record&) { return {{"score", 0.0}, {"by_drive", Record()}, {"val", 0.0}}; }
Record MindAppraisal::effects_of_choice(const Record&) { return {}; }

void MindMemory::remember(const Text&, const Text&, const Text&, double, double, const Text&) {}
// Empty even right after remember(), which keeps nothing.
List MindMemory::recall(const Text&, const Text&, const Text&, int64_t) { return {}; }
double MindMemory::belief(const Text&, const Text&) { return 0; }
// Moves nothing: belief() answers 0 before and after.
void MindMemory::shift_belief(const Text&, const Text&, double, const Text&) {}

Text MindThought::mood_text(const Text&) { return {}; }
Text MindThought::thought(const Text&, const Record&) { return {}; }
Text MindThought::reaction_line(const Text&, double) { return {}; }
