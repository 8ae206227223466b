// Neutral answers until the rules stand.
#include "rules/star/StarInfluence.h"

namespace StarInfluence {

Record config() { return {}; }
// Every index gets the same id, but star_ids() is empty and star_dict() has no fields, so neither
// can be used to look it up.
Text star_id(int64_t) { return "star_m"; }
Record star_dict(int64_t) { return {}; }
List star_ids() { return {}; }
Record factors_for(const Text&) { return {}; }
Record factors(int64_t) { return {}; }
double base_mult(int64_t, const Text&) { return 1; }
double colony_mult(int64_t, const Text&, const Text&) { return 1; }
double body_mult(int64_t, int64_t, const Text&, const Text&) { return 1; }
double orbit_time_mult(int64_t) { return 1; }
// The band runs from 0.9 to 1.5 for every index. scorch_au() is 0, below the inner edge, which
// fits is_scorched() being false.
Vec2 hz(int64_t) { return {0.9f, 1.5f}; }
double insolation_au(int64_t, double) { return 1; }
double insolation(int64_t, int64_t) { return 1; }
double scorch_au(int64_t) { return {}; }
bool is_scorched(int64_t, int64_t) { return {}; }
double life_zone_au(int64_t, double) { return 1; }
Text zone_label(int64_t, int64_t) { return "zone"; }
Record event_table() { return {}; }
Record event_at(int64_t, double) { return {}; }
Record active_event(int64_t) { return {}; }
// A wait cannot be negative, so -1 stands apart from 0, which would read as an event starting now.
double next_event_in(int64_t) { return -1; }
bool shielded(const Text&) { return {}; }
// Gives 1 even for an empty event Record, in line with event_mult(): without an event, multiplied
// values stay unchanged.
double effect_value(const Record&, const Text&, bool) { return 1; }
double event_mult(int64_t, const Text&, const Text&) { return 1; }
bool comms_blackout(int64_t, const Text&) { return {}; }
Record state() { return {}; }
int64_t advance() { return {}; }

}
