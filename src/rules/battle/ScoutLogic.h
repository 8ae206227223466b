// The scout drones: flights to the bodies of the current system and back. Recon missions draw on the same pool.
// Owner of the section `scouts`.
#pragma once
#include "base/values.h"

namespace ScoutLogic {

constexpr const char* KIND = "scout_flight";
constexpr int64_t START_SCOUTS = 3, MAX_REPORT = 2;
constexpr double BASE_SECONDS = 60, PER_ORBIT = 30;

Record state();
int64_t total();
List flights();
int64_t busy_count();
int64_t free_count();
void add(int64_t n);
void lose(int64_t n);

Record flight_to(int64_t system, int64_t index);
double flight_seconds(int64_t system, int64_t index);  // one way
int64_t report_cap();
Text check_send(int64_t system, int64_t index);
Record send(int64_t system, int64_t index);
double leg_progress(const Record& flight);
double leg_remaining(const Record& flight);

int64_t reconcile();

}
