/*
 * Answers each survey question with a fixed value and ignores its arguments: current and section
 * levels are 1, report levels 0, records and lists empty, and physical figures 0. Nothing is
 * stored or scheduled, so start() leaves no task for active_task() or reconcile() to find, and the
 * calls may come in any order.
 */
#include "rules/system/OrbitalSurvey.h"

// Not built yet.
namespace OrbitalSurvey {

// The return type is a reference, so the empty list has to outlive the call; the local static is
// built on first use and shared by later callers.
const List& sections() { static const List nothing{}; return nothing; }
Record section() { return {}; }
Record get_entry(const Text&) { return {}; }
int64_t current_level() { return 1; }
int64_t section_level(const Text&) { return 1; }
Record current_levels() { return {}; }
bool has_report(int64_t, int64_t) { return false; }
int64_t report_level(int64_t, int64_t) { return 0; }
int64_t stored_level(int64_t, int64_t, const Text&) { return 0; }
bool can_refine(int64_t, int64_t) { return false; }
Record cost(int64_t, int64_t) { return {}; }
double seconds(int64_t, int64_t) { return 0; }
Text check(int64_t, int64_t) { return {}; }
Record start(int64_t, int64_t) { return {}; }
Record active_task(int64_t, int64_t) { return {}; }
double progress(int64_t, int64_t) { return 0; }
void handle_task_finished(const Record&) {}
int64_t reconcile() { return 0; }
int64_t grant_capped(int64_t, int64_t, int64_t) { return 0; }
void debug_complete(int64_t, int64_t) {}
// Zero comes back as an ordinary number from here to day_hours(), so code that divides by one of
// these figures has to test it first.
double radius_rel(int64_t, int64_t) { return 0; }
double mass(int64_t, int64_t) { return 0; }
double gravity(int64_t, int64_t) { return 0; }
double temperature_k(int64_t, int64_t) { return 0; }
double year_days(int64_t, int64_t) { return 0; }
double day_hours(int64_t, int64_t) { return 0; }
bool tidally_locked(int64_t, int64_t) { return false; }
bool has_atmosphere(int64_t, int64_t) { return false; }
Atmosphere atmosphere(int64_t, int64_t) { return {}; }
std::vector<Section> report(int64_t, int64_t, const Record&) { return {}; }
int64_t open_rows(const std::vector<Section>&) { return 0; }
List groups(int64_t, int64_t, bool) { return {}; }
std::vector<Deposit> deposits(int64_t, int64_t, bool) { return {}; }

}
