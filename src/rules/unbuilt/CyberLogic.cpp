// Neutral answers until the rules stand.
#include "rules/cyber/CyberLogic.h"

namespace CyberLogic {

Record cfg() { return {}; }
// Hands back the caller's fallback for every key, so num(key, 2.5) gives 2.5 and the default used
// is the one written at the call.
double num(const Text&, double otherwise) { return otherwise; }
bool enabled() { return {}; }
// The value is dropped, so enabled() remains false whatever override is passed.
void set_override(int64_t) {}
// A fixed 15 that start_level(), at 0, stays below.
int64_t level_cap() { return 15; }
Record types() { return {}; }
List type_ids() { return {}; }
double wave_power(int64_t) { return {}; }
Record wave_reward(int64_t) { return {}; }
int64_t contacts_for(int64_t) { return {}; }
Record peek() { return {}; }
Record section() { return {}; }
void migrate() {}
void hook() {}
void advance() {}
int64_t start_level() { return {}; }
double fleet_strength() { return {}; }
Record unit_profile(const Text&, int64_t) { return {}; }
double unit_power(const Record&) { return {}; }
double wave_power_of(const Record&) { return {}; }
List compose(int64_t, int64_t, int64_t) { return {}; }
Record info() { return {}; }
List contacts() { return {}; }
Text stack_key(const Record&) { return {}; }
Record enemy_side(const Record&) { return {}; }
Record line_relations(const Text&) { return {}; }
Record contact_info(const Text&) { return {}; }
Text check_attack(const Text&) { return {}; }
Record strike_group() { return {}; }
double intercept_seconds(const Record&, const Record&) { return {}; }
double travel_seconds(const Record&, const Record&) { return {}; }
Record forecast(const Text&) { return {}; }
Record attack(const Text&) { return {}; }
// Gives a default Record each time and clears nothing, so a second call right after the first
// matches it.
Record take_pending_report() { return {}; }

}
