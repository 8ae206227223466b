// The player's fleet: the ship catalogue, how many ships there are in which state, building, repairs, and what they
// cost and bring every minute. Ships are counts by id, not objects. Owner of the section `fleet` of the saved game.
#pragma once
#include "base/catalogue.h"
#include "base/colour.h"
#include "rules/battle/BattleTerms.h"
#include "rules/core/Clock.h"
#include "rules/economy/EnergyLogic.h"

#include <optional>
#include <vector>

struct Body;

namespace FleetLogic {

constexpr int64_t VERSION = 4;
inline constexpr std::array<double, 4> RANK_BONUS = {0, 0.08, 0.16, 0.25};
constexpr double DEBRIS_RES_SHARE = 0.3, DEBRIS_MAT_SHARE = 0.15;
inline constexpr std::array DEBRIS_RES_KEYS = {"metal", "he3", "plasma", "exotic"};

using Ranks = std::array<int64_t, 4>;                  // how many ships are green, and how many of ranks 1, 2 and 3
enum State : uint8_t { OWNED, DAMAGED, AWAY, DISABLED };               // the last are switched off for lack of energy

// --- the ship catalogue: FleetCatalogue.cpp

enum class Role : uint8_t { Scout, Recon, Collector, Miner, Harvester, Transport, Heavy, Agile, Lance, Vessa, Devourer, None };

struct Ship {
    Text id;
    Role role = Role::None;
    Battle::Line line = Battle::LIGHT;
    int64_t tier = 0, cp = 0;
    double upkeep = 0, build_seconds = 0;
    bool buildable = true;
    Record cost, materials, need_tech;                 // need_tech: direction of research -> level
    List need_also;                                    // what has to be known besides need_node
    int64_t need_ship = 0;                             // without a need_node: the level of that direction
    Text need_node, legacy_vessa;                      // legacy: a ship of older saves that now is a sister of the Vessa

    double power = 0, atk = 0, siege = 0, def = 0, hull = 10, speed = 1;
    double scan = 0, recon = 0, survey = 0, remote_survey = 0, capacity = 0, population = 0, devour = 0;
    double repair = 0, build = 0, capture = 0, hold_mega = 0, harvest_speed = 0, harvest_loot = 0;
    Record gather, mine;                               // every minute

    bool empty() const { return id.empty(); }          // nobody knows it
    bool fights() const { return role >= Role::Heavy && role != Role::None; }
    bool is_warship() const { return role >= Role::Heavy && role <= Role::Lance; }
};

Catalogue& catalogue();                                // tests replace it
const std::vector<Ship>& ships();
const std::vector<Ship>& ships_of(Role role);          // the smallest first
const Ship& ship(const Text& id);
Text canonical(const Text& id);                        // ids of older saves stand for a current ship
Record aliases();
bool is_combat(const Text& id);
double upkeep_of(const Text& id);
std::vector<Ship> ships_of_tab(const Text& tab);
std::vector<Ship> shipyard_ships(const Text& tab);
Text tab_of(const Text& tab_or_id);
Colour tier_color(int64_t tier);

Record section();                                      // made, healed and migrated on access

// --- the roster: FleetRoster.cpp

int64_t count(const Text& id);                         // in every state
int64_t damaged(const Text& id);
int64_t away(const Text& id);
int64_t disabled(const Text& id);
int64_t active(const Text& id);
Record counts(State state = OWNED);                    // how many by id
int64_t total_of(State state);
Record pending();                                      // task -> the ship that is being built
int64_t pending_count(const Text& id);
Record player_fleet();                                 // active ships by id
Record strike_group(double share = 1);                 // the active warships, or a share of each kind
Record still_active(const Record& group);              // those of a group that came home ready

int64_t cp_used();
int64_t cp_max();
int64_t cp_free();

int64_t veterans_in(const Ranks& ranks);               // all but the green ones
double avg_rank_bonus(const Ranks& ranks);
Ranks apportion(int64_t total, const Ranks& weights);  // whole shares by largest remainder
std::optional<Ranks> rank4(const Value& list);         // nothing unless it is a list of four
List rank_list(const Ranks& ranks);
Ranks ranks(const Text& id);
Ranks ranks_damaged(const Text& id);
Ranks ranks_active(const Text& id);
void promote(const Record& promotions);
Ranks vet_summary();                                   // of all ships that fight

void add_ships(const Text& id, int64_t n = 1);
void remove_ships(const Record& losses, bool from_away = false, const Record& rank_hits = {});
Record apply_losses_fraction(double f);                // what was lost
void keep_scouts(int64_t most);                        // the others were lost on recon; the simplest leave first
void damage_ships(const Record& hits, bool from_away = false, const Record& rank_hits = {});
bool send_away(const Record& group);                   // all of them or none
void return_away(const Record& group);

// --- the shipyard: FleetShipyard.cpp

int64_t yard_needed(const Text& id);                   // its level in the system
Text check_build(const Text& id);
Clock::Task start_build(const Text& id);
List missing_nodes(const Text& id);                    // research that it still needs
Record materials_of(const Text& id);
inline constexpr double MAX_DISCOUNT = 0.4;            // on ships, of shipyard and landing pad together
double ship_discount(int64_t system, int64_t yard);    // with a shipyard of that level
Record build_cost(const Text& id);
double build_seconds(const Text& id);
double speed_factor(const Text& task_kind);            // the shop's haste, within bounds
Clock::Task build_task(const Text& id);                // the one that ends first
Record take_legacy_vessas();                           // ships that have become sister motherships
EnergyLogic::Figures energy_provider();

// --- repairs: FleetRepairs.cpp

Record repair_cost(const Text& id);
int64_t repair_slots();
double repair_seconds(const Text& id);
Record repairs();
int64_t repairing();
int64_t repairing_of(const Text& id);
Text check_repair(const Text& id);
Clock::Task start_repair(const Text& id);
List auto_repair_order();
int64_t auto_repair(double at = -1);
Text auto_repair_status(const Text& id);
Record repair_missing(const Text& id);
Clock::Task repair_task(const Text& id);

// --- effects, upkeep and mining: FleetUpkeep.cpp

double power();
double attack_space();
double attack_siege();
double defense();
double transport_capacity();
inline constexpr double MAX_SCAN = 0.75;               // the share of its time that scouts can save a scan
double scan_bonus();
double survey_factor();
bool can_remote_survey();
int64_t recon_level();
double capture_mult();
bool has_forge();
bool can_hold_mega();

double upkeep_per_min();
bool has_known_belt(int64_t system);                   // collectors bring nothing elsewhere
Record rate_of(const Ship& ship, Record Ship::*work);   // what one gathers or mines, every minute
Record gather_rate(int64_t system);                    // every minute, as all that follows
Record income_per_min();                               // of collectors and miners, where the fleet is
int64_t miners_at();
void assign_miners(int64_t system = -1);
bool has_role(Role role);
void advance();                                        // settles whole minutes

bool node_done(const Text& id);                        // of research

Record devour_pending();                               // orders from before there was a line of devourers
bool is_devoured(const Body& body);
std::vector<int64_t> live_body_indices(int64_t system);
bool is_star_body(const Body& body);
double body_mass(const Body& body);

}

template <> inline constexpr std::array WORDS<FleetLogic::State>{"ships", "damaged", "away", "disabled"};
template <> inline constexpr std::array WORDS<FleetLogic::Role>{"scout", "recon", "collector", "miner", "harvester", "transport",
                                                                "heavy", "agile", "lance",     "vessa", "devourer",  ""};
