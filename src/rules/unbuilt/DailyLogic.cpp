// No tasks today.
#include "rules/daily/DailyLogic.h"

namespace DailyLogic {

// Both arguments are ignored, so progress() and claimable_count() answer alike before and after.
void sync(bool, int64_t) {}
Record progress() { return {}; }
int64_t claimable_count() { return 0; }

}
