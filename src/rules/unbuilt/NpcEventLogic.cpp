/*
 * Runs no events: none is listed, eligible or pending, and advance() reports false on each call.
 * Choosing or walking away gives a default Result and records nothing, so the history stays empty.
 * Reading the next time after setting it still gives 0.
 */
#include "rules/npc/NpcEventLogic.h"

// Not built yet.
namespace NpcEventLogic {

List events() { return {}; }
Record get_event(const Text&) { return {}; }
List backgrounds() { return {}; }
Record st() { return {}; }
Text pending() { return {}; }
bool has_pending() { return false; }
Record pending_event() { return {}; }
// Zero is already past on any positive clock, so a time test alone would find an event due at each
// check; has_pending() says there is none.
double next_at() { return 0; }
void set_next_at(double) {}
Text choice_made(const Text&) { return {}; }
List history(int64_t) { return {}; }
void reset() {}
bool trigger_ok(const Record&) { return false; }
bool is_eligible(const Record&) { return false; }
List eligible() { return {}; }
Text pick(const List&, Random) { return {}; }
bool advance() { return false; }
bool force_pending(const Text&, bool) { return false; }
// Starts empty and is shared by the whole program; reset() does not clear it.
Text force_event{};
int64_t faction_rep(const Text&) { return 0; }
int64_t colonies_count() { return 0; }
Text current_star_class() { return {}; }
bool natives_peaceful() { return false; }
Text block_reason(const Record&, const Record&) { return {}; }
// False even for a record without choices, where "all of none" could have counted as true.
bool all_blocked(const Record&) { return false; }
Text choice_block(const Text&, int64_t) { return {}; }
Result choose(int64_t) { return {}; }
Result walk_away() { return {}; }
Text title_text(const Record&) { return {}; }
Text body_text(const Record&) { return {}; }
Text hint_text(const Record&) { return {}; }
Text name_res(const Text&) { return {}; }
Text name_mat(const Text&) { return {}; }
Text name_fac(const Text&) { return {}; }
Text name_fx(const Text&) { return {}; }
Text name_item(const Text&) { return {}; }
// The trailing underscore is needed because signed is a C++ keyword.
Text signed_(double) { return {}; }

}
