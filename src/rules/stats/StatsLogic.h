// How the game goes, in numbers: counters that others add to, metrics of the whole game, and how much three of them
// have grown this week and this season. Owner of the section `stats`.
#pragma once
#include "base/terms.h"

#include <vector>

namespace StatsLogic {

bool active();                                         // there is a game to count in
Record section();

enum class Counter : uint8_t { BattlesWon, BattlesLost, ShipsLost, ShipsBuilt, BuildingsBuilt, ResourcesGained };
void note(Counter counter, int64_t n = 1);
int64_t counter(Counter counter);                      // -1 when never

// Metrics: StatsMetrics.cpp. Each is worked out once in five seconds at most.
List metric_ids();
double metric(const Text& id);
double fresh_metric(const Text& id);                   // worked out now
void invalidate();

// Periods of game time.
void advance();                                        // notes where a new week or season began, and the highest power
void advance_if_needed();                              // the first of these alone
void update_peak();
constexpr int64_t WEEK_DAYS = 7, SEASON_DAYS = 28;
int64_t days_played();                                 // from 1
int64_t week_index();

// What the metrics are made of.
double colony_income();                                // per minute, as is the next one
double vessa_income();
int64_t ships_total();
int64_t pirates(const Text& key);                      // how encounters with them ended

// Numbers as each language writes them: StatsNumbers.cpp.
Text fmt(double v, const Text& locale = {}, bool frac = false);   // "1.2K"; `frac` keeps a decimal of small ones
Text fmt_full(double v);                               // "1 234 567"
Text fmt_fixed(double v, int decimals);                // "1,25"
Text pct(double share);                                // "42%"

// Ready to be shown: StatsSheet.cpp.
struct Figure {
    Text key, value;
    double ratio = -1;                                 // of its bar; below 0 it has none
};
struct FigureGroup {
    Text key, icon;
    std::vector<Figure> rows;
};
struct Tile { Text key, icon, value; };
std::vector<Tile> short_();
std::vector<FigureGroup> detailed();
std::vector<Figure> rings();
Text rank_name_key();
int64_t colony_buildings();

}

template <> inline constexpr std::array WORDS<StatsLogic::Counter>{"battles_won", "battles_lost", "ships_lost", "ships_built",
                                                                   "buildings_built", "resources_gained"};
