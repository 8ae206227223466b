// No chance events, and every week leaves the rules alone.
#include "rules/core/Sim.h"
#include "rules/events/EventLogic.h"
#include "rules/events/WeeklyEvents.h"

// Asks for each child before returning, so callers can count on flags and seen as records and
// queue as a list without checking first.
Record EventLogic::section() {
    Record events = Sim::state().ensure_record("events");
    events.ensure_record("flags");
    events.ensure_record("seen");
    events.ensure_list("queue");
    return events;
}

namespace WeeklyEvents {

int64_t week_index() { return 0; }
Record current() { return {}; }
double time_left() { return 0; }

// Multiplying by 1 leaves rates alone.
double mult(const Text&) { return 1; }
void track(const Text&, double) {}
int64_t claimable_count() { return 0; }

}
