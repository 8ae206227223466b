// The devourers, super-ships that eat moons, and their growth from tier to tier. Devourers are ordinary ships of the
// fleet; their orders, their evolution and their shared rest are kept in the section `devourer`.
#pragma once
#include "base/colour.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

struct Body;

namespace DevourerLogic {

constexpr const char *KIND = "devour", *EVOLVE_KIND = "devourer_evolve";
constexpr int64_t MAX_TIER = 5;

struct Payout {
    Record gain, left;                                 // what is paid, and what a full stomach leaves
    bool capped = false;
    double cap = 0, share = 1;
    int64_t total = 0;                                 // of everything but rare extras
};

Record state();
Record pending();

// --- the roster

int64_t tier();                                        // the highest owned, 0 without
int64_t count();
int64_t ready_count();
int64_t limit();
Text ship_id(int64_t t);
Colour tier_color(int64_t t);
int64_t tier_of_id(const Text& id);                    // 0 for all but devourers

// --- devouring

Text check_devour(Place at);
Clock::Task devour(Place at);
double devour_seconds(int64_t moon_class, int64_t t = -1);
Record yield_of(const Body& body);
Record yield_for(Place at, int64_t t = -1);
double cap_for(int64_t t);
Payout payout(Place at, int64_t t = -1);
double cooldown_seconds();
double cooldown_remaining();
Clock::Task devour_task(Place at);
struct Meal {
    int64_t body = -1, tier = 1;
    Clock::Task task;
};
Meal active_devour(int64_t system);
Text err_text(const Text& code);
List info_lines(Place at);
Text moon_status(Place at);        // "colony", "terminal", "devour", "class" or empty

// --- evolution

int64_t evolve_from();                                 // the tier that would evolve, 0 for none
Record evolve_cost(int64_t from = -1);
double evolve_seconds(int64_t from = -1);
Text check_evolve();
Clock::Task evolve();
Record evolve_state();

}
