// Not built yet: answers as if there were none.
#include "rules/fleet/FleetLogic.h"

namespace FleetLogic {

// Shared by the whole program and true from start-up; auto_repair() returns 0 without reading it.
bool auto_repair_enabled = true;
Catalogue& catalogue() {
    // Constructed at the first call and only once, even with several threads calling, so the
    // reference can be kept.
    static Catalogue ships("data/fleet_ships.json");
    return ships;
}
List ships() { return {}; }
// Hands back its argument, in step with the default Record from aliases(), so applying it twice
// equals applying it once.
Text canonical(const Text& id) { return id; }
Record aliases() { return {}; }
Record ship(const Text&) { return {}; }
List roles() { return {}; }
List ships_of(const Text&) { return {}; }
List ships_of_tab(const Text&) { return {}; }
List shipyard_ships(const Text&) { return {}; }
List shipyard_tabs() { return {}; }
Text tab_of(const Text&) { return {}; }
Colour tier_color(int64_t) { return {}; }
double upkeep_of(const Text&) { return {}; }
Record section() { return {}; }
int64_t count(const Text&) { return 0; }
int64_t damaged(const Text&) { return {}; }
int64_t away(const Text&) { return {}; }
int64_t disabled(const Text&) { return {}; }
int64_t active(const Text&) { return {}; }
int64_t total_of(const Text&) { return {}; }
int64_t pending_count(const Text&) { return {}; }
Record player_fleet() { return {}; }
int64_t cp(const Text&) { return {}; }
int64_t cp_used() { return {}; }
int64_t cp_max() { return {}; }
// Consistent with the pair above: 0 at most minus 0 used leaves 0.
int64_t cp_free() { return {}; }
bool is_combat(const Text&) { return {}; }
double rank_bonus(int64_t) { return {}; }
double avg_rank_bonus(const Counts&) { return {}; }
// Ignores the amount to split, so do not expect the parts to add up to the first argument.
Counts apportion(int64_t, const Counts&) { return {}; }
Counts rank4(const Value&) { return {}; }
Counts ranks(const Text&) { return {}; }
Counts ranks_damaged(const Text&) { return {}; }
Counts ranks_active(const Text&) { return {}; }
void promote(const Record&) {}
Record vet_summary() { return {}; }
void add_ships(const Text&, int64_t) {}
void remove_ships(const Record&, bool, const Record&) {}
Record apply_losses_fraction(double) { return {}; }
void damage_ships(const Record&, bool, const Record&) {}
// False, and away() stays 0, so return_away() has nothing to bring back.
bool send_away(const Record&) { return {}; }
void return_away(const Record&) {}
Text check_build(const Text&) { return {}; }
Record start_build(const Text&) { return {}; }
Record materials_of(const Text&) { return {}; }
List missing_nodes(const Text&) { return {}; }
// True for any ship; missing_nodes() and check_build() are separate answers that this one does not
// consult.
bool yard_ok(const Text&) { return true; }
double ship_discount() { return {}; }
Record build_cost(const Text&) { return {}; }
double build_seconds(const Text&) { return {}; }
// Being a factor it rests at 1, while build_seconds() is already 0, so their product is 0.
double build_mult() { return 1; }
void handle_task_finished(const Record&) {}
void reconcile() {}
Record take_legacy_vessas() { return {}; }
Record energy_provider() { return {}; }
Record repair_cost(const Text&) { return {}; }
// One slot with repairing() at 0 leaves one free, yet start_repair() begins nothing and repair()
// is false.
int64_t repair_slots() { return 1; }
double repair_seconds(const Text&) { return {}; }
Record repairs() { return {}; }
int64_t repairing() { return {}; }
int64_t repairing_of(const Text&) { return {}; }
int64_t waiting_repair(const Text&) { return {}; }
Text check_repair(const Text&) { return {}; }
Record start_repair(const Text&) { return {}; }
bool repair(const Text&) { return {}; }
List auto_repair_order() { return {}; }
int64_t auto_repair(double) { return {}; }
Text auto_repair_status(const Text&) { return {}; }
Record repair_missing(const Text&) { return {}; }
Record repair_task(const Text&) { return {}; }
double total_effect(const Text&, const Text&) { return {}; }
double power() { return {}; }
double attack_space() { return {}; }
double attack_siege() { return {}; }
double defense() { return {}; }
double transport_capacity() { return {}; }
double scan_bonus() { return {}; }
// Survey, build and capture factors are 1 where scan_bonus() is 0, since a factor multiplies and a
// bonus adds.
double survey_factor() { return 1; }
bool can_remote_survey() { return {}; }
int64_t recon_level() { return {}; }
double capture_mult() { return 1; }
bool has_forge() { return {}; }
bool can_hold_mega() { return {}; }
double effect(const Text&) { return {}; }
bool node_done(const Text&) { return {}; }
double upkeep_per_min() { return {}; }
Record gather_rate(int64_t) { return {}; }
Record mine_rate(int64_t) { return {}; }
// No index is negative, so test for -1 before looking up a system; assign_miners() does not change
// it.
int64_t miners_at() { return -1; }
void assign_miners(int64_t) {}
bool has_role(const Text&) { return {}; }
int64_t advance() { return {}; }
// Same answer as DevourerLogic::is_devoured() but held separately; edit both or the two modules
// will disagree about a body.
bool is_devoured(const Record&) { return {}; }
List live_body_indices(int64_t) { return {}; }
bool is_star_body(const Record&) { return {}; }
double body_mass(const Record&) { return 1; }
Record devour_pending() { return {}; }
Text check_devour(int64_t, int64_t) { return {}; }
Record devour(int64_t, int64_t) { return {}; }
Record devour_task(int64_t, int64_t) { return {}; }

}
