// Asteroid fields and the harvesters that fly to rocks, debris and comets.
// Owner of the sections `asteroids`, `harvest` and `asteroids_hbuild`. Fields follow from the seed.
#pragma once
#include "base/signal.h"
#include "base/terms.h"
#include "rules/core/Clock.h"

#include <vector>

namespace AsteroidLogic {

inline constexpr const char* SCOPE_BUILDING = "kepler_scope";
inline constexpr int64_t MAX_TIER = 4;

extern Signal<> harvest_credited;                      // a harvest brought something home

int64_t harvesters_of(int64_t tier);
int64_t harvesters();
double speed_of(int64_t tier, int64_t system);         // of a harvester, with research and docks
double clearing_rate(int64_t tier, int64_t system);    // units of wreckage an hour
double harvester_loot(int64_t tier);
int64_t busy_of(int64_t tier);
int64_t busy_harvesters();
int64_t free_harvesters();
int64_t best_free_tier();                              // 0 when none is free
Text check_build_harvester(int64_t tier = 1);
Clock::Task build_harvester(int64_t tier = 1);
List harvester_build_tasks();

Record section();                                      // system -> {since, found, harvested, pending, loot}
Record field_entry(int64_t system);                    // made and healed
Record seen_field(int64_t system);                     // makes nothing

struct Rock {
    int64_t id = -1, size = 0, richness = 0;           // both 1 to 3
    Text name = {};
    bool is_found = false, is_harvested = false;

    bool empty() const { return id < 0; }
};
std::vector<Rock> field(int64_t system);
Rock asteroid(int64_t system, int64_t id);             // empty when there is none
bool has_scope(int64_t system);
std::vector<Rock> discovered(int64_t system);
int64_t hidden_count(int64_t system);
double next_discovery_in(int64_t system);              // -1 when nothing is to come
int64_t advance();                                     // new finds

// What a harvester flies to: the best one that is free.
struct Goal {
    enum Kind : uint8_t { Asteroid, Debris, Comet };

    int64_t system = -1, id = 0;                       // id: of the rock, or the number of the comet
    Kind kind = Asteroid;
};
Text check_harvest_task(const Goal& goal);
double harvest_task_seconds(const Goal& goal);
Record debris_worth(int64_t system);                   // what the flight there brings
Clock::Task running_harvest(const Goal& goal);         // its task on the clock
Clock::Task start_harvest_task(const Goal& goal);

// The same for a rock.
Text check_harvest(int64_t system, int64_t id);
Clock::Task active_task(int64_t system, int64_t id);
Clock::Task start_harvest(int64_t system, int64_t id);
Record roll_loot(int64_t system, int64_t id, int64_t tier = 1);
Record last_loot(int64_t system, int64_t id);

Record harvest_tasks();                                // to debris and comets

}

template <> inline constexpr std::array WORDS<AsteroidLogic::Goal::Kind>{"asteroid", "debris", "comet"};
