// Orbital stations draw resources out of planets and moons, hour by hour, until the reserve is empty.
// Owner of the section `orbital`.
#pragma once
#include "base/catalogue.h"
#include "rules/core/places.h"

namespace OrbitalLogic {

// The catalogue data/orbital_stations.json.
Catalogue& catalogue();                                // tests replace it
Record cfg();
int64_t max_level();
Record level_def(int64_t lvl);
Record cost_at(int64_t lvl);
double build_seconds(int64_t lvl);
double level_mult(int64_t lvl);
int64_t min_vessa(int64_t lvl);
Record refund_of(int64_t lvl_built);

Record section();
Record entry(const Text& key);
int64_t level(const Text& key);
bool exists(const Text& key);
List keys();                                           // by system, then body
List bodies_in(int64_t system);
int64_t count();
int64_t limit();

bool is_gas(Place at);
List body_groups(Place at);
Record open_resources(Place at);                       // without what research still locks
int64_t locked_level(Place at);

// Reserves. Where a colony stands on the body, both draw from the same deposit.
Record deposit(const Text& key, const Text& res);
Record peek_deposit(const Text& key, const Text& res);
double reserve_left(const Text& key, const Text& res);
double reserve_total(const Text& key, const Text& res);
Record active_resources(const Text& key);
bool is_exhausted(const Text& key);
void renew_deposits(const Text& key);                  // the body has become another one
bool is_new_build(const Text& key);
bool is_working(const Text& key);

Record rate_per_hour(const Text& key);
Record income_per_hour();
Text source_of(const Text& res);                       // a station that yields it
double hours_left(const Text& key);                    // infinite for endless reserves

Text check_build(Place at);
bool start_build(Place at);
Text check_upgrade(const Text& key);
bool start_upgrade(const Text& key);
bool demolish(const Text& key);
bool is_building(const Text& key);
int64_t building_to(const Text& key);
double build_remaining(const Text& key);
double build_progress(const Text& key);

double advance(const Text& key);                       // what was credited
void advance_all();

List ship_phases(const Text& key, double t, int64_t n_dest = 1);   // cargo ships in flight: {k, u, dest, side}

}
