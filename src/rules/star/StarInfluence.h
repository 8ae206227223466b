// What a system's star does to everything around it: yields, building times, hazards, and star weather.
// Weather follows from the seed and the time and is never stored; the section `star_events` only knows what was logged.
#pragma once
#include "base/catalogue.h"
#include "base/geometry.h"

namespace StarInfluence {

Catalogue& catalogue();                                // tests replace it
Record config();                                       // data/star_influence.json
Text star_id(int64_t system);
Record star_dict(int64_t system);                      // temperature, luminosity and so on
List star_ids();

// The factors of a star: energy, life, hazard, flare, science, plasma, travel and build, and what is special about it.
Record factors_for(const Text& star_id);
Record factors(int64_t system);

// `what` is energy, life, science, plasma, build or defense; anything else is 1.
double base_mult(int64_t system, const Text& what);
double colony_mult(int64_t system, const Text& what, const Text& colony_key = {});
double body_mult(int64_t system, int64_t body, const Text& what, const Text& colony_key = {});
double orbit_time_mult(int64_t system);

Vec2 hz(int64_t system);                               // inner and outer edge of the habitable zone, in AU
double insolation(int64_t system, int64_t body);       // -1 without an orbit
double scorch_au(int64_t system);
bool is_scorched(int64_t system, int64_t body);
double life_zone_au(int64_t system, double au);
Text zone_label(int64_t system, int64_t body);         // scorched, hot, zone or cold

// Star weather: {kind, starts_at, ends_at, effects}, empty when the star is quiet.
Record event_at(int64_t system, double t);
Record active_event(int64_t system);
double next_event_in(int64_t system);                  // seconds; -1 when none is in sight
bool shielded(const Text& colony_key);
double effect_value(const Record& effects, const Text& name, bool protected_);
double event_mult(int64_t system, const Text& what, const Text& colony_key = {});
bool comms_blackout(int64_t system, const Text& colony_key = {});

Record state();                                        // the section `star_events`
int64_t advance();                                     // logs what began; how many

}
