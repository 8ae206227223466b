/*
 * Holds the founding price and the one building catalogue, and answers everything else with
 * constants. No other function here reads the catalogue or keeps a change, so build, scan and
 * collect calls leave later queries as they were. Factors rest at 1 and sums at 0, so a base value
 * combined with them comes out unchanged.
 */
#include "rules/colony/ColonyLogic.h"

namespace ColonyLogic {

// Stands apart from build_cost() and cost_at(), which return default Records, so editing these
// amounts does not change any building price.
const Record FOUND_COST = {{"metal", 100}, {"water", 50}, {"energy", 50}};
// Without an initialiser, a const object takes its state from the type's default constructor, so
// all three start alike and cannot be filled later.
const List CATEGORIES, SECTORS, RECOMMEND_ORDER;

Catalogue& catalogue() {
    // A function-local static is built at the first call, which avoids depending on the order in
    // which files set up their globals.
    static Catalogue file("data/colony_buildings.json");
    return file;
}

List buildings(bool) { return {}; }
List buildings_of(const Text&) { return {}; }
Record building(const Text&) { return {}; }
// The third argument is not handed back: the result is a default Value whatever was passed.
Value effect(const Text&, Key, const Value&) { return {}; }
Record deposit_cfg() { return {}; }
Record upkeep_cfg() { return {}; }
Text key_for(int64_t, int64_t) { return {}; }
Record body_info(int64_t, int64_t) { return {}; }
List body_groups(const Text&) { return {}; }
List colony_groups(const Text&) { return {}; }
bool is_habitable(const Text&) { return false; }
bool is_earthlike_body(const Text&) { return false; }
bool is_earthlike(const Text&) { return false; }
Text role(const Text&) { return {}; }
Text body_role(const Text&) { return {}; }
Record role_def(const Text&) { return {}; }
double rich_of(const Text&, const Text&) { return 1; }
double rich_rate(const Text&, const Text&) { return 1; }
double life_mult_of(const Text&) { return 1; }
Record colonies() { return {}; }
Record col_section() { return {}; }
Record get_colony(const Text&) { return {}; }
List keys() { return {}; }
Text auto_mode(const Text&) { return {}; }
bool has_settlement(const Text&) { return false; }
Text control_class(const Text&) { return {}; }
Text check_found(int64_t, int64_t, bool) { return {}; }
Text check_surface_found(int64_t, int64_t, bool) { return {}; }
Text found(int64_t, int64_t, bool) { return {}; }
Text cell_key(int64_t, int64_t) { return {}; }
Cell parse_cell(const Text&) { return {}; }
bool in_grid(Cell) { return true; }
Size footprint(const Text&, bool) { return {}; }
// The vector is empty, so a loop over it runs zero times and front() must not be called on it.
std::vector<Cell> footprint_cells(int64_t, int64_t, const Text&, bool) { return {}; }
// Says 1 while footprint_cells() yields none, so do not use one as the size of the other.
int64_t cells_of(const Text&) { return 1; }
Text anchor_of(const Text&, int64_t, int64_t) { return {}; }
int64_t level_at(const Text&, int64_t, int64_t) { return 0; }
int64_t count_built(const Text&, const Text&) { return 0; }
int64_t cc_level(const Text&) { return 1; }
int64_t area_for(int64_t) { return 0; }
int64_t area_total(const Text&) { return 0; }
int64_t area_used(const Text&) { return 0; }
// Total and used are both 0, leaving 0 free; a caller that divides used by total must test for 0
// first, as integer division by zero is undefined.
int64_t slots_total(const Text&) { return 0; }
int64_t slots_used(const Text&) { return 0; }
Text step_key(int64_t) { return {}; }
int64_t building_step(const Text&) { return 1; }
// Equals building_step(), so a comparison of step with maximum finds 1 against 1 and no room to go
// up.
int64_t max_level(const Text&) { return 1; }
Text sector_of_cell(int64_t, int64_t) { return {}; }
Text sector_for_building(const Text&) { return {}; }
bool sector_rule(const Text&) { return false; }
int64_t tech_needed(const Text&) { return 0; }
Record occupancy(const Text&) { return {}; }
Text check_build(const Text&, int64_t, int64_t, const Text&, bool) { return {}; }
bool is_lock_code(const Text&) { return false; }
Record find_placement(const Text&, int64_t, int64_t, const Text&, bool) { return {}; }
Cell probe_cell(const Text&, const Text&) { return {}; }
Text building_code(const Text&, const Text&) { return {}; }
Record lock_info(const Text&, const Text&) { return {}; }
Record cost_at(const Text&, int64_t) { return {}; }
Record build_cost(const Text&) { return {}; }
double time_at(const Text&, int64_t) { return 0; }
double build_seconds(const Text&, const Text&, int64_t) { return 0; }
double vessa_build_mult(int64_t) { return 1; }
Record effect_at(const Text&, int64_t) { return {}; }
Text tech_of(const Text&) { return {}; }
// True for every building while tech_needed() is 0, so the two agree that nothing is needed.
bool building_unlocked(const Text&) { return true; }
Record start_build(const Text&, int64_t, int64_t, const Text&, bool) { return {}; }
Text check_upgrade(const Text&, int64_t, int64_t) { return {}; }
Record start_upgrade(const Text&, int64_t, int64_t) { return {}; }
Record upgrade_preview(const Text&, int64_t, int64_t) { return {}; }
Record upgrading(const Text&, int64_t, int64_t) { return {}; }
Record demolish(const Text&, int64_t, int64_t) { return {}; }
int64_t buildings_at_level(const Text&, int64_t) { return 0; }
Record core_requirements(const Text&) { return {}; }
Record next_step(const Text&) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
List deposit_resources(const Text&) { return {}; }
double roll_deposit(int64_t, int64_t, const Text&, int64_t) { return 0; }
Record deposits(const Text&) { return {}; }
Record peek_deposit(const Text&, const Text&) { return {}; }
double deposit_left(const Text&, const Text&) { return 0; }
double deposit_total(const Text&, const Text&) { return 0; }
// The share is a plain 1; working it out from deposit_left() and deposit_total() would give 0.0 /
// 0.0, which is NaN.
double deposit_share(const Text&, const Text&) { return 1; }
double deposit_trickle(const Text&) { return 0; }
double deposit_factor(const Text&, const Text&, double) { return 1; }
double deposit_minutes(const Text&, const Text&) { return 0; }
bool has_layers(const Text&) { return false; }
int64_t layers_total(const Text&) { return 0; }
int64_t layers_count(int64_t, int64_t, int64_t, int64_t) { return 0; }
// Layer 1 is reported although layers_total() is 0, so do not index a layer list with it
// unchecked.
int64_t layer_of(const Text&) { return 1; }
bool layer_exhausted(const Text&) { return false; }
double layer_stock(const Text&) { return 0; }
double next_layer_mult() { return 1; }
bool scan_active(const Text&) { return false; }
double scan_left_seconds(const Text&) { return 0; }
Record scan_cost(const Text&) { return {}; }
double scan_seconds(const Text&) { return 0; }
Text check_scan(const Text&) { return {}; }
Record start_scan(const Text&) { return {}; }
bool scan_finish_due(const Text&) { return false; }
Record stats(const Text&) { return {}; }
Record external_mults(const Text&) { return {}; }
double neighbor_bonus(const Record&, const Text&, const Text&) { return 0; }
int64_t advance(const Text&) { return 0; }
void advance_all() {}
double water_per_pop() { return 0; }
bool is_dry(const Text&) { return false; }
bool is_material(const Text&) { return false; }
Record collect(const Text&) { return {}; }
double depot_total(const Text&) { return 0; }
Text check_hire(const Text&) { return {}; }
Record hire_cost(const Text&) { return {}; }
bool hire(const Text&) { return false; }
Record energy_provider() { return {}; }
double storage_total() { return 0; }
double rest_storage_source() { return 0; }
void register_providers() {}
// Rests at 0 while AncientLogic::discount() rests at 1, so the two do not fit the same formula.
double ship_discount(int64_t) { return 0; }
int64_t elevator_level(int64_t) { return 0; }
double space_discount(int64_t) { return 0; }

}
