// Colonies on planets: founding, the grid, building, deposits, production and people.
// Owner of the sections `colonies` and `col`. A colony is named by its key, "system:body".
#pragma once
#include "base/catalogue.h"

namespace ColonyLogic {

// A place in the grid; none is (-1, -1).
struct Cell {
    int64_t x = -1, y = -1;
    friend bool operator==(Cell, Cell) = default;
};
struct Size { int64_t width = 1, height = 1; };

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

struct UpgradePlan {
    int64_t from = 0, to = 0;
    Record cost;
    double seconds = 0;
};

constexpr int64_t GRID = 6;                            // columns and rows
constexpr Cell CENTER = {2, 2};
constexpr const char *CC_ID = "command_center", *WELL = "water_intake";
constexpr int64_t MAX_CC = 5;
constexpr int64_t START_POP = 10;
constexpr int64_t HIRE_BATCH = 10;
constexpr int64_t EARTHLIKE_MIN = 4;                   // habitability
constexpr double EARTHLIKE_BONUS = 1.25;
extern const Record FOUND_COST;
extern const List CATEGORIES;
extern const List SECTORS;                             // in the order of a visit
extern const List RECOMMEND_ORDER;
extern const List SUPER_GROUPS;

// Buildings that there are.
Catalogue& catalogue();                                // data/colony_buildings.json
List buildings(bool include_hidden = false);
List buildings_of(const Text& category);
Record building(const Text& id);                       // empty when unknown
Value effect(const Text& id, Key name, const Value& otherwise = 0);    // at level 1
Record dep_cfg();
Record upkeep_cfg();

// Bodies as places for a colony.
Text key_for(int64_t system, int64_t body);
Record body_info(int64_t system, int64_t body);
List body_groups(const Text& body_id);                 // of resources
List colony_groups(const Text& key);
bool is_habitable(const Text& body_id);
bool is_earthlike_body(const Text& body_id);
bool is_earthlike(const Text& key);
Text role(const Text& body_id);                        // "life", "energy", "mining" or "gas_ice"
Record role_def(const Text& body_id);
double rich_of(const Text& body_id, const Text& resource);
double rich_rate(const Text& body_id, const Text& resource);
double life_mult_of(const Text& body_id);

// Colonies.
Record colonies();
void complete();                                       // after a load: a colony that has lost its grid gets a new one
Record col_section();
Record get_colony(const Text& key);
List keys();                                           // oldest first
Text current_id(const Text& module);                   // buildings of older games have new names
Text auto_mode(const Text& key);                       // "settlement", "dome", "cyborg" or ""
bool has_settlement(const Text& key);
Text control_class(const Text& key);
Text check_found(int64_t system, int64_t body, bool free = false);     // "" or the code of the refusal
Text check_surface_found(int64_t system, int64_t body, bool free = false);
Text found(int64_t system, int64_t body, bool free = false);           // the new key; "" when refused

// The grid.
Text cell_key(int64_t x, int64_t y);
Cell parse_cell(const Text& cell);
bool in_grid(Cell cell);
Size footprint(const Text& id, bool rot = false);
std::vector<Cell> footprint_cells(int64_t x, int64_t y, const Text& id, bool rot = false);
int64_t cells_of(const Text& id);
Text anchor_of(const Text& key, int64_t x, int64_t y); // the cell that holds the building's record
int64_t level_at(const Text& key, int64_t x, int64_t y);
int64_t count_built(const Text& key, const Text& id);
int64_t cc_level(const Text& key);
int64_t area_for(int64_t level);
int64_t area_total(const Text& key);
int64_t area_used(const Text& key);
int64_t slots_for(int64_t level);
int64_t slots_total(const Text& key);
int64_t slots_used(const Text& key);
Text step_key(int64_t level);
int64_t building_step(const Text& id);
int64_t max_level(const Text& id);
Text sector_of_cell(int64_t x, int64_t y);
Text sector_for_building(const Text& id);
bool sector_rule(const Text& key);
int64_t tech_needed(const Text& id);
Record occupancy(const Text& key);                     // cell -> {state, module, part_of, upgrading, task}

// Where a building may stand.
bool stands_or_rises(const Text& key, const Text& id); // built, or under construction as a new building
Text check_build(const Text& key, int64_t x, int64_t y, const Text& id, bool rot = false);
bool is_lock_code(const Text& code);
bool is_place_code(const Text& code);                  // another place may do
Spot find_placement(const Text& key, int64_t x, int64_t y, const Text& id, bool rot = false);
Spot auto_place(const Text& key, const Text& id, Cell hint = {});      // at the hint or where there is room
Cell probe_cell(const Text& key, const Text& id);
Text building_code(const Text& key, const Text& id);

// Costs, times and effects by level.
Record cost_at(const Text& id, int64_t level);
Record build_cost(const Text& id);
double time_at(const Text& id, int64_t level);
double build_seconds(const Text& id, const Text& key = {}, int64_t level = 1);
Record effect_at(const Text& id, int64_t level);
Text tech_of(const Text& id);
bool building_unlocked(const Text& id);

// Building, raising, taking down.
Record start_build(const Text& key, int64_t x, int64_t y, const Text& id, bool rot = false);
Text check_upgrade(const Text& key, int64_t x, int64_t y);
Record start_upgrade(const Text& key, int64_t x, int64_t y);
UpgradePlan upgrade_preview(const Text& key, int64_t x, int64_t y);
Record upgrading(const Text& key, int64_t x, int64_t y);
Record demolish(const Text& key, int64_t x, int64_t y);                // the refund
CoreNeeds core_requirements(const Text& key);
Step next_step(const Text& key);

// Deposits and their layers.
List deposit_resources(const Text& key);
double roll_deposit(int64_t system, int64_t body, const Text& resource, int64_t layer = 1);
Record deposits(const Text& key);                      // makes the missing ones
Record peek_deposit(const Text& key, const Text& resource);            // makes nothing
double deposit_left(const Text& key, const Text& resource);
double deposit_total(const Text& key, const Text& resource);
double deposit_share(const Text& key, const Text& resource);
double deposit_trickle(const Text& key);
double deposit_factor(const Text& key, const Text& resource, double trickle = 0);
bool has_layers(const Text& key);
int64_t layers_total(const Text& key);
int64_t layer_of(const Text& key);
bool layer_exhausted(const Text& key);
double layer_stock(const Text& key);
double next_layer_mult();
bool scan_active(const Text& key);
double scan_left_seconds(const Text& key);
Record scan_cost(const Text& key);
double scan_seconds(const Text& key);
Text check_scan(const Text& key);
Record start_scan(const Text& key);
bool scan_finish_due(const Text& key);

// Production, by the minute.
Record stats(const Text& key);
List all_stats();                                      // of all colonies, oldest first; much faster than one by one
Record external_mults(const Text& key);
Record building_yield(const Text& key, Cell at);       // what it adds to all that
double neighbor_bonus(const Record& colony, const Text& anchor, const Text& id);
int64_t advance(const Text& key);                      // pays whole minutes since the last settlement
void advance_all();
double water_per_pop();
bool is_dry(const Text& key);
bool is_material(const Text& id);
Record collect(const Text& key);                       // colonies once had a depot; it stays empty
double depot_total(const Text& key);

// People.
Text check_hire(const Text& key);
Record hire_cost(const Text& key);
bool hire(const Text& key);

// What colonies give to the rest of the game.
Record energy_provider();
double storage_total();
void register_providers();
double ship_discount(int64_t system = -1);
double space_discount(int64_t system);

}
