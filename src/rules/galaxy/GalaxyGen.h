// The galaxy list: every star system of every galaxy, made once per game from its seed.
// Owner of `systems` and `shape` in the section `galaxy`. Entry i of the list is the system of index i, for ever.
#pragma once
#include "base/geometry.h"
#include "rules/galaxy/GalaxyShape.h"
#include "rules/galaxy/StarSystem.h"

#include <set>
#include <vector>

namespace GalaxyGen {

constexpr double SIZE = 1000;                          // side of the square map of each galaxy
constexpr int64_t COUNT = 110;                         // systems of the home galaxy
constexpr int64_t TOTAL = 260;                         // systems of all galaxies
constexpr double MIN_DIST = 38;                        // between two systems of one galaxy
constexpr double UNITS_PER_LY = 50;
constexpr double HOME_LY = 4;                          // reach of the home zone around a galaxy's first system
constexpr int64_t GALAXY_VERSION = 2;
constexpr const char* HOME_ID = "g_home";
constexpr const char* START_NAME = "Proxima Centauri";
constexpr const char* START_LANDMARK = "proxima_start";
constexpr const char* START_STAR = "star_m";

struct Range { int64_t from = 0, to = 0; };            // half-open

struct Galaxy {
    Text id, name_key, shape;
    Text gate_name, gate_key;                          // of its first system
    Range range;                                       // of its systems in the list
    int64_t nav = 1;                                   // navigation level that leads there
    double hours = 12;                                 // of the flight
    Record cost;
    int64_t more_danger = 0;
    bool capital = false;
    Record star_mult;                                  // how much more often than elsewhere, by star
    double ruins_mult = 1, ancient_mult = 1;
};

// A system made by hand.
struct Landmark {
    Text id, name, name_key, star_id;
    int64_t danger = 0;
    bool start_only = false, extra = false, near_start = false;
    List bodies;
};

// Catalogues.
const std::vector<Galaxy>& galaxies();
const std::vector<Landmark>& landmarks();
List shapes();
List shape_ids();
Record shape_def(const Text& id);
const Galaxy& galaxy_def(const Text& id);              // an empty one when there is none
const Galaxy& galaxy_at(int64_t system);
const Landmark& landmark(const Text& id);
bool is_core_landmark(const Text& id);                 // its system always lies in the core zone
Text name_key(const Text& name);                       // of a landmark or a world there, as players read it now; other names stay
bool readable();                                       // all that a galaxy is made of

// The stored list. It is the list of the saved game itself.
SystemEntries ensure();                                // made, migrated and extended as needed
SystemEntries ensure_extras();                         // with the outer galaxies, whatever the navigation level
SystemEntries systems_of(const Text& galaxy);

// One system, or where a galaxy lies in the list.
Text galaxy_of(const Record& system);
Text galaxy_of_index(int64_t index);                   // "" outside every galaxy
Text galaxy_name(int64_t index);                       // of the one that a system belongs to
Range galaxy_range(const Text& id);
int64_t gate_index(const Text& id);                    // where trips between galaxies begin and end; -1 without one
Vec2 pos_of(const Record& system);
double distance_ly(const Record& a, const Record& b);
void assign_zones(const SystemEntries& systems);

// New lists, not stored.
Text shape_for(int64_t seed);
List generate(int64_t seed, int64_t count = COUNT, const Text& shape = {}, const Text& galaxy = HOME_ID);
List generate_galaxy(int64_t world_seed, const Galaxy& galaxy);

GalaxyShape outline_of(const Text& galaxy);            // as its suns were placed; for the light between them

using Names = std::set<Text>;
Text make_name(Random& rng, Names& used);              // and adds it to those in use

}
