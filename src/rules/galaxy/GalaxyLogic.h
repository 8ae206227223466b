// Travel of the mothership between systems: how far it reaches, what a trip costs and lasts, departure and arrival.
// Owner of the travel keys of the section `galaxy`. Each trip is one task of the clock.
#pragma once
#include "rules/core/Clock.h"
#include "rules/galaxy/StarSystem.h"

namespace GalaxyLogic {

constexpr int64_t NAV_MAX = 6, GALAXY_NAV_MIN = 5;       // the least that leads to other galaxies

// How a trip would be paid.
struct Payment {
    Record cost;                                       // what will be taken
    double vantorium = 0;                              // what it would take instead; 0 where there is no choice
    bool in_vantorium = false;
};

// Navigation level, 1 to 6.
extern int64_t debug_nav;                              // developer switch; 0 is off
int64_t nav_level();
int64_t research_nav();

// Where the mothership is.
int64_t current_index();                               // the system; while she travels, the one that she left
Text current_galaxy();
List visited();                                        // systems, in the order of the trips
List known();                                          // has been there, or seen them from afar
bool been_to(int64_t system);
bool knows(int64_t system);
void make_known(int64_t system);
bool is_traveling();

// The trip that is under way.
struct Voyage {
    int64_t from = -1, to = -1;
    bool intergalactic = false;
    Clock::Task task;                                  // empty: there is none
};
Voyage active_travel();

// Reach.
double jump_limit_ly(int64_t level = -1);              // of navigation, today's when below 0; infinite at the top level
bool zone_open(Zone zone, int64_t level = -1);
Text check_route(int64_t to);                          // "", "nav", "galaxy", "jump"
bool is_intergalactic(int64_t to);

struct GalaxyInfo {
    int64_t nav = 1;                                   // navigation level it needs
    bool open = false, current = false;
    double hours = 0;
    Record cost;
};
GalaxyInfo galaxy_info(const Text& galaxy);

// Price.
int64_t plasma_cost(double distance_ly);
double vantorium_cost_to(int64_t to);
Payment payment_to(int64_t to);
Record fuel_to(int64_t to);                            // burnt on the way, on top of the price

// Time.
double travel_duration(double distance_ly);
double duration_to(int64_t to);

// The trip.
Text can_travel(int64_t to);                           // "", "busy", "same", "range", as check_route, "plasma", "cost"
Clock::Task start_travel(int64_t to);                  // the started task; empty when refused
Clock::Task depart(double seconds, const Record& payload, bool intergalactic = false);   // on a trip that is paid for
int64_t finish_travel(const Clock::Task& task);        // where it arrived; -1 when nowhere
void forget_trip(const Clock::Task& task);             // called off, it leaves no trace
void reconcile();

// The warp bubble that the galaxy screen shows, by the share of the trip.
double warp_intensity(double progress);
int64_t warp_speed_c(double progress);

}
