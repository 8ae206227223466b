// Stations in space: shipyards, harvester docks and guard platforms, each at one body of a system.
// Owner of the section `space`; half rings have a part of it.
#pragma once
#include "base/catalogue.h"
#include "base/typed_record.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

#include <vector>

namespace StationLogic {

inline constexpr const char* KIND = "space_build";     // tasks of stations and of half-ring segments
inline constexpr const char* SPEED_KIND = "star_arc";  // whose haste also quickens stations, half rings and moons

// A kind of station. What it does is that of its first level, and grows by `eff`.
struct Type {
    Text id, name_key, target;                         // target: where it may stand
    bool own = true;                                   // others build and run the collectors
    int64_t max_level = 1, most = 0;                   // most: in one system; 0: one at each place
    Record cost, extra;                                // extra: by level
    double seconds = 0;
    double ship_discount = 0, harvest = 0, tritium = 0, xenon = 0;
    int64_t harvesters = 0, giant_level = 1;           // from which level on it draws gases from giants

    bool empty() const { return id.empty(); }
};

// One that stands or is being built, as saved.
struct Station : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }             // of its type
    int64_t body() const { return whole("body", -1); }
    int64_t level() const { return whole("level"); }
    int64_t task() const { return whole("task"); }     // 0: nobody works on it
};

// The catalogue data/space_structures.json.
Catalogue& catalogue();                                // tests replace it
Record config();
double meta(const Text& name, double fallback = 0);
int64_t min_cc();                                      // the command centre that a system needs for its first station
const std::vector<Type>& stations();                   // their kinds, with that of the collectors
List own_ids();                                        // those built and kept here
const Type& def(const Text& id);                       // also of the half ring
double eff(int64_t level);                             // 1, 1.75, 2.5 and so on

Record section();
Record entries(int64_t system);
Text uid(const Text& id, int64_t body);
Station entry(Place at, const Text& id);               // empty when there is none
int64_t level(Place at, const Text& id);               // without a body the best of the system
std::vector<Station> built(int64_t system, const Text& id);
int64_t count(int64_t system);                         // of all that are built there
void complete_level(Record built);                     // a station or a ring whose task has ended

// Places.
bool vessa_here(int64_t system);
Places colonies_in(int64_t system);
int64_t best_cc(int64_t system);
bool is_giant(Place at);
std::vector<Place> targets(int64_t system, const Text& id);

// Costs and times. Moons scale theirs by the same rules.
Record scaled_cost(const Record& base, int64_t lvl);
double scaled_time(double t1, int64_t lvl);
double round5(double amount);                          // whole below 25, steps of 5 from there
Record discounted(const Record& cost, double discount);
Record cost_at(const Text& id, int64_t lvl, int64_t system = -1);         // without a system nothing makes it cheaper
double time_mult(int64_t system);
double time_at(const Text& id, int64_t lvl, Place at = {});

// Collectors and half rings, too, which their own rules build.
Text check_build(Place at, const Text& id);            // "" or the code of the refusal
Clock::Task start_build(Place at, const Text& id);     // the task; empty when refused
Clock::Task active_task(Place at, const Text& id);

// What built stations do for others.
int64_t yard_built(int64_t system);                    // its level; 0 without one
int64_t shipyard_level(int64_t system);                // 5 where a yard cannot be built yet: it gates nothing
double discount_at(int64_t yard);                      // on ships, by the level of the yard
double defense_at(int64_t level);                      // of one platform, for every colony of its system
double defense(int64_t system);
double harvest_mult(int64_t system);
int64_t extra_harvesters(int64_t system);
Record dock_yield(int64_t system);                     // per minute
Record income_per_min();                               // of all docks
void advance_all();                                    // pays whole minutes, then the half rings
void register_providers();

}
