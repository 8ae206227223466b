// The deck of the Vessa: its modules and districts, what they yield, and the bonuses that the rest of the game reads.
// Owner of the section `vessa` of the saved game, of whose entry `fleet` VessaFleetLogic takes care.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"

namespace VessaLogic {

constexpr double REFUND = 0.5, MAX_SPEEDUP = 0.5;
constexpr int64_t MAX_DISTRICT = 4;
constexpr int64_t MAX_MODULE_LEVEL = 3;

struct Cell {
    int64_t x = 0, y = 0;

    friend bool operator==(const Cell&, const Cell&) = default;
};

struct Size { int64_t w = 0, h = 0; };

// --- the catalogue of the deck

Catalogue& catalogue();                                // tests replace it
List layout();
Record zones();
List modules();
List levels();
Record renames();
Size grid_size();
Text zone_at(int64_t x, int64_t y);                    // empty for a shaft and outside the grid
Text zone_id(const Text& letter);
Colour zone_color(const Text& letter);
Record module_def(const Text& id);
Size footprint(const Text& id, bool rot = false);
Text cell_key(int64_t x, int64_t y);
Cell parse_key(const Text& key);
Record level_def(int64_t level);
int64_t max_planets();
int64_t level_for_planets(int64_t n);

// --- the deck

Record deck();                                         // the section, made and migrated on access
int64_t vessa_level();                                 // of the main mothership, 1..5
Record occupancy();                                    // cell -> anchor, with what is being built
int64_t mod_level(const Text& anchor);
int64_t module_max_level();
Record module_cost(const Text& id, int64_t level = 1);
Record module_total_cost(const Text& id, int64_t level);
double module_seconds(const Text& id, int64_t level = 1);
double build_mult();
double build_seconds(const Text& id, int64_t level = 1);
double effect_mult(int64_t level);
double use_mult(int64_t level);
int64_t slots();

Text check_place(int64_t x, int64_t y, const Text& id, bool rot = false);
Record start_build(int64_t x, int64_t y, const Text& id, bool rot = false);
Text check_upgrade(const Text& anchor);
Record start_upgrade(const Text& anchor);
bool demolish(const Text& anchor);

// --- districts

int64_t district_level(const Text& id);
int64_t district_max();
double district_effect(const char* district, const char* name, int64_t level);     // a share, or command points
Record district_cost(int64_t target, const Text& id = {});
double district_seconds(int64_t target);
Text check_district(const Text& id);
Record upgrade_district(const Text& id);

// --- what deck and districts yield

Record stats();
Record energy_provider();                              // {output, use, charge}
void register_providers();
int64_t advance();                                     // whole minutes paid since the last settlement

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
double ship_build_mult();

}
