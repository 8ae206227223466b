// Not built yet: answers as if there were none.
#include "rules/battle/ReconLogic.h"

namespace ReconLogic {

Record cfg() { return {}; }
// Every text gives the same 0, so the result cannot tell two texts apart or serve as a distinct
// key.
int64_t fnv(const Text&) { return 0; }
double unit(const Text&) { return {}; }
// The underscore is needed because signed is a C++ keyword.
double signed_(const Text&) { return {}; }
// Accuracy, the error in rel_err() and the loss in loss_chance() are each fixed at 0; none is
// worked out from another.
double accuracy_of(int64_t, int64_t, double, double) { return {}; }
double rel_err(double) { return {}; }
double loss_chance(double, double, int64_t, double) { return {}; }
int64_t roll_lost(const Text&, int64_t, double) { return {}; }
double ttl_of(const Text&, int64_t) { return {}; }
Record estimate_side(const Text&, int64_t, const Record&, double) { return {}; }
Record estimate_loot(const Text&, int64_t, const Record&, double) { return {}; }
Record lines_of_side(const Record&) { return {}; }
Record scale_side(const Record&, double) { return {}; }
// Gives the same label for any number, and a non-empty one, unlike the other texts here.
Text rough_label(double, const Text&, int64_t) { return "even"; }
Record build_report(const Text&, const Record&, const Record&) { return {}; }
bool is_fresh(const Record&, double) { return {}; }
Record truth(const Text&) { return {}; }
// The Truth passed in is not kept, so truth() still answers with an empty Record for the same text
// afterwards.
void register_truth(const Text&, Truth) {}
void unregister_truth(const Text&) {}
Record report_of(const Text&) { return {}; }
Record report_fresh(const Text&) { return {}; }
// Returns false and stores nothing, so report_of() stays empty after an import.
bool import_report(const Record&) { return {}; }
Record knowledge(const Text&) { return {}; }
Text ui_sig() { return {}; }
Record last_result(const Text&) { return {}; }
Record state() { return {}; }
int64_t world_seed() { return {}; }
double now() { return {}; }
// The number does not move from 0 and ui_sig() stays empty, so code that redraws when either
// changes sees no change.
int64_t rev() { return {}; }
int64_t tier() { return {}; }
double tech_bonus() { return {}; }
double tech_stealth() { return {}; }
int64_t busy_scouts() { return {}; }
// Free and busy are both 0, which describes no scouts at all rather than a full set waiting.
int64_t free_scouts() { return {}; }
List missions() { return {}; }
Record mission_of(const Text&) { return {}; }
double flight_seconds(double, int64_t) { return {}; }
double mission_seconds(const Text&) { return {}; }
double risk_of(const Text&) { return {}; }
double expected_accuracy(const Text&, int64_t) { return {}; }
// The limits are 1 and 6 even while free_scouts() is 0, so this range does not say how many can
// leave.
SendLimits send_limits() { return {1, 6}; }
Text check_send(const Text&, int64_t) { return {}; }
// Records no mission, so missions() and mission_of() stay empty after a call.
Record send(const Text&, int64_t) { return {}; }
double mission_progress(const Record&) { return {}; }
double mission_left(const Record&) { return {}; }
int64_t reconcile() { return {}; }
Record forecast_for(const Text&, const Record&, const Record&, int64_t, int64_t) { return {}; }
Record power_odds(const Text&, double) { return {}; }
Record pirate_forecast_known(const Text&, const Record&, int64_t) { return {}; }
Record strike_forecast_known(const Text&, double) { return {}; }

}
