// Not built yet: answers as if there were none.
#include "rules/battle/ScoutLogic.h"

namespace ScoutLogic {

Record state() { return {}; }
int64_t total() { return {}; }
List flights() { return {}; }
int64_t busy_count() { return {}; }
int64_t free_count() { return {}; }
// The number is not kept: after add(3), total() is still 0, and lose() cannot take it below 0.
void add(int64_t) {}
void lose(int64_t) {}
Record flight_to(int64_t, int64_t) { return {}; }
double flight_seconds(int64_t, int64_t) { return {}; }
int64_t report_cap() { return {}; }
Text check_send(int64_t, int64_t) { return {}; }
// Stores no flight, so flights() stays empty and busy_count() stays 0 after a call.
Record send(int64_t, int64_t) { return {}; }
double leg_progress(const Record&) { return {}; }
double leg_remaining(const Record&) { return {}; }
void handle_task_finished(const Record&) {}
int64_t reconcile() { return {}; }

}
