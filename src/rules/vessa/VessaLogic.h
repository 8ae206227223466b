// The deck of the Vessa: its modules and districts, what they yield, and the bonuses that the rest of the game reads.
// Owner of the section `vessa` of the saved game, of whose entry `fleet` VessaFleetLogic takes care.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include "rules/colony/Cells.h"
#include "rules/core/Clock.h"
#include "rules/economy/EnergyLogic.h"

namespace VessaLogic {

constexpr double REFUND = 0.5, MAX_SPEEDUP = 0.5;
constexpr int64_t MAX_DISTRICT = 4;
constexpr int64_t MAX_MODULE_LEVEL = 3;

// What modules bring. Names that end in _cut are shares that something loses.
struct Gains {
    double pop_cap = 0, life_cap = 0, defense = 0, hangar = 0, build_slots = 0, expedition_targets = 0, science = 0;
    double build_speed = 0, colony_build = 0, ship_build = 0, repair_mult = 0, storage_protect = 0;
    double capture_cut = 0, research_cut = 0, travel_plasma_cut = 0;
    Record yield;                                      // a minute

    void add(const Gains& more, double mult);
};

struct Module {
    struct Scoop { Text group, resource; double amount; };             // what the world below must have, and what is taken

    Text id, zone, need_tech;
    CellSize size;
    int64_t need_vessa = 1;                            // the level of the Vessa
    double seconds = 0, energy_use = 0;
    Record cost;
    Gains gains;                                       // at its first level
    std::vector<Scoop> scoops;                         // while she is in orbit
    double storage = 0;                                // at its first level
    List storage_levels;                               // by level, where the catalogue tells each

    bool empty() const { return id.empty(); }
};

// What a level of a mothership brings, and what it asks for.
struct Level {
    int64_t level = 1;
    int64_t planets = 2, slots = 2, module_max = 1, district_max = 1;
    Text tech;
    int64_t modules = 0;                               // on her deck
    Record cost;
    double seconds = 0;
};

// The whole deck, with its districts.
struct Stats : Gains {
    int64_t count = 0;                                 // of modules
    double energy_use = 0, storage = 0;
};

// --- the catalogue of the deck

Catalogue& catalogue();                                // tests replace it
List layout();
Record zones();
const std::vector<Module>& modules();
const std::vector<Level>& levels();
CellSize grid_size();
inline Text cell_key(int64_t x, int64_t y) { return Cell{x, y}.key(); }
inline Cell parse_key(const Text& key) { return Cell::of(key); }
Text zone_at(Cell at);                                 // empty for a shaft and outside the grid
Text zone_id(const Text& letter);
Colour zone_color(const Text& letter);
const Module& module_def(const Text& id);              // empty when unknown
const Level& level_def(int64_t level);
int64_t max_planets();
int64_t level_for_planets(int64_t n);

// --- who is aboard, and how fast she flies

struct Flagship {
    Text name;
    int64_t population = 0;
    double velocity = 0;                               // a share of that of light
};
Flagship flagship();

// --- the deck

Record deck();                                         // the section, made and migrated on access
int64_t vessa_level();                                 // of the main mothership, 1..5
std::vector<Built> modules_on_deck();
std::vector<BuildWork> orders();
Built module_at(Cell cell);                            // that stands there; empty for none
BuildWork order_at(Cell cell);                         // that is being built or raised there
int64_t mod_level(Cell cell);                          // 1 also where nothing stands
int64_t module_max_level();
Record module_cost(const Text& id, int64_t level = 1);
Record module_total_cost(const Text& id, int64_t level);
double module_seconds(const Text& id, int64_t level = 1);
double build_mult();
double build_seconds(const Text& id, int64_t level = 1);
double effect_mult(int64_t level);
double use_mult(int64_t level);                        // of energy
int64_t slots();

Text check_place(Cell at, const Text& id, bool turned = false);
Clock::Task start_build(Cell at, const Text& id, bool turned = false);
Text check_upgrade(Cell at);
Clock::Task start_upgrade(Cell at);
bool demolish(Cell at);

// --- districts

int64_t district_level(const Text& id);
double district_effect(const char* district, const char* name, int64_t level);         // a share, command points or colonists
Record district_cost(int64_t target, const Text& id = {});
double district_seconds(int64_t target);
Text check_district(const Text& id);
Clock::Task upgrade_district(const Text& id);

// --- what deck and districts yield

const Stats& total();                                         // before energy is short: how short it is follows from this
Stats stats();                                         // whole people, guns and ships
EnergyLogic::Figures energy_provider();
void register_providers();
int64_t advance();                                     // whole minutes paid since the last settlement
double landing_savings(const Text& resource, double need = 0);         // a minute, for the first colony; 0 if they end below `need`

// --- bonuses for others

double fleet_cp_bonus();
double research_time_mult();
double travel_plasma_mult();
double science_mult();
double capture_time_mult();
double colony_build_mult(int64_t system);
int64_t pop_growth_bonus(int64_t system);
double defense_mult(int64_t system);
double biomodule_mult();
int64_t expedition_targets_bonus();
double repair_mult();
double storage_protect();
double ship_build_mult();

}
