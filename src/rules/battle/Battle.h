// One battle in plain numbers. BattleLogic makes armies out of records, and records out of what happened to them.
#pragma once
#include "rules/battle/BattleTerms.h"
#include "rules/fleet/FleetLogic.h"

#include <array>
#include <vector>

namespace Battle {

struct Goods {
    Text id;
    double amount;
};

using Load = std::vector<Goods>;

// All ships of one entry of a side. Strengths and goods are those of one ship.
struct Stack {
    Text key;
    int64_t n = 0;
    double atk = 0, siege = 0, def = 0, hull = 10, shield = 0;
    Line line = LIGHT;
    bool in_catalogue = false;
    bool fights = false;                               // when knocked out, it may be towed to the dock
    bool always_towed = false;
    bool spots = false;
    std::optional<FleetLogic::Ranks> ranks;
    Load loot, wreck, wreck_materials;
};

using Army = std::vector<Stack>;                       // in the order of the keys
using Armies = std::array<Army, 2>;

Army muster(const Record& side, const Terms& terms = {});          // as the player's, with what the terms add to them
Armies muster_both(const Record& attacker, const Record& defender, const Terms& terms);
double counter(Kind kind, Side shooter, Line line, Line against);
double toughness(const Stack& stack, Kind kind, Side side);   // of one ship, without shields
double fire(const Stack& stack, Kind kind, Side side);
double power(const Army& army, Kind kind, Side side, bool with_shields = true);

struct Exchange {                                      // what one side did and kept in a round
    double dealt = 0, absorbed = 0, hull = 0, shield = 0;
};

struct Fate {                                          // of one stack
    int64_t left = 0, knocked_out = 0, towed = 0, destroyed = 0;
    FleetLogic::Ranks ranks_towed = {}, ranks_destroyed = {}, promoted = {};   // `promoted` counts by the old rank
};

struct Outcome {
    std::vector<std::array<Exchange, 2>> rounds;
    Side winner = NOBODY, retreat = NOBODY;
    std::array<double, 2> share_left = {}, shield_max = {}, shield_left = {}, shield_absorbed = {};
    std::array<bool, 2> spotters = {};
    std::array<std::vector<Fate>, 2> fates;            // in the order of the armies
};

Outcome fight(const Armies& armies, const Terms& terms, int64_t seed);
Load loot_of(const Army& army, const std::vector<Fate>& fates);   // of its destroyed ships, in whole units
Load sum_of(const Armies& armies, const Outcome& outcome, Load Stack::*goods);

}
