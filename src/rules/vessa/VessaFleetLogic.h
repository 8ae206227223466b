// The Vessa and her sister motherships: their types, levels and stations, and the bonuses of the systems they hold.
// Owner of the entry `fleet` of the section `vessa`.
#pragma once
#include "base/catalogue.h"
#include "base/terms.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

#include <map>
#include <vector>

namespace VessaFleetLogic {

constexpr const char* MAIN_ID = "k1";
constexpr double MIN_SPEED = 0.7;
constexpr double TRANSIT_SAME = 120, TRANSIT_FAR = 600;

enum class State : uint8_t { Hangar, Building, Moving, Orbit };

// A mothership as she stands.
struct Vessa {
    Text id, type;
    State state = State::Hangar;
    bool main = false;
    int64_t level = 1;                                 // to 5
    Place post, target;                                // of sisters alone: where they are in orbit, and where they fly
    int64_t task = 0, level_task = 0;                  // that builds or moves her; that raises her
    int64_t deploys = 0;

    bool empty() const { return id.empty(); }
    int64_t home() const;                              // the system that she holds, -1 for none
    double level_mult() const;
    double star_bonus(int64_t system, Key bonus) const;                // what she gives there
};

// What a kind of mothership is. Its bonuses go by the kind of star, or of planet.
struct Type {
    Text id, rank, node;                               // node: the research that opens it
    Record cost, star, planet, passive;
    double seconds = 0;
    int64_t max = 0;                                   // 0: as many as one likes

    bool empty() const { return id.empty(); }
};

// What a kind of planet gives, whoever holds it.
struct PlanetKind {
    Record passive;
    double pop_growth = 0;
};

// --- the catalogue of types

Catalogue& catalogue();                                // tests replace it
const std::vector<Type>& types();
const Type& type_def(const Text& id);
double familiar_seconds();
double passive_cap();
std::map<Text, PlanetKind> pl_types();
Text sys_type(int64_t system);

// --- the motherships

Record fleet();                                        // as saved
std::vector<Vessa> vessas();                           // the main one first
Vessa vessa(const Text& id);                           // empty when there is none
Vessa main();
int64_t count();
int64_t count_type(const Text& type);                  // without those under construction
int64_t count_type_all(const Text& type);
Text name_of(const Vessa& vessa);                      // her type, numbered where there are several

// --- who holds which system

Vessa vessa_for_system(int64_t system);
bool system_taken(int64_t system, const Text& except_id = {});
bool main_controls(int64_t system);

// --- bonuses

Record star_bonus(const Text& type, const Text& sys);
Record planet_bonus(const Text& type, const Text& pl);
Record type_passive(const Text& type, const Text& pl);
double global_bonus(const Text& key);

// --- construction and levels

Record build_cost(const Text& type);
double build_seconds(const Text& type);
List needs(const Text& type);                          // research still missing
Text check_construct(const Text& type);
Clock::Task construct(const Text& type);

Record level_cost(const Text& id);
double level_seconds(const Text& id);
struct LevelNeeds {
    Text tech;
    int64_t modules = 0, planets = 0, have = 0;        // the Vessa asks for modules, her sisters for colonies
};
LevelNeeds level_needs(const Text& id);
Text check_level(const Text& id);
Clock::Task start_level(const Text& id);

// --- sending sisters to other systems

inline Text familiar_key(Place world) { return world.key(); }          // as it is saved once a ship has been there
bool is_familiar(const Text& id, Place at);
double deploy_base_seconds(int64_t n);                 // of a ship's deployment of that number
double deploy_seconds(const Text& id, Place at);
Text check_deploy(const Text& id, Place at);
Clock::Task start_deploy(const Text& id, Place at);
bool reaches(int64_t body, Place at);                  // whoever is at a planet is at its moons, too
bool orbiting(Place at);                               // a sister is there

}

template <> inline constexpr std::array WORDS<VessaFleetLogic::State>{"hangar", "building", "moving", "orbit"};
