// Today's tasks and their rewards. Owner of the section `daily`.
#pragma once
#include "base/values.h"

namespace DailyLogic {

void sync(bool force = false, int64_t min_ms = 1500);
Record progress();
int64_t claimable_count();

}
