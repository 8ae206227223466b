// Stations in space: shipyards, harvester docks and guard platforms, each at one body of a system.
// Owner of the section `space`, and the door to the half ring and to the solar collectors.
#pragma once
#include "base/catalogue.h"

namespace StationLogic {

inline constexpr const char* KIND = "space_build";     // tasks of stations and of half-ring segments
inline constexpr const char* SPEED_KIND = "star_arc";  // whose haste also quickens stations, half rings and moons

// The catalogue data/space_structures.json.
Catalogue& catalogue();                                // tests replace it
Record config();
double meta(const Text& name, double fallback = 0);
List stations();
Record def(const Text& id);
List own_ids();                                        // those built and kept here
int64_t max_level(const Text& id);
double eff(int64_t level);                             // 1, 1.75, 2.5 and so on

Record section();
Record entries(int64_t system);
Text uid(const Text& id, int64_t body);
Record entry(int64_t system, const Text& id, int64_t body = -1);
int64_t level(int64_t system, const Text& id, int64_t body = -1);   // without a body the best of the system
List built(int64_t system, const Text& id);
List all_of(int64_t system, const Text& id);

// Places.
bool vessa_here(int64_t system);
List colonies_in(int64_t system);
int64_t best_cc(int64_t system);
bool is_giant(int64_t system, int64_t body);
bool is_belt(int64_t system, int64_t body);
List targets(int64_t system, const Text& id);

// Costs and times. Moons scale theirs by the same rules.
Record scaled_cost(const Record& base, int64_t lvl);
double scaled_time(double t1, int64_t lvl);
double round5(double amount);                          // whole below 25, steps of 5 from there
Record discounted(const Record& cost, double discount);
double space_discount(int64_t system);
Record cost_at(const Text& id, int64_t lvl, int64_t system = -1);
double time_mult(int64_t system);
double time_at(const Text& id, int64_t lvl, int64_t system = -1, int64_t body = -1);

Text check_build(int64_t system, const Text& id, int64_t body = -1);      // "" or the code of the refusal
Record start_build(int64_t system, const Text& id, int64_t body = -1);    // the task; empty when refused
Record active_task(int64_t system, const Text& id, int64_t body = -1);

// What built stations do for others.
int64_t yard_built(int64_t system);
int64_t shipyard_level(int64_t system);                // 5 where a yard cannot be built yet: it gates nothing
double ship_discount(int64_t system);
double defense(int64_t system);
double harvest_mult(int64_t system);
int64_t extra_harvesters(int64_t system);
Record dock_yield(int64_t system);                     // per minute
Record income_per_min();                               // of all docks
void advance_all();                                    // pays whole minutes, then the half rings
void register_providers();

}
