// The terms of a battle, and what players may expect of one as far as they know the enemy.
#pragma once
#include "base/terms.h"

namespace Battle {

enum Side : uint8_t { ATTACKER, DEFENDER, NOBODY };
enum Line : uint8_t { HEAVY, AGILE, LANCE, LIGHT, OTHER };
enum class Kind : uint8_t { Space, Siege };            // in a siege the defender holds a position

inline constexpr std::array LINES = {HEAVY, AGILE, LANCE, LIGHT};
using Mix = std::array<double, 5>;                     // how much of a side each line is

inline Side foe_of(Side side) { return side == ATTACKER ? DEFENDER : ATTACKER; }

struct Terms {
    Kind kind = Kind::Space;
    Side player = NOBODY, first_strike = NOBODY;
    double retreat = 0;                                // share of the hull at which the player's side withdraws
    double atk = 0, hull = 0, shield = 0;              // what is added to the player's ships, as shares
    Record ranks;                                      // id -> how many of them are green, and of ranks 1, 2 and 3

    Text signature() const;
};

enum class Guess : uint8_t { None, Weaker, Even, Stronger };                   // of an enemy whom nobody had a close look at
enum class Verdict : uint8_t { NoFleet, Hopeless, Risky, Even, Favored, Crushing };

struct Forecast {
    double win = -1, draw = 0, lose = 0;               // chances; `win` is below 0 where nobody can tell
    double win_low = 0, win_high = 0;                  // what an inexact report leaves open
    double power_me = 0, power_foe = 0;
    Guess guess = Guess::None;
    bool no_fleet = false, escort = false;             // escort: so strong that pirates stay away
    bool counts_power = false;                         // and no ships

    bool scouted = false, stale = false;
    double accuracy = 0, left = 0;                     // of the report; `left` in seconds

    Mix foes = {};
    Line foe_main = OTHER, advice = OTHER;             // their main line, and what would do best against them
    double rounds = 0, hull_left = 0, promoted = 0;    // on average, as all that follows
    Record lost, worst_lost, risk_cost, loot, seen_loot;   // worst: at most; seen: by scouts

    bool empty() const { return win < 0 && guess == Guess::None; }
    Verdict verdict() const;
};

}

template <> inline constexpr std::array WORDS<Battle::Side>{"attacker", "defender", ""};
template <> inline constexpr std::array WORDS<Battle::Line>{"heavy", "agile", "lance", "light", "other"};
template <> inline constexpr std::array WORDS<Battle::Kind>{"space", "siege"};
template <> inline constexpr std::array WORDS<Battle::Guess>{"", "weaker", "even", "stronger"};
template <> inline constexpr std::array WORDS<Battle::Verdict>{"no_fleet", "hopeless", "risky", "even", "favored", "crushing"};
