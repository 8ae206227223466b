// Neutral answers until the rules stand.
#include "rules/asteroids/CometLogic.h"

namespace CometLogic {

double gap_hours(int64_t, int64_t) { return {}; }
// Here and in index_at(), -1 stands apart from 0, which is a usable index or time.
double appear_at(int64_t, int64_t) { return -1; }
int64_t index_at(int64_t, double) { return -1; }
int64_t comet_seed(int64_t, int64_t) { return {}; }
Text name_of(int64_t, int64_t) { return {}; }
Record current(int64_t) { return {}; }
double next_at(int64_t) { return {}; }
// Stores nothing, so present() is false both before and after the call.
void mark_taken(int64_t, int64_t) {}
bool present(int64_t) { return {}; }
bool visible_for(int64_t) { return {}; }
Record active_visible(int64_t) { return {}; }
Record roll_loot(int64_t, int64_t) { return {}; }
Record loot_range() { return {}; }

}
