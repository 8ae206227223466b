// Moons: survey, terminal and buildings, and what they yield to the wallet and to the colony below.
// Owner of the section `moons`.
#pragma once
#include "rules/core/places.h"

namespace MoonLogic {

inline constexpr const char* SURVEY_KIND = "moon_survey";
inline constexpr const char* TERMINAL_KIND = "moon_terminal";   // only in tasks of older saves
inline constexpr const char* BUILD_KIND = "moon_build";
inline constexpr const char* TERMINAL = "moon_terminal";        // the terminal among the buildings

Record section();
Record body_of(const Text& key);
Record get_entry(const Text& key);                     // healed; never makes one
bool is_target(const Record& b);                       // moons and small bodies

int64_t richness(Place at);
double richness_mult(Place at);
Text richness_text(Place at);
Text richness_short(Place at);

bool is_surveyed(const Text& key);
int64_t terminal_level(const Text& key);
bool in_use(const Text& key);
Record active_task(const Text& kind, const Text& key);
Record start_survey(Place at);
Record composition(Place at);                          // whole percents that sum to 100

List buildings();
Record building(const Text& id);
List building_ids();
int64_t max_level(const Text& id, Place at = {});
Text size_class(Place at);                             // small, medium or large
int64_t slots_total(Place at);
int64_t slots_used(const Text& key);
int64_t b_level(const Text& key, const Text& id);
int64_t b_target(const Text& key, const Text& id);     // the level under construction
int64_t parent_of(Place at);
Text parent_colony(Place at);
int64_t spaceport_level(Place planet);
Record building_cost(const Text& id, int64_t level);
double build_seconds(const Text& id, int64_t level, Place at);

Text check_building(Place at, const Text& id);
Record start_building(Place at, const Text& id);
bool demolish(Place at, const Text& id);
Text check_terminal(Place at);
Record place_terminal(Place at);

double eff(int64_t level);
Record yield_per_min(const Text& key, int64_t level = 0);   // of a terminal of this level; 0: the one that stands
Record income_per_min();                               // of all moons, into the common stores
double total_per_min(const Text& key, int64_t level = 0);
double energy_use(const Text& key);
Record energy_provider();
double storage_total();
int64_t cyborgs(Place planet);                         // workers lent to the colony on the parent planet
Record parent_bonus(Place planet);                     // {all, t1}: shares of its base yields

int64_t advance(const Text& key);                      // settled minutes
void advance_all();

}
