// Not built yet: answers as if there were none.
#include "rules/vessa/VessaFleetLogic.h"

namespace VessaFleetLogic {

List types() { return {}; }
List type_ids() { return {}; }
Record type_def(const Text&) { return {}; }
List deploy_minutes() { return {}; }
// A fixed 300, although deploy_base_seconds() and deploy_seconds() are 0 and do not use it.
double familiar_seconds() { return 300; }
// As a factor this turns 100 into 150; level_mult() still gives 1 for any Record.
double level5_mult() { return 1.5; }
// global_bonus() is 0 and so stays below this cap.
double passive_cap() { return 0.3; }
Record pl_types() { return {}; }
Text sys_type_of_star(const Text&) { return {}; }
Text sys_type(int64_t) { return {}; }
Record fleet() { return {}; }
List vessas() { return {}; }
Record vessa(const Text&) { return {}; }
Record main() { return {}; }
int64_t count() { return {}; }
int64_t count_type(const Text&) { return {}; }
int64_t count_type_all(const Text&) { return {}; }
int64_t current_system() { return {}; }
Record task_by_id(int64_t) { return {}; }
// Level 1 is given even for an id that vessa() answers with an empty Record, so it does not prove
// that the vessa exists.
int64_t level_of(const Text&) { return 1; }
// A home of -1 cannot equal current_system(), which is 0, so comparing the two does not place a
// vessa at home.
int64_t home_system(const Record&) { return -1; }
Record vessa_for_system(int64_t) { return {}; }
bool system_taken(int64_t, const Text&) { return {}; }
// True for every system although main() is empty, so control here does not depend on a vessa being
// present.
bool main_controls(int64_t) { return true; }
double level_mult(const Record&) { return 1; }
Record star_bonus(const Text&, const Text&) { return {}; }
Record planet_bonus(const Text&, const Text&) { return {}; }
Record type_passive(const Text&, const Text&) { return {}; }
double global_bonus(const Text&) { return {}; }
Record build_cost(const Text&) { return {}; }
double build_seconds(const Text&) { return {}; }
List needs(const Text&) { return {}; }
// True although no yard is looked at, so construction is not held up at this test.
bool shipyard_ok() { return true; }
// An empty Record means that nothing is lacking, whatever cost is passed in.
Record lacking(const Record&) { return {}; }
Text check_construct(const Text&) { return {}; }
Record construct(const Text&) { return {}; }
Record level_cost(const Text&) { return {}; }
double level_seconds(const Text&) { return {}; }
Record level_needs(const Text&) { return {}; }
Text check_level(const Text&) { return {}; }
Record start_level(const Text&) { return {}; }
// Every pair gives the same empty key, so storing by it would make one entry overwrite another.
Text familiar_key(int64_t, int64_t) { return {}; }
bool is_familiar(const Text&, int64_t, int64_t) { return {}; }
double deploy_base_seconds(int64_t) { return {}; }
double deploy_seconds(const Text&, int64_t, int64_t) { return {}; }
Text check_deploy(const Text&, int64_t, int64_t) { return {}; }
// Stores no task and moves nobody: orbiting() stays false and finish_deploy() has nothing to
// complete.
Record start_deploy(const Text&, int64_t, int64_t) { return {}; }
void finish_deploy(const Text&) {}
bool orbiting(int64_t, int64_t) { return {}; }
// The finished task is ignored, so no level or position changes when one is reported.
void handle_task_finished(const Record&) {}
void reconcile() {}

}
