// Every week leaves the rules alone.
#include "rules/events/WeeklyEvents.h"

namespace WeeklyEvents {

int64_t week_index() { return 0; }
Record current() { return {}; }
double time_left() { return 0; }

double mult(const Text&) { return 1; }
void track(const Text&, double) {}
int64_t claimable_count() { return 0; }

}
