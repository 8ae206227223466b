// Repairs and upgrades a record that comes from a file or from the cloud, before anybody relies on it.
#pragma once
#include "base/values.h"

namespace SavedState {

void sanitize(Record state);               // values of the wrong kind at the top level
int64_t migrate(Record state, int64_t from);   // to the present layout; gives its version
void normalize_ints(Record state);         // whole numbers that were written with a point

}
