// The galaxy list: every star system of every galaxy, made once per game from its seed.
// Owner of `systems` and `shape` in the section `galaxy`. Entry i of the list is the system of index i, for ever.
#pragma once
#include "base/geometry.h"
#include "rules/galaxy/GalaxyShape.h"
#include "rules/galaxy/StarSystem.h"

#include <set>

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

// Catalogues.
List shapes();
List galaxies();
List landmarks();
List shape_ids();
List galaxy_ids();
Record shape_def(const Text& id);
Record galaxy_def(const Text& id);
Record landmark(const Text& id);
bool is_core_landmark(const Text& id);                 // its system always lies in the core zone
bool readable();                                       // all three, and a shape to build with

// The stored list. It is the list of the saved game itself.
SystemEntries ensure();                                // made, migrated and extended as needed
SystemEntries ensure_extras();                         // with the outer galaxies, whatever the navigation level
SystemEntries systems_of(const Text& galaxy);

// One system, or where a galaxy lies in the list.
Text galaxy_of(const Record& system);
Text galaxy_of_index(int64_t index);                   // "" outside every galaxy
Range galaxy_range(const Text& id);
int64_t gate_index(const Text& id);                    // where trips between galaxies begin and end; -1 without one
Vec2 pos_of(const Record& system);
double distance_ly(const Record& a, const Record& b);
Zone zone_of(const SystemEntry& system, const SystemEntry& first);
void assign_zones(const SystemEntries& systems);

// New lists, not stored.
Text shape_for(int64_t seed);
List generate(int64_t seed, int64_t count = COUNT, const Text& shape = {}, const Text& galaxy = HOME_ID);
List generate_galaxy(int64_t world_seed, const Text& id);
List generate_shared(int64_t seed, int64_t players = 500);

GalaxyShape outline_of(const Text& galaxy);            // as its suns were placed; for the light between them

using Names = std::set<Text>;
Text make_name(Random& rng, Names& used);              // and adds it to those in use

}
