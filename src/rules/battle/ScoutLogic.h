// The scout drones: flights to the bodies of the current system and back. Recon missions draw on the same pool.
// Owner of the section `scouts`.
#pragma once
#include "rules/core/Clock.h"
#include "rules/core/places.h"

#include <vector>

namespace ScoutLogic {

constexpr const char* KIND = "scout_flight";
constexpr int64_t START_SCOUTS = 3, MAX_REPORT = 2;
constexpr double BASE_SECONDS = 60, PER_ORBIT = 30;

struct Flight {
    Place to;
    int64_t task = 0;
    bool homeward = false;
    double started_at = 0, ends_at = 0;                // of this leg

    bool empty() const { return task == 0; }
};

Record state();
int64_t total();
std::vector<Flight> flights();
int64_t busy_count();
int64_t free_count();
void add(int64_t n);
void lose(int64_t n);

Flight flight_to(Place at);
double leg_progress(const Flight& flight);
double leg_remaining(const Flight& flight);            // in seconds
double flight_seconds(Place at);                       // one way
int64_t report_cap();
Text check_send(Place at);
Clock::Task send(Place at);

void reconcile();

}
