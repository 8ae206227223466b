// Not built yet: answers as if there were none.
#include "rules/vessa/VessaLogic.h"

namespace VessaLogic {

List layout() { return {}; }
Record zones() { return {}; }
List modules() { return {}; }
List levels() { return {}; }
Record renames() { return {}; }
Size grid_size() { return {}; }
Text zone_at(int64_t, int64_t) { return {}; }
Text zone_id(const Text&) { return {}; }
Colour zone_color(const Text&) { return {}; }
Record module_def(const Text&) { return {}; }
Size footprint(const Text&, bool) { return {}; }
Text cell_key(int64_t, int64_t) { return {}; }
Cell parse_key(const Text&) { return {}; }
Record level_def(int64_t) { return {}; }
int64_t max_planets() { return 5; }
int64_t level_for_planets(int64_t) { return 5; }
Record deck() { return {}; }
int64_t vessa_level() { return 1; }
Record occupancy() { return {}; }
int64_t mod_level(const Text&) { return 1; }
int64_t module_max_level() { return 1; }
Record module_cost(const Text&, int64_t) { return {}; }
Record module_total_cost(const Text&, int64_t) { return {}; }
double module_seconds(const Text&, int64_t) { return {}; }
double build_mult() { return 1; }
double build_seconds(const Text&, int64_t) { return {}; }
double effect_mult(int64_t) { return 1; }
double use_mult(int64_t) { return 1; }
int64_t slots() { return 2; }
Text check_place(int64_t, int64_t, const Text&, bool) { return {}; }
Record start_build(int64_t, int64_t, const Text&, bool) { return {}; }
Text check_upgrade(const Text&) { return {}; }
Record start_upgrade(const Text&) { return {}; }
bool demolish(const Text&) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
int64_t district_level(const Text&) { return {}; }
Record district_cfg(const Text&) { return {}; }
int64_t district_max() { return {}; }
Record district_cost(int64_t, const Text&) { return {}; }
double district_seconds(int64_t) { return {}; }
Text check_district(const Text&) { return {}; }
Record upgrade_district(const Text&) { return {}; }
Record stats() { return {}; }
Record energy_provider() { return {}; }
void register_providers() {}
int64_t advance() { return {}; }
double fleet_cp_bonus() { return {}; }
double research_time_mult() { return 1; }
double travel_plasma_mult() { return 1; }
double science_mult() { return 1; }
double capture_time_mult() { return 1; }
double colony_build_mult(int64_t) { return 1; }
int64_t pop_growth_bonus(int64_t) { return {}; }
double defense_mult(int64_t) { return 1; }
double biomodule_mult() { return 1; }
int64_t expedition_targets_bonus() { return {}; }
double repair_mult() { return 1; }
double ship_build_mult() { return 1; }

}
