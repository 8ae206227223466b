// Not built yet: answers as if there were none.
#include "rules/battle/DebrisLogic.h"

namespace DebrisLogic {

void add(int64_t, const Record&, const Record&) {}
Record field(int64_t) { return {}; }
double remaining(int64_t) { return {}; }
Record take(int64_t, double) { return {}; }
double total(int64_t) { return {}; }

}
