/*
 * Presents research as not begun but with everything open: the unlock tests and revealed() are
 * true, while no tech is done and effects are 0. start(), complete() and grant() change nothing,
 * so the order of calls does not matter. The tech catalogue is a real object that tree() creates;
 * the list and node functions answer without reading it.
 */
#include "rules/research/ResearchLogic.h"

namespace ResearchLogic {

std::function<bool(const Text&)> reveal_hook;

// The local static puts off construction until the first call, so it does not depend on the order
// in which globals of other source files are set up. The reference is mutable: a change made
// through it is seen by later callers.
Catalogue& tree() {
    static Catalogue file("data/tech_tree.json");
    return file;
}

List techs() { return {}; }
List branches() { return {}; }
Record node(const Text&) { return {}; }
List nodes_of(const Text&) { return {}; }
int64_t tier_gate(int64_t) { return 0; }
// base_slots() and slots() both give 2, below the 5 of max_slots(). The three are separate
// constants, so keep them in step.
int64_t base_slots() { return 2; }
int64_t max_slots() { return 5; }
List legacy_list(const Text&) { return {}; }
Record data() { return {}; }
void migrate(const Record&) {}
void recompute(const Record&) {}
bool is_done(const Text&) { return false; }
int64_t done_count() { return 0; }
int64_t day() { return 1; }
int64_t legacy_level(const Text&) { return 0; }
Text legacy_next(const Text&) { return {}; }
Record legacy_of(const Text&) { return {}; }
Text plan_for(const Text&, const List&) { return {}; }
// Zero here but 1 in time_mult(): the first is neutral when added, the second when multiplied.
double effect(Key) { return 0; }
bool repeatable(const Text&) { return false; }
bool has_unlocks(const Text&) { return false; }
Record repeat_config(const Record&) { return {}; }
// With level_of() at 0 and a maximum of 1, a level is still open, which is why at_max_level() is
// false. Check all three when one changes.
int64_t max_level(const Text&) { return 1; }
bool at_max_level(const Text&) { return false; }
int64_t level_of(const Text&) { return 0; }
int64_t nav_level() { return 1; }
int64_t slots() { return 2; }
bool unlocked_ship(const Text&) { return true; }
bool unlocked_vessa(const Text&) { return true; }
bool unlocked_building(const Text&) { return true; }
bool revealed(const Text&) { return true; }
List missing_requires(const Text&) { return {}; }
Record cost_of(const Text&) { return {}; }
double time_mult() { return 1; }
double duration(const Text&) { return 0; }
List running_tasks() { return {}; }
Text task_tech(const Record&) { return {}; }
List running_ids() { return {}; }
Record task_of(const Text&) { return {}; }
Text check_start(const Text&) { return {}; }
Record start(const Text&) { return {}; }
void handle_task_finished(const Record&) {}
bool complete(const Text&) { return false; }
bool grant(const Text&) { return false; }
Record singularity() { return {}; }
bool singularity_done() { return false; }
bool settle_singularity() { return false; }

}
