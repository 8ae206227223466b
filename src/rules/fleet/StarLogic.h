// Arcs of collectors around the stars: three levels a system, paid out as energy every minute. The economy timer
// reaches moons and stations through here. Owner of the section `arcs`.
#pragma once
#include "base/values.h"
#include "rules/core/Clock.h"

#include <array>

namespace StarLogic {

constexpr const char* KIND = "star_arc";
constexpr int64_t MAX_LEVEL = 3;
inline constexpr std::array<double, 4> CAPTURE = {0, 0.4, 0.7, 1}, ACTIVITY = {1, 0.8, 0.6, 0.4};

int64_t star_tier(int64_t system);                     // 1..4
Record arcs();
Record arc(int64_t system);
int64_t level(int64_t system);

Record cost(int64_t system);                           // of the next level
Text check_build(int64_t system);
double build_seconds(int64_t system);                  // of the next level
Clock::Task start_build(int64_t system);
Clock::Task active_task(int64_t system);

double capture(int64_t system);
double activity(int64_t system);
double energy_per_min(int64_t system);
double energy_at(int64_t system, int64_t level);
int64_t advance(int64_t system);
void advance_all();

}
