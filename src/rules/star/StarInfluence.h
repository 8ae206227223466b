// What a system's star does to everything around it: yields, building times, hazards, and star weather.
// Weather follows from the seed and the time and is never stored; the section `star_events` only knows what was logged.
#pragma once
#include "base/catalogue.h"
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

#include <array>

namespace StarInfluence {

Catalogue& catalogue();                                // tests replace it
Record config();                                       // data/star_influence.json
Text star_id(int64_t system);

inline constexpr const char* SWEEP = "vantor_sweep";   // the beam of a star that comes round, and the weather that it is
enum Influence : uint8_t { Energy, Life, Plasma, Science, Build, Defense };                // weather changes the first three

// What a star does: most factors multiply, `flare` is the chance of an event each hour.
struct Factors {
    double energy = 1, life = 1, hazard = 1, flare = 0, science = 1, plasma = 1, travel = 1, build = 1;
    Text special, about;                               // a rule of its own, and how it is described
    List events;                                       // kinds of weather
    double period = 0, sweep = 0;                      // seconds, of a beam that comes round
    double zone_from = 0, zone_to = 0;                 // AU, where the light alone does not tell
    double scorched = 0.8, second_zone = 3;            // shares of the habitable zone
};
const Factors& factors_for(const Text& star_id);
const Factors& factors(int64_t system);

double base_mult(int64_t system, Influence what);
double event_mult(int64_t system, Influence what, Place colony = {});
double colony_mult(int64_t system, Influence what, Place colony = {});
double body_mult(Place at, Influence what, Place colony = {});

double orbit_time_mult(int64_t system);
struct Zone { double inner = 0.9, outer = 1.5; };      // AU
Zone hz(int64_t system);                               // habitable
double insolation(Place at);                           // -1 without an orbit
double scorch_au(int64_t system);
bool is_scorched(Place at);
double life_zone_au(int64_t system, double au);
Text zone_label(Place at);                             // scorched, hot, zone or cold

// Star weather; empty when the star is quiet.
struct Weather {
    Text kind;
    double starts_at = 0, ends_at = 0;
    std::array<double, 3> effects = {1, 1, 1};         // on energy, life and plasma
    bool shields_down = false;

    bool empty() const { return kind.empty(); }
    bool is_sweep() const { return kind == SWEEP; }
};
Weather event_at(int64_t system, double t);
Weather active_event(int64_t system);
double next_event_in(int64_t system);                  // seconds; -1 when none is in sight
bool shielded(Place colony);
double effect_value(double effect, bool protected_);   // shields halve it

Record state();                                        // the section `star_events`
int64_t advance();                                     // logs what began; how many

}
