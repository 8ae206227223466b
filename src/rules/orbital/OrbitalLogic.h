// Orbital stations draw resources out of planets and moons, hour by hour, until the reserve is empty.
// Owner of the section `orbital`.
#pragma once
#include "base/catalogue.h"
#include "base/typed_record.h"
#include "rules/core/places.h"

#include <vector>

namespace OrbitalLogic {

// The catalogue data/orbital_stations.json.
Catalogue& catalogue();                                // tests replace it
struct Level {
    Record cost;
    double build_seconds = 0;
    double level_mult = 1;                             // of the yields
    int64_t min_vessa = 1;
};
const std::vector<Level>& levels();
int64_t max_level();
const Level& level_def(int64_t level);                 // the nearest there is
Record yields();                                       // of a first level, by the hour, with research
Record refund_of(int64_t level);

// A station as the saved game keeps it.
struct Station : TypedRecord {
    using TypedRecord::TypedRecord;

    int64_t level() const { return whole("level"); }
    Record build() const { return record("build"); }   // {to, start_at, done_at}; empty when nothing is
    Record reserves() const { return record("res"); }  // by resource, where no colony digs
    Record drawn() const { return record("drawn"); }   // from them, by resource
    bool synced() const { return flag("synced"); }     // a colony below knows what was drawn
};

Record section();
Station entry(Place at);
int64_t level(Place at);
bool exists(Place at);
Places keys();                                         // by system, then body
List bodies_in(int64_t system);
int64_t count();
int64_t highest_limit();                               // that anybody can reach
int64_t limit();

bool is_gas(Place at);
List body_groups(Place at);
Record open_resources(Place at);                       // without what research still locks
int64_t locked_level(Place at);

// Reserves. Where a colony stands on the body, both draw from the same deposit.
Record deposit(Place at, const Text& res);
Record peek_deposit(Place at, const Text& res);
double reserve_left(Place at, const Text& res);
Record active_resources(Place at);
bool is_exhausted(Place at);
void renew_deposits(Place at);                         // the body has become another one
bool is_new_build(Place at);
bool is_working(Place at);

Record rate_per_hour(Place at);
Record income_per_hour();
Place source_of(const Text& res);                      // a station that yields it

Text check_build(Place at);
bool start_build(Place at);
Text check_upgrade(Place at);
bool start_upgrade(Place at);
bool demolish(Place at);

// What is being built there.
struct Work {
    int64_t building_to = 0;                           // a level; 0: nothing
    double build_remaining = 0, build_progress = 0;

    bool is_building() const { return building_to > 0; }
};
Work work_at(Place at);

double advance(Place at);                              // what was credited
void advance_all();

// A cargo ship in flight.
struct Carrier {
    int64_t number = 0, harbour = 0;
    float way = 0, side = 1;                           // how much of its way it has flown, and on which side of the straight one
};
std::vector<Carrier> ship_phases(Place at, double t, int64_t harbours);

}
