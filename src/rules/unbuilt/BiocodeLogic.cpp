/*
 * Keeps one catalogue object for the program and answers every progress query with a fixed
 * default, without consulting that catalogue.
 */
#include "rules/research/BiocodeLogic.h"

namespace BiocodeLogic {

Catalogue& track() {
    // Built on the first call and kept until exit, so the returned reference stays valid and later
    // calls skip the construction.
    static Catalogue file("data/biocode.json");
    return file;
}

List stages() { return {}; }
List chapters() { return {}; }
Record stage(const Text&) { return {}; }
List stages_of(const Text&) { return {}; }
Record state() { return {}; }
bool is_done(const Text&) { return false; }
int64_t level() { return 0; }
Record next_stage() { return {}; }
// Stays false and is not worked out from stages(), so a default list does not count as complete.
bool is_complete() { return false; }
Record running_task() { return {}; }
Record running_stage() { return {}; }
double progress() { return 0; }
double remaining_seconds() { return 0; }
List missing_requires(const Record&) { return {}; }
List missing_materials(const Record&) { return {}; }
double science_cost(const Record&) { return 0; }
double duration(const Record&) { return 0; }
double points_cut() { return 0; }
Text check_start() { return {}; }
Record start() { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
double bonus(Key) { return 0; }
bool has(Key) { return false; }

}
