// Neutral answers until the rules stand.
#include "rules/mega/NexusLogic.h"

namespace NexusLogic {

Record data() { return {}; }
Record cfg(const Text&) { return {}; }
List stages(const Text&) { return {}; }
Text kind_of_site(const Text&) { return {}; }
List micro_defs() { return {}; }
int64_t micro_count() { return {}; }
// Three, although planet_phases() returns an empty list whatever count it is given. A loop must
// take its bound from that list, since indexes 0 to 2 would run past its end.
int64_t planet_count_nexus() { return 3; }
List planet_phases(double, int64_t) { return {}; }
double base_phase(int64_t) { return {}; }
double micro_frac(int64_t) { return {}; }
double micro_angle(int64_t, double) { return {}; }
Colour micro_color(int64_t) { return {}; }
Vec2 micro_pos(int64_t, double) { return {}; }
// Above zero, so a size scaled by it does not vanish: 0.2 of 500 is 100. micro_frac() gives 0 for
// any index.
double sun_frac() { return 0.2; }
// Leaves the list and the records in it as they were.
void annotate_shared(const List&) {}
// Returns no sites even when the number asked for is above zero, so callers must go by the length
// of the result.
List pick_sites(const List&, int64_t, const List&) { return {}; }
List sites() { return {}; }
Record get_site(const Text&) { return {}; }
Record at_system(int64_t) { return {}; }
Record nexus_site() { return {}; }
Text site_name(const Text&) { return {}; }
Record parse(const Text&) { return {}; }
// Every combination gives the same empty id, and parse() returns an empty record, so an id made
// here cannot be taken apart again.
Text node_id(const Text&, const Text&, int64_t) { return {}; }
Record node_def(const Text&) { return {}; }
List site_nodes(const Text&) { return {}; }
List stage_nodes(const Text&, int64_t) { return {}; }
int64_t stage_count(const Text&) { return {}; }
Record section() { return {}; }
Text owner(const Text&) { return {}; }
bool is_player(const Text&) { return {}; }
int64_t held_in_stage(const Text&, int64_t) { return {}; }
int64_t held_total(const Text&) { return {}; }
bool stage_open(const Text&, int64_t) { return {}; }
// Zero held out of zero nodes could count as done if it were compared; this fixed false keeps an
// empty stage from passing as finished.
bool stage_done(const Text&, int64_t) { return {}; }
bool site_complete(const Text&) { return {}; }
// A factor on strength, so 1 means not weakened; defender_strength() itself is 0.
double weaken_mult(const Text&) { return 1; }
double defender_strength(const Text&) { return {}; }
Colour owner_color(const Text&) { return {}; }
bool holds_any() { return {}; }
double bonus(const Text&) { return {}; }
Record bonuses() { return {}; }
List bonus_lines(const Text&) { return {}; }
int64_t held_citadels() { return {}; }
// A fixed false, not worked out from held_citadels().
bool nexus_unlocked() { return {}; }
bool is_known(const Text&) { return {}; }
List known_sites() { return {}; }
void reveal(const Text&) {}
void reveal_all() {}
double attack_power() { return {}; }
double defense_of(const Text&) { return {}; }
bool shielded(const Text&) { return {}; }
Record active_assault() { return {}; }
Record assault_task_of(const Text&) { return {}; }
bool site_under_assault(const Text&) { return {}; }
Text check_assault(const Text&) { return {}; }
double win_chance(const Text&) { return {}; }
double assault_seconds(const Text&) { return {}; }
// Returns an empty record and stores no task, so site_under_assault() stays false for the same
// site.
Record start_assault(const Text&, double, const Text&) { return {}; }
void reconcile() {}
// Drops the amount, so contributions() is empty afterwards.
void add_contribution(const Text&, const Text&, double) {}
Record contributions(const Text&) { return {}; }
List log_of(const Text&, int64_t) { return {}; }
Text node_name(const Text&) { return {}; }
// Zero lies before any positive clock time, which agrees with in_truce() being false.
double truce_until(const Text&) { return {}; }
bool in_truce(const Text&) { return {}; }
// Does no work and returns 0, so calling it often or rarely makes no difference to owners or logs.
int64_t advance() { return {}; }
double counter_strength(const Text&, int64_t) { return {}; }
Record control_bonuses() { return {}; }
List control_lines() { return {}; }
bool control_held() { return {}; }
List titles() { return {}; }
List season_record() { return {}; }
void apply_map_view() {}
List progress(const Text&) { return {}; }
// Captures nothing: owner() is still empty and held_total() still 0 afterwards.
void debug_capture(const Text&, int64_t) {}

}
