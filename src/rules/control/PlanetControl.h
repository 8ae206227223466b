// What kind of place a body is for a colony, the miners who were there before, and the storms of gas planets.
#pragma once
#include "base/terms.h"
#include "rules/core/places.h"

enum class WorldClass : uint8_t { None, Moon, Ore, Gas, Life, Super };                 // none: nobody can settle there
template <> inline constexpr std::array WORDS<WorldClass>{"", "moon", "ore", "gas", "life", "super"};

namespace PlanetControl {

constexpr double STORM_CHANCE = 0.2;
constexpr double MINER_FACTOR = 0.7;
extern const Record EVICT_COST;

Record ensure();                                       // the section `control`
WorldClass control_class(Place at);
bool is_super(Place at);

// What became of those who dug there first.
enum class Miners : uint8_t { None, Present, Contract, Evicted };
bool has_miner(Place at);
Miners miner_state(Place at);
double miner_factor(Place at);
Text check_miner(Place at, Miners outcome);            // one of the last two
Record miner_price(Miners outcome);
bool contract(Place at);
bool evict(Place at);

// Storms last whole minutes, numbered since the game began.
double storm_chance(Place at);
bool storms_now(Place at);
bool is_storm(Place at, int64_t period, double chance);

}

template <> inline constexpr std::array WORDS<PlanetControl::Miners>{"none", "present", "contract", "evicted"};
