/*
 * Offers no meeting at all: nothing is pending, no entry has options, and choosing or postponing
 * leaves no trace.
 */
#include "rules/npc/FirstContactLogic.h"

// Not built yet.
namespace FirstContactLogic {

Record st() { return {}; }
bool seen(const Text&) { return false; }
Text choice_made(const Text&) { return {}; }
int64_t mood(const Text&) { return 0; }
// Global and writable from other files, but has_pending() and pending() do not read it, and
// reset() leaves it as set.
Text forced{};
Text pending() { return {}; }
bool has_pending() { return false; }
Text next_candidate() { return {}; }
bool check() { return false; }
void postpone(const Text&) {}
bool is_valid(const Text&) { return false; }
Text normalize(const Text&) { return {}; }
Entry entry(const Text&) { return {}; }
std::vector<Option> options(const Text&) { return {}; }
Text block_reason(const Option&) { return {}; }
NpcAtlasLib::Cell portrait_pick(const Text&) { return {}; }
Result choose(const Text&, const Text&) { return {}; }
void reset() {}

}
