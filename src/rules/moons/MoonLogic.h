// Moons: survey, terminal and buildings, and what they yield to the wallet and to the colony below.
// Owner of the section `moons`.
#pragma once
#include "base/values.h"

namespace MoonLogic {

inline constexpr const char* SURVEY_KIND = "moon_survey";
inline constexpr const char* TERMINAL_KIND = "moon_terminal";   // only in tasks of older saves
inline constexpr const char* BUILD_KIND = "moon_build";
inline constexpr const char* TERMINAL = "moon_terminal";        // the terminal among the buildings

Record section();
Text key_for(int64_t system, int64_t body);
Record body_of(const Text& key);
Record get_entry(const Text& key);                     // healed; never makes one
bool is_target(const Record& b);                       // moons and small bodies

int64_t richness(int64_t system, int64_t body);
double richness_mult(int64_t system, int64_t body);
Text richness_text(int64_t system, int64_t body);
Text richness_short(int64_t system, int64_t body);

bool is_surveyed(const Text& key);
int64_t terminal_level(const Text& key);
bool in_use(const Text& key);
Record active_task(const Text& kind, const Text& key);
Record start_survey(int64_t system, int64_t body);
Record composition(int64_t system, int64_t body);      // whole percents that sum to 100


List buildings();
Record building(const Text& id);
List building_ids();
int64_t max_level(const Text& id, int64_t system = -1, int64_t body = -1);
Text size_class(int64_t system, int64_t body);         // small, medium or large
int64_t slots_total(int64_t system, int64_t body);
int64_t slots_used(const Text& key);
int64_t b_level(const Text& key, const Text& id);
int64_t b_target(const Text& key, const Text& id);     // the level under construction
int64_t parent_of(int64_t system, int64_t body);
Text parent_colony(int64_t system, int64_t body);
int64_t spaceport_level(int64_t system, int64_t parent);
Record building_cost(const Text& id, int64_t level);
double build_seconds(const Text& id, int64_t level, int64_t system = -1, int64_t body = -1);

Text check_building(int64_t system, int64_t body, const Text& id);
Record start_building(int64_t system, int64_t body, const Text& id);
bool demolish(int64_t system, int64_t body, const Text& id);
Text check_terminal(int64_t system, int64_t body);
Record place_terminal(int64_t system, int64_t body);

double eff(int64_t level);
Record yield_per_min(const Text& key, int64_t level = 0);      // of a terminal of this level; 0: the one that stands
Record income_per_min();                               // of all moons, into the common stores
double total_per_min(const Text& key, int64_t level = 0);
double energy_use(const Text& key);
Record energy_provider();
double storage_total();
int64_t cyborgs(int64_t system, int64_t parent);       // workers lent to the colony on the parent planet
Record parent_bonus(int64_t system, int64_t parent);   // {all, t1}: shares of its base yields

int64_t advance(const Text& key);                      // settled minutes
void advance_all();

}
