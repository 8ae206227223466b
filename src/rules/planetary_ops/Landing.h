// The terms of a landing, and what its rules and pages hand each other: choices, dossier and report.
#pragma once
#include "base/terms.h"
#include "rules/core/places.h"
#include "rules/natives/NativesLogic.h"

#include <optional>
#include <vector>

namespace Landing {

enum class Mission : uint8_t { Relay, Convoy, Hold, Relief, Siege, Accord, Supply };   // by chapter; the last is the duel over supplies
enum class Unit : uint8_t { Harvester, Engineer, Guard, Specialist, Reserve, Rival };  // reserve: of the workshop; rival: his collector
enum class Vehicle : uint8_t { Scout, Standard, Support, Veil, Quorum, Foundry };      // what the workshop makes
enum class Building : uint8_t { None, Turret, Workshop, Relay, Headquarters, Refinery, Station };
enum class Raider : uint8_t { Assault, Supply, Jammer };                               // they come in turn
enum class Drones : uint8_t { Docked, Outbound, Building, Return };
enum class Errand : uint8_t { None, Approach, Return };                                // of the specialist
enum class Service : uint8_t { None, Route, Supply, Repair };                          // of a people, for an expedition
enum class Kit : uint8_t { Standard, Survey, Cargo, Armour };
enum class Branch : uint8_t { Logistics, Recon, Engineering, Command };                // of the expedition's research
enum class Outcome : uint8_t { Victory, Evacuated, Defeat };
enum class SupplyPath : uint8_t { None, Signal, Blockade };                            // how the duel over supplies was won
enum class Aftermath : uint8_t { Stable, Stocked, Damaged };                           // what the next landing finds

inline const std::vector<Vehicle> OLD_ARMY = {Vehicle::Standard, Vehicle::Scout, Vehicle::Support};    // before there was research for it
constexpr std::array BRANCHES = {Branch::Logistics, Branch::Recon, Branch::Engineering, Branch::Command};

struct Choices {
    Text partner;                                      // one of the world's peoples, or none
    Text beneficiary = "council";                      // or "vessa"
    Text charter = "joint";                            // "quorum" and "rotation" too
    Kit loadout = Kit::Survey;
    bool supply_focus = false;                         // the duel over supplies instead of the chapter's mission
};

// How a landing ended: what the field counted, and what the campaign made of it.
struct Report {
    Outcome outcome = Outcome::Evacuated;
    int elapsed = 0, delivered = 0, structures = 0, interceptions = 0, supply_losses = 0, relay_disruptions = 0, reserved_d2 = 0;
    SupplyPath supply_path = SupplyPath::None;
    int rival_trips = 0, rival_delivered = 0, rival_spent = 0;
    float rival_release = -1;
    Text partner, beneficiary, charter = "joint";      // as chosen; the charter then is the campaign's

    bool settled = false;                              // what follows is known
    bool first_win = false, new_trophy = false, campaign_completed = false, saved = true;
    Text body_name, body_id, controller, trophy, blueprint, blueprint_source;   // source: "archive" or "salvage"
    Record rewards;                                    // resource -> amount
    List supply_paths;                                 // all that were won on this world
    Aftermath aftermath = Aftermath::Stable;
    int intel_gained = 0, chapter = 0;
    double vessa_d2 = 0, pending_d2 = 0;               // sent to the Vessa; waiting for room

    bool won() const { return outcome == Outcome::Victory; }
};

// What is known of a world where a landing is worth while.
struct Dossier {
    Place at;                                          // empty where nobody can land
    Text name, body_id;
    int biome = 0;                                     // its place in WorldKinds

    List population_ids;
    NativesLogic::Life natives = {};
    Text native_name_key, council, controller, opponent;           // opponent: while the world is contested
    bool own_colony = false, contested = false, won = false, supply_available = false;
    List supply_paths;
    Aftermath aftermath = Aftermath::Stable;
    std::optional<Report> last_report;

    int intel = 0, chapter = 0;                        // of the campaign
    std::array<int, BRANCHES.size()> ranks{};          // 0 to 3
    bool trophy_held = false, campaign_completed = false;                       // the trophy of this kind of world
    Text charter;

    Record preview_rewards;                            // what a first victory pays
    int preview_intel = 0;
    Text preview_trophy, preview_blueprint;

    bool empty() const { return at.empty(); }
};

}

template <> inline constexpr std::array WORDS<Landing::Mission>{"relay", "convoy", "hold", "relief", "siege", "accord", "supply"};
template <> inline constexpr std::array WORDS<Landing::Unit>{"harvester", "engineer", "guard", "specialist", "reserve", "rival"};
template <> inline constexpr std::array WORDS<Landing::Vehicle>{"scout", "standard", "support", "veil", "quorum", "foundry"};
template <> inline constexpr std::array WORDS<Landing::Building>{"", "turret", "workshop", "relay", "hq", "refinery", "station"};
template <> inline constexpr std::array WORDS<Landing::Raider>{"assault", "supply", "jammer"};
template <> inline constexpr std::array WORDS<Landing::Drones>{"docked", "outbound", "building", "return"};
template <> inline constexpr std::array WORDS<Landing::Errand>{"", "approach", "return"};
template <> inline constexpr std::array WORDS<Landing::Service>{"", "route", "supply", "repair"};
template <> inline constexpr std::array WORDS<Landing::Kit>{"standard", "survey", "cargo", "armour"};
template <> inline constexpr std::array WORDS<Landing::Branch>{"logistics", "recon", "engineering", "command"};
template <> inline constexpr std::array WORDS<Landing::Outcome>{"victory", "evacuated", "defeat"};
template <> inline constexpr std::array WORDS<Landing::SupplyPath>{"", "signal", "blockade"};
template <> inline constexpr std::array WORDS<Landing::Aftermath>{"stable", "stocked", "damaged"};
