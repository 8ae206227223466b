// Pirate clans in flesh and blood: lairs, roaming groups, announced raids, ambushes and assaults on lairs.
// Owner of the section `pirates`.
#pragma once
#include "base/catalogue.h"
#include "rules/factions/ThreatLogic.h"

namespace PirateLogic {

inline constexpr int64_t STAGES = 3;
inline constexpr int64_t HISTORY_CAP = 12;
inline constexpr const char* PLAYER = "p:local";

extern bool enabled;                                   // tests and developer switches
extern double force_player_power;                      // -1 when off
void reset_hooks();
void maybe_demo();                                     // `--pirate-demo`

Catalogue& catalogue();                                // tests replace it
Record cfg();
double num(const Text& section, const Text& key, double otherwise = 0);
double now();
int64_t day();
bool protected_();                                     // newcomers are left alone
Record st();
Record stats();
List history();
Text system_name(int64_t i);
bool known(int64_t system);

// Lairs lie where the seed puts them and come back a level higher.
List lairs();                                          // {id, system, faction}
Record lair_def(const Text& id);
Record lair_at(int64_t system);
int64_t start_level();
Record lair_state(const Text& id);
double growth();
double player_ref();
double lair_power(int64_t lv);
double stage_power(int64_t lv, int64_t stage);
double raid_cap(double p_def);

// Roaming groups.
List group_ids();
Record group_def(const Text& gid);
Record group_state(const Text& gid);
double group_power(const Text& gid);
List groups_view();
List groups_at(int64_t system);
Text hunter_at(int64_t system);

// Battles.
Record lair_stacks(const Text& fid, int64_t lv, double power, double boss = 0);
Text ship_of(const Text& stack_key);                   // the ship that a stack of pirates flies
Record dock_result(const Record& res, const Text& side, double permanent_cap_percent = 0);
Record ambush_on_return(int64_t home, const Record& back, const Record& loot, bool shielded = false);

// Announced raids. `key` is the slot of the raid scheduler.
bool handles(const Text& fid);
double safe_amount(const Text& res);                   // what raids cannot steal
Record raids();
Record raid_rec(const Text& key);
Record announce_raid(const Record& e, const Record& plan);
void delay_raid(Record e, const Record& plan, double until);   // it waits while every colony rests after another one
List inbound();
void advance();
bool set_stance(const Text& key, const Text& stance);
Text shield_item(const Text& key);
Text use_shield(const Text& key);
ThreatLogic::RaidPlan raid_plan(const Record& raid);   // ships and defenders as they stand now
Record raid_forecast(const Text& key, bool known = false);
Text resolve_raid(const Record& e, const Text& fid, const Text& colony_key);   // "fired" or "done"

// Assaults on lairs, in three stages.
Record stage_side(const Text& id, int64_t stage);
Record shares(const Record& contrib);
Record lair_info(const Text& id);
Text check_attack(const Text& id);
Record attack_forecast(const Text& id, bool known = false);
Record attack_stage(const Text& id, const Record& selected);
Record attack_stage(const Text& id);                   // with the whole strike group
Record retreat(const Text& id);

// The flight to the lair and the battle, kept so that they can be watched and read.
Record launch_replay(const Text& id);
Record replay();
bool replay_ready();
Record report_for_system(int64_t system);
void acknowledge_report(int64_t serial);
void advance_replay();

void register_recon(const Text& tid);                  // "raid:" + slot or "lair:" + id

}
