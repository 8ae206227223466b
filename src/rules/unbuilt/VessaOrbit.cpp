// Not built yet: answers as if there were none.
#include "rules/vessa/VessaOrbit.h"

namespace VessaOrbit {

Record state() { return {}; }
int64_t body_in(int64_t) { return -1; }
bool is_orbiting(int64_t, int64_t) { return true; }
bool is_moving() { return {}; }
Text phase() { return {}; }
bool is_deploying() { return {}; }
bool is_deploying_at(int64_t, int64_t) { return {}; }
int64_t deploys_done() { return {}; }
int64_t next_deploy_number(int64_t, int64_t) { return 1; }
double deploy_seconds(int64_t) { return {}; }
double familiar_seconds() { return {}; }
bool is_familiar(int64_t, int64_t) { return {}; }
double next_deploy_seconds(int64_t, int64_t) { return {}; }
Record deploy_task() { return {}; }
int64_t target() { return -1; }
double progress() { return {}; }
double remaining_seconds() { return {}; }
int64_t orbit_rank(int64_t, int64_t) { return {}; }
int64_t edge_steps(int64_t, int64_t) { return 1; }
double move_seconds(int64_t, int64_t) { return {}; }
Text check_move(int64_t, int64_t) { return {}; }
Record start_move(int64_t, int64_t) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}
void place(int64_t, int64_t) {}

}
