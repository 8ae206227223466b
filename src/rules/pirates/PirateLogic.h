// Pirate clans in flesh and blood: lairs, roaming groups, announced raids, ambushes and assaults on lairs.
// Owner of the section `pirates`.
#pragma once
#include "base/catalogue.h"
#include "base/terms.h"
#include "base/typed_record.h"
#include "rules/battle/BattleReport.h"
#include "rules/core/places.h"
#include "rules/factions/ThreatLogic.h"

#include <vector>

namespace ReconLogic { struct Target; }

namespace PirateLogic {

inline constexpr int64_t STAGES = 3;

extern bool enabled;                                   // tests and developer switches
extern double force_player_power;                      // -1 when off
void reset_hooks();
void maybe_demo();                                     // `--pirate-demo`

Catalogue& catalogue();                                // tests replace it
Record cfg();
double num(const Text& section, const Text& key, double otherwise = 0);    // a setting; those of no section stand under ""
double protection_left();                              // newcomers are left alone for so many seconds
bool is_protected();
Record st();
Record stats();
struct Event {
    Text kind;                                         // as in the texts: "raid_won", "cleared" and so on
    int64_t system = -1;
    double at = 0;
};
std::vector<Event> history();                          // newest first
Text system_name(int64_t i);
bool known(int64_t system);

// Lairs lie where the seed puts them and come back a level higher.
struct Lair {
    Text id, faction;
    int64_t system = -1;

    bool empty() const { return id.empty(); }
};
const std::vector<Lair>& lairs();
Lair lair_def(const Text& id);
Lair lair_at(int64_t system);
struct LairState : TypedRecord {                       // as saved
    using TypedRecord::TypedRecord;

    int64_t level() const { return whole("lv"); }
    bool cleared() const { return flag("cleared"); }
    Record hoard() const { return record("hoard"); }
    Record run() const { return record("run"); }       // the siege under way, or empty
    int64_t stage() const { return run().whole("stage"); }
};
LairState lair_state(const Text& id);
double growth();                                       // of all pirates, with the days
double player_ref();                                   // the player's strength, to which they keep
double lair_power(int64_t lv);
double stage_power(int64_t lv, int64_t stage);
double raid_cap(double p_def);
void settle_lairs();                                   // cleared ones rise again, and sieges that nobody came back to end

// Roaming groups.
enum class Band : uint8_t { Raiders, Hunters };
struct Group {
    Text id, lair, faction;
    int64_t home = -1;
    Band band = Band::Raiders;

    bool empty() const { return id.empty(); }
};
struct Roaming : Group {                               // where it is now
    int64_t from = -1, to = -1, system = -1;           // system: none in flight
    double way = 1, power = 0;                         // way: 0 to 1
    bool raiding = false;

    bool flying() const { return system < 0; }
};
std::vector<Text> group_ids();
Group group_def(const Text& gid);
struct Course : TypedRecord {                          // of a group, as saved
    using TypedRecord::TypedRecord;

    bool dead() const { return real("dead_until") > 0; }
    Record mission() const { return record("mission"); }   // its flight to a raid, or empty
};
Course group_state(const Text& gid);                   // brought up to now
std::vector<Roaming> groups_view();
std::vector<Roaming> groups_at(int64_t system);
Text hunter_at(int64_t system);                        // who falls on convoys there

// Battles.
Record lair_stacks(const Text& fid, int64_t lv, double power, double boss = 0);
Text ship_of(const Text& stack_key);                   // the ship that a stack of pirates flies
Battle::Report dock_result(const Battle::Report& fought, Battle::Side side, double permanent_cap_percent = 0);
struct Ambush {
    bool met = false, won = false;                     // met: hunters lay in wait
    Record taken, bounty, loot;                        // loot: what comes home
};
Ambush ambush_on_return(int64_t home, const Record& back, const Record& loot, bool shielded = false);

// Announced raids. `key` is the slot of the raid scheduler.
bool handles(const Text& fid);
enum class Stance : uint8_t { Fight, Shield, Evac };   // the player's answer
struct Raid {
    Text key, faction;
    Place colony;
    Text group;
    int64_t system = -1, from = -1;
    double power = 0, arrive_at = 0, alarm_at = 0, left = 0;    // left: seconds
    Stance stance = Stance::Fight;
    bool elite = false, alarmed = false;
};
double safe_amount(const Text& res);                   // what raids cannot steal
Record raids();                                        // as saved
Places targets();                                      // colonies to which raiders are on their way
Record raid_rec(const Text& key);
Record announce_raid(const ThreatLogic::Slot& slot, const ThreatLogic::Plan& plan);
void delay_raid(ThreatLogic::Slot slot, const ThreatLogic::Plan& plan, double until);   // while every colony rests after another one
std::vector<Raid> inbound();                           // the next one first
void advance();
bool set_stance(const Text& key, Stance stance);       // to fight or to leave; shields are bought
Text shield_item(const Text& key);
Text use_shield(const Text& key);
Battle::Forecast raid_forecast(const Text& key, bool known = false);   // known: no more than scouts have seen
bool resolve_raid(const ThreatLogic::Slot& slot, const Text& fid, Place colony);   // was it fought?

// Assaults on lairs, in three stages.
Record shares(const Record& contrib);                  // what each player has dealt, as a part of all that players have
struct Siege : Lair {                                  // a lair as it is now
    int64_t level = 1, stage = 0;
    bool cleared = false, running = false;             // running: some stages are won, or were tried
    double power = 0, respawn_left = 0, hold_left = 0; // power: of the next stage
    Record earned, hoard, reward;
};
Siege lair_info(const Text& id);
Text check_attack(const Text& id);
Battle::Forecast attack_forecast(const Text& id, bool known = false);  // known: no more than scouts have seen
Record attack_stage(const Text& id, const Record& selected);
Record retreat(const Text& id);

// The flight to the lair and the battle, kept so that they can be watched and read.
enum class Phase : uint8_t { None, Travel, Resolving, Battle, Cancelled };
struct Replay : TypedRecord {
    using TypedRecord::TypedRecord;

    int64_t serial() const { return whole("serial", -1); }
    int64_t system() const { return whole("system", -1); }
    Text faction() const { return text("faction"); }
    Phase phase() const { return named(text("phase"), Phase::None); }
    double arrives() const { return real("started_at") + real("travel_seconds"); }
    double ends() const { return arrives() + real("battle_seconds"); }
    Record enemy() const { return record("enemy"); }   // ship -> how many
    Record battle() const { return record("battle"); }
    Text refusal() const { return record("outcome").text("error"); }       // why there was no battle
};
Text launch_replay(const Text& id);                    // "" or the code of the refusal
Replay replay();
bool replay_ready();
bool assault_running();
Replay report_for_system(int64_t system);
void acknowledge_report(int64_t serial);
void advance_replay();

void register_recon(const Text& tid);                  // tells what scouts find at a lair or a raid

}

template <> inline constexpr std::array WORDS<PirateLogic::Band>{"raiders", "hunters"};
template <> inline constexpr std::array WORDS<PirateLogic::Stance>{"fight", "shield", "evac"};
template <> inline constexpr std::array WORDS<PirateLogic::Phase>{"", "travel", "resolving", "battle", "cancelled"};
