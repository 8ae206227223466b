// Not built yet: answers as if there were none.
#include "rules/battle/ExpeditionLogic.h"

namespace ExpeditionLogic {

Record section() { return {}; }
int64_t today() { return {}; }
int64_t max_parallel() { return 3; }
// Do not index targets() up to this 3: that list is a default one, so go by its own size.
int64_t target_count() { return 3; }
List targets() { return {}; }
Record target(int64_t) { return {}; }
double faction_threat() { return {}; }
double base_risk(int64_t) { return {}; }
double group_attack(const Record&) { return {}; }
double group_power(const Record&) { return {}; }
double group_capacity(const Record&) { return {}; }
int64_t group_recon(const Record&) { return {}; }
int64_t recon_rank(const Record&) { return {}; }
int64_t band(int64_t) { return {}; }
double weight(const Text&, int64_t) { return {}; }
Text outcome_color(const Text&) { return {}; }
Record weights(int64_t, const Record&, bool) { return {}; }
// Both arguments are ignored, so 0.0 and 0.99 give the same word.
Text pick_outcome(const Record&, double) { return "nothing"; }
// Growth multiplies, so its resting value is 1; pirate_power() is 0 and does not use it.
double pirate_growth() { return 1; }
double pirate_power(int64_t, double) { return {}; }
Record pirate_fleet(int64_t, double) { return {}; }
bool escort_ok(const Record&, int64_t) { return {}; }
Record pirate_forecast(const Record&, int64_t) { return {}; }
double pirate_win_chance(const Record&, int64_t) { return {}; }
Record clean(const Record&) { return {}; }
Record pirate_opts(const Record&) { return {}; }
double risk(int64_t, const Record&) { return {}; }
double duration_raw(int64_t, const Record&) { return {}; }
// Both this and duration_raw() are 0, so a progress ratio must guard against dividing by it.
double duration(int64_t, const Record&) { return {}; }
bool is_sent(int64_t) { return {}; }
bool nav_locked(int64_t) { return {}; }
Text check_send(int64_t, const Record&) { return {}; }
bool recon_all_damaged() { return {}; }
Record active() { return {}; }
Record auto_group() { return {}; }
// Leaves no trace: is_sent(), active() and last_report() answer as they did before the call.
Record send(int64_t, const Record&) { return {}; }
Record task_of(const Text&) { return {}; }
// Does not call roll() or fill last_report(), so finishing a task yields no outcome.
void handle_task_finished(const Record&) {}
void reconcile() {}
Record roll(const Record&, const Text&, const Text&) { return {}; }
Record last_report() { return {}; }
List discoveries() { return {}; }

}
