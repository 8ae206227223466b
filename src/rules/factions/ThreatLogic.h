// Raids on the player's colonies: when they come, how strong they are and how they end. And strikes on the raiders.
// Its bookkeeping is the record `threat` of the section `factions`.
#pragma once
#include "base/values.h"

namespace ThreatLogic {

inline constexpr double DEF_TO_POWER = 10.0 / 15.0;    // points of defence to power in battle

extern double force_strength, force_defense, force_sod;   // tests and developer switches; -1 when off
void reset_hooks();
void demo_setup();                                     // `--threat-demo`

// The schedule. Days count from 1.
Record cfg();
int64_t day_of(double seconds);
int64_t day();
void migrate(const Record& section, bool legacy);
Record ts();
double grace_left();
bool in_grace();
int64_t band_day(int64_t d);
Record band(int64_t d);
List schedule(int64_t d);                              // {day, i, key, t, warn_t, elite}
double effect(const Text& key);
bool tech_ok(const Text& id);
Record plan_for(const Record& slot);                   // {fid, colony, system, r}
int64_t advance();                                     // fired raids
List upcoming(int64_t limit = 3);
struct Outlook {
    int64_t day = 0, per_day = 0;                      // raids a day
    bool calm = true;                                  // nobody comes on the first day
    double fleet = 0, garrison = 0, mercenaries = 0, power = 0;    // `power` is what all of it comes to in battle
    Record next;                                       // as `upcoming` tells
    int64_t won = 0, lost = 0;
    bool shield = false;
};
Outlook outlook();

// Defence, strength and fleets.
double garrison_def(const Text& colony_key);
double defense_power(const Text& colony_key);
Text best_colony();
bool has_building(const Text& colony_key, const Text& building_id);
double strength_from(double p, const Record& band, double threat_mult = 1, bool elite = false, bool offline = false);
bool offline_at(double t);
double tier_power(int64_t tier);
Record line_stats(const Text& line, int64_t tier);
List lines_of(const Text& faction_id);
Record compose(const Text& faction_id, int64_t tier, double r);   // {tier, n, stacks, power}

List candidates(const Text& pool);
double quiet_left(const Text& faction_id);
Text pick_faction(const Record& band, int64_t salt);
Text raider_for(const Record& slot, const Text& announced);     // another one if he has made peace meanwhile; "" for nobody
List eligible_colonies(bool ignore_cooldown = false, double at = 0);        // now, or at a later time
double rest_until();                                   // when the first colony may be raided again
Text pick_colony(int64_t salt, bool ignore_cooldown = false, double at = 0);
Text target_for(const Record& slot, const Text& planned);       // another colony while that one rests; "" when all do

// `mods` come from the pirates: cap_power, evac, safe, dock. What `fire` returns is the entry of the raid log itself.
struct RaidPlan {
    int64_t system = -1;
    double strength = 0, defense = 0;
    bool offline = false;                              // it comes while nobody plays
    Record fleet, defenders;                           // as `compose` tells, and a side of a battle

    bool empty() const { return fleet.empty(); }
};
RaidPlan raid_plan(const Text& colony_key, const Text& faction_id, const Record& slot = {}, const Record& mods = {});
Record fire(const Text& colony_key, const Text& faction_id = {}, const Record& slot = {}, const Record& mods = {});

// Bases and the strikes that answer a beaten raid.
List base_factions();
Record bases();
double retaliation_left(const Text& fid);
Record base_info(const Text& fid);
Record strike_group(double fraction = 1);              // heavy, agile and lance ships at hand
Record garrison_side(const Text& fid, int64_t level);
double strike_seconds(const Text& fid);
Record strike_preview(const Text& fid, double fraction = 1);
Text check_strike(const Text& fid, double fraction = 1);
Record start_strike(const Text& fid, double fraction = 1);
void finish_strike(const Record& payload);
Record strike_loot(const Text& fid, int64_t level);

}
