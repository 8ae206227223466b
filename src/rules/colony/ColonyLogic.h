// Colonies on planets: founding, the grid, building, deposits, production and people.
// Owner of the sections `colonies` and `col`. A colony is named by its key, "system:body".
#pragma once
#include "rules/colony/Colony.h"
#include "rules/control/PlanetControl.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/galaxy/StarSystem.h"

namespace ColonyLogic {

// Where a building may go, and what speaks against it there; "no_cell" without any place.
struct Spot {
    Cell at;
    bool turned = false;
    Text code = "no_cell";
};

// What is to be done next. To build nothing means that nothing that is wanted can be built.
struct Step {
    enum Kind { None, Max, Tech, Core, Upgrade, Build };
    Kind kind = None;
    Text building = {};
    Cell at = {};                                      // of what stands and is to be raised
    int64_t level = 1;
    Text tech = {};

    bool raises() const { return kind == Core || kind == Upgrade; }
    bool builds() const { return kind == Build && !building.empty(); }
};

// What the command centre needs for its next level; at the highest there is none.
struct CoreNeeds {
    int64_t level = 0;
    int64_t count = 0, of_level = 0, have = 0;         // other buildings
    Text tech;
    bool tech_ok = true;

    bool empty() const { return level == 0; }
};

// A colony in numbers. What comes and goes is by the minute.
struct Stats {
    double energy_gen = 0, energy_use = 0, eff = 1;    // eff: how far energy goes round, for everybody
    int64_t pop = 0, pop_cap = 0, life_cap = 0;
    int64_t workers_have = 0, workers_need = 0;
    double work = 1;                                   // the share of posts that is filled
    double storage = 0, defense = 0;
    double miner = 1, extract_mult = 1, science_mult = 1;
    Record yield, mat_yield;                           // resources, materials
    Record yield_base;                                 // of it, what doesn't come out of the ground
    Record extract_raw, deposit_factor;                // what digs would bring, and the share that their seams still give
    Record consumes, fuel;

    friend bool operator==(const Stats&, const Stats&) = default;
};

// What the ground of a colony still holds of a resource.
struct Deposit {
    Text resource;
    double total = 0, left = 0;

    double share() const;                              // that is left
    bool endless() const { return total >= ENDLESS; }
    bool low() const { return !endless() && share() < LOW; }

    static constexpr double ENDLESS = 1e11, LOW = 0.25;
};

struct UpgradePlan {
    int64_t from = 0, to = 0;
    Record cost;
    double seconds = 0;
};

constexpr Cell CENTER = {2, 2};
constexpr const char *CC_ID = "command_center", *WELL = "water_intake";
constexpr int64_t HIRE_BATCH = 10;
constexpr int64_t EARTHLIKE_MIN = 4;                   // habitability
constexpr double EARTHLIKE_BONUS = 1.25;
extern const Record FOUND_COST;
extern const List CATEGORIES;
extern const List SECTORS;                             // in the order of a visit
extern const List RECOMMEND_ORDER;
extern const List SUPER_GROUPS;

Record dep_cfg();
Record upkeep_cfg();

// Bodies as places for a colony.
List body_groups(const Text& body_id);                 // of resources
List colony_groups(Place at);
bool is_habitable(const Text& body_id);
bool is_earthlike_body(const Text& body_id);
bool is_earthlike(Place at);
Text role(const Text& body_id);                        // "life", "energy", "mining" or "gas_ice"
Record role_def(const Text& body_id);
double rich_of(const Text& body_id, const Text& resource);
double rich_rate(const Text& body_id, const Text& resource);
double life_mult_of(const Text& body_id);

// Colonies.
Record colonies();
void complete();                                       // after a load: a colony that has lost its grid gets a new one
Record col_section();
SavedColony get_colony(Place at);
Places keys();                                         // oldest first
Text current_id(const Text& module);                   // buildings of older games have new names
WorldClass control_class(Place at);
Text check_found(Place at, bool free = false);         // "" or the code of the refusal
Text check_surface_found(Place at, bool free = false);
Place found(Place at, bool free = false);              // empty when refused

// For those who know a colony, its body or a cell by their numbers alone.
inline Text key_for(int64_t system, int64_t body) { return Place{system, body}.key(); }
inline Text cell_key(int64_t x, int64_t y) { return Cell{x, y}.key(); }
inline Cell parse_cell(const Text& key) { return Cell::of(key); }
inline Cell anchor_of(Place at, Cell cell) { return building_at(at, cell).at; }
inline int64_t level_at(Place at, Cell cell) { return building_at(at, cell).level; }
inline int64_t building_step(const Text& id) { return building(id).step; }
inline Mode auto_mode(Place at) { return colony(at).mode; }
Body body_info(Place at);

// The grid.
std::vector<Cell> footprint_cells(Cell at, const Text& id, bool turned = false);
int64_t cc_level(Place at);
int64_t area_for(int64_t level);
int64_t area_total(Place at);
int64_t slots_for(int64_t level);
int64_t slots_total(Place at);
Text step_key(int64_t level);
Text sector_of_cell(Cell at);
Text sector_for_building(const Text& id);
bool sector_rule(Place at);
int64_t tech_needed(const Text& id);

// Where a building may stand.
Text check_build(Place world, Cell at, const Text& id, bool turned = false);
List unmet(Place at, const Text& id);                  // codes of all that it misses in its colony, whatever else bars it
Place neighbour_with(Place colony, const Text& id);    // another of its system where such a building stands
bool is_lock_code(const Text& code);
bool is_place_code(const Text& code);                  // another place may do
Spot find_placement(Place world, Cell at, const Text& id, bool turned = false);
Spot auto_place(Place at, const Text& id, Cell hint = {});             // at the hint or where there is room
inline Cell probe_cell(Place at, const Text& id) { return auto_place(at, id).at; }
Text building_code(Place at, const Text& id);

// Costs, times and effects by level.
Record cost_at(const Text& id, int64_t level);
Record build_cost(const Text& id);
Record refund_at(const Text& id, int64_t level);       // for taking it down
double build_seconds(const Text& id, Place at = {}, int64_t level = 1);
bool building_unlocked(const Text& id);

// Building, raising, taking down.
Clock::Task start_build(Place world, Cell at, const Text& id, bool turned = false);
Text check_upgrade(Place world, Cell at);
Clock::Task start_upgrade(Place world, Cell at);
UpgradePlan upgrade_preview(Place world, Cell at);
Record demolish(Place world, Cell at);                 // the refund
CoreNeeds core_requirements(Place at);
Step next_step(Place at);

// Deposits and their layers.
List deposit_resources(Place at);
double roll_deposit(Place at, const Text& resource, int64_t layer = 1);
Record deposits(Place at);                             // as saved; makes the missing ones
std::vector<Deposit> ground(Place at);
Deposit deposit(Place at, const Text& resource);
inline double deposit_total(Place at, const Text& resource) { return deposit(at, resource).total; }
inline double deposit_left(Place at, const Text& resource) { return deposit(at, resource).left; }
inline double deposit_share(Place at, const Text& resource) { return deposit(at, resource).share(); }
Record peek_deposit(Place at, const Text& resource);   // makes nothing
double deposit_factor(Place at, const Text& resource, double trickle = 0);
double deposit_minutes(Place at, const Deposit& deposit, double raw);      // until it is empty; raw: what is dug while it is rich
bool has_layers(Place at);
int64_t layers_total(Place at);
int64_t layer_of(Place at);                            // settles a scan whose time has come
bool layer_exhausted(Place at);
double layer_stock(Place at);
double next_layer_mult();
bool scan_active(Place at);                            // settles it when its time has come
double scan_left_seconds(Place at);
Record scan_cost(Place at);
double scan_seconds(Place at);
Text check_scan(Place at);
Record start_scan(Place at);
bool scan_finish_due(Place at);

// Production, by the minute.
Stats stats(Place at);
std::vector<Stats> all_stats();                        // of all colonies, oldest first; much faster than one by one
Record building_yield(Place world, Cell at);           // what it adds to all that
int64_t advance(Place at);                             // pays whole minutes since the last settlement
void advance_all();
double water_per_pop();
bool is_dry(Place at);
bool is_material(const Text& id);

// Colonies once had a depot of their own; it stays empty.
inline double depot_total(const Text&) { return 0; }

// People.
Text check_hire(Place at);
Record hire_cost(Place at);
bool hire(Place at);

// What colonies give to the rest of the game.
EnergyLogic::Figures energy_provider();
double storage_total();
void register_providers();
double ship_discount(int64_t system = -1);
double space_discount(int64_t system);

}
