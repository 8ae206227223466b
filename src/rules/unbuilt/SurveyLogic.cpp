/*
 * Answers as if no body had been surveyed: no deep survey is done, the bio level is 0, and neither
 * life nor natives are found. start_deep() and start_bio() return empty Records without storing a
 * task. Richness and time factors are 1, so what is multiplied by them keeps its size.
 */
#include "rules/system/SurveyLogic.h"

// Not built yet.
namespace SurveyLogic {

Record section() { return {}; }
Record get_entry(const Text&) { return {}; }
Record active_task(const Text&, const Text&) { return {}; }
double time_factor(const Text&) { return 1; }
bool is_deep_done(int64_t, int64_t) { return false; }
int64_t bio_level(int64_t, int64_t) { return 0; }
bool has_flag(int64_t, int64_t, const Text&) { return false; }
double richness(int64_t, int64_t) { return 1; }
// Draws no random number, so repeated calls agree with each other and with richness().
double richness_roll(int64_t, int64_t) { return 1; }
bool natives_revealed(int64_t, int64_t) { return false; }
bool has_life(int64_t, int64_t) { return false; }
double bio_points() { return 0; }
double bio_science_bonus() { return 0; }
Record deep_cost(int64_t, int64_t) { return {}; }
double deep_seconds(int64_t, int64_t) { return 0; }
double deep_reward() { return 0; }
Text check_deep(int64_t, int64_t) { return {}; }
Record start_deep(int64_t, int64_t) { return {}; }
// With bio_level() at 0, all 5 levels remain open; start_bio() does not reduce that number.
int64_t max_bio_level() { return 5; }
Record bio_cost(int64_t, int64_t) { return {}; }
double bio_seconds(int64_t, int64_t) { return 0; }
Record bio_reward(int64_t, int64_t) { return {}; }
Text check_bio(int64_t, int64_t) { return {}; }
Record start_bio(int64_t, int64_t) { return {}; }
void handle_task_finished(const Record&) {}
void reconcile() {}

}
