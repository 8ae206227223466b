/*
 * Holds the player to the balanced doctrine with every score at 0. mult() and mult_of() give 1, so
 * amounts multiplied by them stay as they were. set_doctrine() returns false even for a name in
 * DOCTRINES, and doctrine() does not change after it.
 */
#include "rules/power/PowerLogic.h"

namespace PowerLogic {

const List DOCTRINES = List::of("economy", "balanced", "military");
const Record SWITCH_COST = {{"energy", 300}};
const List RANKS;

Record section() { return {}; }
Text doctrine() { return "balanced"; }
double mult(Key) { return 1; }
double mult_of(const Text&, Key) { return 1; }
double cooldown_left() { return 0; }
Text check_doctrine(const Text&) { return {}; }
bool set_doctrine(const Text&) { return false; }
List factors() { return {}; }
double tech() { return 0; }
double economy() { return 0; }
double military() { return 0; }
double total() { return 0; }
List top_factors(int64_t) { return {}; }
// RANKS is empty, so 0 is not a position that can be read from it; check its size before indexing.
int64_t rank_index(double) { return 0; }
Text rank_id(double) { return {}; }
double rank_progress(double) { return 0; }
Record scores() { return {}; }

}
