// Raids on the player's colonies: when they come, how strong they are and how they end. And strikes on the raiders.
// Its bookkeeping is the record `threat` of the section `factions`.
#pragma once
#include "rules/battle/BattleTerms.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

#include <cmath>
#include <vector>

namespace FleetLogic { struct Ship; }

namespace ThreatLogic {

inline constexpr double DEF_TO_POWER = 10.0 / 15.0;    // points of defence to power in battle

extern double force_strength, force_defense, force_sod;   // tests and developer switches; -1 when off
void reset_hooks();
void demo_setup();                                     // `--threat-demo`

// The schedule. Days count from 1.
Record cfg();
int64_t day();
void migrate(Record section, bool legacy);             // of the factions; who played before there were raids is spared
Record ts();
double grace_left();
bool in_grace();
struct Band {                                          // what the days of the game bring, as the catalogue has it
    bool calm = true;                                  // nobody comes
    int64_t fewest = 0, most = 0;                      // raids a day
    double warning = 0;                                // minutes
    double share = 0, weakest = 0, strongest = 0;      // of the defence that a raid answers
    double loss = 0;                                   // the share that is stolen
    int64_t lowest_tier = 1, highest_tier = 1;
    Text raiders = "pirate";                           // who comes: how their ids begin, as in "pirate+bio"
};
int64_t band_day(int64_t d);                           // an earlier one while the player is spared
Band band(int64_t d);

struct Slot {                                          // when a raid comes
    int64_t day = 0, number = 0;
    Text key;                                          // both, as in the saved game; "" outside the schedule
    double at = 0, warn_at = 0;
    bool elite = false;

    int64_t salt() const { return day * 131 + number; }
};
struct Plan {                                          // who comes, and where to; no faction: nobody
    Text faction;
    Place colony;
    int64_t system = -1;
    double strength = 0;
};
struct Threat : Slot, Plan {};
std::vector<Slot> schedule(int64_t d);
Slot unplanned();                                      // now, outside the schedule
Plan plan_for(const Slot& slot);
int64_t advance();                                     // fired raids
std::vector<Threat> upcoming(size_t limit = 3);
struct Outlook {
    int64_t day = 0, per_day = 0;                      // raids a day
    bool calm = true;                                  // nobody comes on the first day
    double fleet = 0, garrison = 0, mercenaries = 0, power = 0;    // `power` is what all of it comes to in the next battle
    Threat next;
    int64_t won = 0, lost = 0;
    bool shield = false;
};
Outlook outlook();

// Defence, strength and fleets.
double defense_mult(int64_t system);                   // of its colonies and platforms
double garrison_def(Place colony, double at = 0);      // now, or at a later time
double defense_power(Place colony, double at = 0);
Place best_colony();
bool has_building(Place colony, const Text& building_id);
double strength_from(double p, const Band& band, double threat_mult = 1, bool elite = false, bool offline = false);
double offline_hours();                                // after which raids are gentler
bool offline_at(double t);
double tier_power(int64_t tier);
FleetLogic::Ship line_stats(const Text& line, int64_t tier);
struct Raiders {
    int64_t tier = 0, ships = 0;
    Record stacks;                                     // a side of a battle
};
Raiders compose(const Text& faction_id, int64_t tier, double r);

double quiet_left(const Text& faction_id);
bool may_raid(const Text& faction_id, double at);      // at war by then, and no longer quiet
Text pick_faction(const Band& band, int64_t salt, double at = 0);
Text raider_for(const Slot& slot, const Text& announced);     // another one if he has made peace meanwhile; "" for nobody
Places eligible_colonies(bool ignore_cooldown = false, double at = 0);        // now, or at a later time
double rest_until();                                   // when the first colony may be raided again
Place pick_colony(int64_t salt, bool ignore_cooldown = false, double at = 0);
Place target_for(const Slot& slot, Place planned);         // another colony while that one rests; empty when all do

// What pirates who announced themselves hold to.
struct Terms {
    double most = INFINITY;                            // strength
    bool evacuated = false;                            // nobody fights them
    bool spares = false;                               // a reserve stays in the stores, and lost ships can be repaired
};
struct RaidPlan {
    int64_t system = -1;
    double strength = 0, defense = 0;
    bool offline = false;                              // it comes while nobody plays
    Raiders fleet;
    Record defenders;                                  // a side of the battle

    bool empty() const { return fleet.tier == 0; }
};
RaidPlan raid_plan(Place colony, const Text& faction_id, const Slot& slot = unplanned(), const Terms& terms = {});
Record fire(Place colony, const Text& faction_id = {}, const Slot& slot = unplanned(), const Terms& terms = {});   // in the log

// Bases and the strikes that answer a beaten raid.
std::vector<Text> base_factions();
Record bases();                                        // as saved; founds the missing ones and sets the level of the day
struct Base {
    Text faction;
    int64_t system = -1, level = 0;
    bool alive = false;
    double garrison = 0, respawn_left = 0, window_left = 0, quiet_left = 0;    // strength; seconds
    Text tech;                                         // that a strike needs

    bool empty() const { return faction.empty(); }
    bool within_reach() const { return alive && window_left > 0; }
};
Base base_info(const Text& fid);
Record garrison_side(const Text& fid, int64_t level);
double strike_seconds(const Text& fid);
Battle::Forecast strike_preview(const Text& fid, double fraction = 1);
Text check_strike(const Text& fid, double fraction = 1);
Clock::Task start_strike(const Text& fid, double fraction = 1);
void finish_strike(const Record& payload);
Record strike_loot(const Text& fid, int64_t level);     // of one that is under way, else of one sent now

}
