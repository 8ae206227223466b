// Asteroid fields and the harvesters that fly to rocks, debris and comets.
// Owner of the sections `asteroids`, `harvest` and `asteroids_hbuild`. Fields follow from the seed.
#pragma once
#include "base/signal.h"
#include "base/values.h"

#include <vector>

namespace AsteroidLogic {

inline constexpr const char* SCOPE_BUILDING = "kepler_scope";
inline constexpr const char* HARVEST_KIND = "asteroid_harvest";
inline constexpr const char* BUILD_KIND = "harvester_build";
inline constexpr const char* TASK_KIND = "harvest";
inline constexpr int64_t COMET_MIN_TIER = 2;
inline constexpr int64_t MAX_TIER = 4;
inline constexpr double DEBRIS_PER_HOUR = 150;         // that one harvester clears

extern Signal<> harvest_credited;                      // a harvest brought something home

int64_t harvesters_of(int64_t tier);
int64_t harvesters();
double harvester_speed(int64_t tier);
double speed_of(int64_t tier, int64_t system = -1);
double harvester_loot(int64_t tier);
int64_t busy_of(int64_t tier);
int64_t busy_harvesters();
int64_t free_of(int64_t tier);
int64_t free_harvesters();
int64_t best_free_tier();                              // 0 when none is free
Text check_build_harvester(int64_t tier = 1);
Record build_harvester(int64_t tier = 1);
List harvester_build_tasks();

Record section();                                      // system -> {since, found, harvested, pending, loot}
Record field_entry(int64_t system);                    // made and healed
Record seen_field(int64_t system);                     // makes nothing

struct Rock {
    int64_t id = -1, size = 0, richness = 0;           // both 1 to 3
    Text name = {};

    bool empty() const { return id < 0; }
};
std::vector<Rock> field(int64_t system);               // from the seed
Rock asteroid(int64_t system, int64_t id);             // empty when there is none
bool has_scope(int64_t system);
std::vector<Rock> discovered(int64_t system);
int64_t hidden_count(int64_t system);
bool is_found(int64_t system, int64_t id);
bool is_harvested(int64_t system, int64_t id);
double next_discovery_in(int64_t system);              // -1 when nothing is to come
int64_t advance();                                     // new finds

Text check_harvest(int64_t system, int64_t id);
Record active_task(int64_t system, int64_t id);
Record start_harvest(int64_t system, int64_t id, int64_t tier = -1);
Record roll_loot(int64_t system, int64_t id, int64_t tier = 1);
Record last_loot(int64_t system, int64_t id);

// Debris and comets; `target` "asteroid" goes to the functions above.
Record harvest_tasks();
Record running_harvest(const Text& target, int64_t system, int64_t id = 0);    // its task on the clock
double harvest_task_seconds(const Text& target, int64_t system, int64_t id, int64_t tier, int64_t n = 1);
Text check_harvest_task(const Text& target, int64_t system, int64_t id = 0, int64_t tier = -1, int64_t n = 1);
Record start_harvest_task(const Text& target, int64_t system, int64_t id = 0, int64_t tier = -1, int64_t n = 1);
bool intercepted(int64_t system, const Text& task_key);


Text loot_text(const Record& loot);

}
