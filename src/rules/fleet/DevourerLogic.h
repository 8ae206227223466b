// The devourers, super-ships that eat moons, and their growth from tier to tier. Devourers are ordinary ships of the
// fleet; their orders, their evolution and their shared rest are kept in the section `devourer`.
#pragma once
#include "base/colour.h"

namespace DevourerLogic {

constexpr const char *KIND = "devour", *EVOLVE_KIND = "devourer_evolve";
constexpr int64_t MAX_TIER = 5;

Record state();
Record pending();
int64_t running_count();

// --- the roster

Record owned();                                        // tier -> ships
int64_t tier();                                        // the highest owned, 0 without
int64_t count();
int64_t ready_count();
int64_t ready_tier();
int64_t limit();
Record tier_def(int64_t t);
Text ship_id(int64_t t);
Colour tier_color(int64_t t);
int64_t tier_of_id(const Text& id);

// --- devouring

bool is_star_body(const Record& body);
bool is_devoured(const Record& body);
Text check_devour(int64_t system, int64_t body);
Record devour(int64_t system, int64_t body);
double devour_seconds(int64_t moon_class, int64_t t = -1);
double speed_factor(const Text& group);
double body_mass(const Record& body);
Record yield_of(const Record& body);
Record yield_for(int64_t system, int64_t body, int64_t t = -1);
double cap_for(int64_t t);
Record payout(int64_t system, int64_t body, int64_t t = -1);   // {gain, left, capped, cap, total, share}
double cooldown_seconds();
double cooldown_remaining();
Record devour_task(int64_t system, int64_t body);
Record active_devour(int64_t system);                  // {task, system, body, tier}
Text err_text(const Text& code);
List info_lines(int64_t system, int64_t body);
Text moon_status(int64_t system, int64_t body);        // "colony", "terminal", "devour", "class" or empty
Record flight_state();

// --- evolution

int64_t evolve_from();                                 // the tier that would evolve, 0 for none
Record evolve_cost(int64_t from = -1);
double evolve_seconds(int64_t from = -1);
Text check_evolve();
Record evolve();
Record evolve_state();
bool is_evolving();

void handle_task_finished(const Record& task);
void reconcile();

}
