// Moons: survey, terminal and buildings, and what they yield to the wallet and to the colony below.
// Owner of the section `moons`.
#pragma once
#include "rules/core/Clock.h"
#include "rules/core/places.h"
#include "rules/economy/EnergyLogic.h"
#include "rules/galaxy/SystemGen.h"

namespace MoonLogic {

inline constexpr const char* SURVEY_KIND = "moon_survey";
inline constexpr const char* TERMINAL_KIND = "moon_terminal";   // only in tasks of older saves
inline constexpr const char* BUILD_KIND = "moon_build";
inline constexpr const char* TERMINAL = "moon_terminal";        // the terminal among the buildings

// A moon as the saved game keeps it.
struct Moon : TypedRecord {
    using TypedRecord::TypedRecord;

    bool surveyed() const { return flag("surveyed"); }
    bool in_survey() const { return whole("survey_task") > 0; }
    Record terminal() const { return record("terminal"); }
    Record buildings() const { return record("b"); }            // all but the terminal
    Record orders() const { return record("bt"); }              // by building
    int64_t b_level(const Text& building) const {
        return (building == TERMINAL ? terminal() : buildings().record(building)).whole("level");
    }
    int64_t b_target(const Text& building) const { return orders().record(building).whole("target"); }   // under construction
    double energy_use() const;
};

struct Building : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text name_key() const { return text("name_key"); }
    int64_t core_needed() const { return whole("min_parent_cc"); }      // level of the command centre below
};

// What a building gives and takes at some level.
struct Effect {
    double storage = 0;
    double cyborgs = 0;                                // workers lent to the colony on the parent planet
    double all = 0, first = 0;                         // shares of its base yields; first: more of the simplest resources
    double terminal = 1;                               // times the yield of the terminal
    double energy_use = 0;
};

Record section();
Moon get_entry(Place at);                            // healed; never makes one
bool is_target(const Body& body);                      // moons and small bodies

Richness richness(Place at);
double richness_mult(Place at);
Text richness_text(Place at);
Text richness_short(Place at);

bool is_surveyed(Place at);
int64_t terminal_level(Place at);
bool in_use(Place at);
Clock::Task active_task(const Text& kind, Place at);
Clock::Task building_task(Place at, const Text& id);
Clock::Task start_survey(Place at);
Record composition(Place at);                          // whole percents that sum to 100

List buildings();
List building_ids();
Building building(const Text& id);
Effect effect(const Text& id, int64_t level);
int64_t max_level(const Text& id, Place at = {});
Text size_class(Place at);                             // small, medium or large
int64_t slots_total(Place at);
int64_t slots_used(Place at);
Place parent_of(Place at);                             // body -1: none
Place parent_colony(Place at);
int64_t spaceport_level(Place planet);                 // without a planet the best of the system
Record building_cost(const Text& id, int64_t level);
double build_seconds(const Text& id, int64_t level, Place at);

bool is_out_of_reach(Place at);                        // nothing can ever be built there
Text check_building(Place at, const Text& id);
Clock::Task start_building(Place at, const Text& id);

Record yield_per_min(Place at, int64_t level = 0);     // of a terminal of this level; 0: the one that stands
Record income_per_min();                               // of all moons, into the common stores
double total_per_min(Place at, int64_t level = 0);
EnergyLogic::Figures energy_provider();
double storage_total();
int64_t cyborgs(Place planet);                         // workers lent to the colony there
struct Help { double all = 0, first = 0; };            // shares of base yields; first: more of the simplest resources

int64_t advance(Place at);                             // settled minutes
void advance_all();

}
