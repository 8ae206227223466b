// What the player knows of an enemy: scouting missions, the reports they bring home, and forecasts that show no more
// than those reports tell. Owner of the section `recon`.
//
// A target is named by kind and key: "exp:x12_0", "base:pirate_skarn", "mega:core_relic", "raid:...", "lair:...".
#pragma once
#include "base/catalogue.h"
#include "rules/battle/BattleTerms.h"

#include <functional>

namespace ReconLogic {

struct Target {                                        // as it is
    bool there = false;
    Battle::Kind kind = Battle::Kind::Space;
    Battle::Side me = Battle::ATTACKER;                // the player's side in a battle about it
    bool counts_power = false;                         // and no ships
    Record side, loot;
    double power = 0, counter = 0, dist = 1;           // counter: how well it keeps scouts away, 0 to 1
    Text name, name_key;                               // the key where others see it in their own language
    int64_t system = -1;
};

struct Look {                                          // what scouts make of it
    int64_t world = 0, sent = 0, alive = 0, tier = 0;
    double tech = 0, at = 0, ttl = 2400;
};

struct Mission {                                       // one that is under way
    int64_t id = 0, scouts = 0;
    double started_at = 0, ends_at = 0;

    bool empty() const { return id == 0; }
    double progress() const;
    double left() const;                               // in seconds
};

struct Result { int64_t lost = 0, alive = 0; double at = 0; };                // of the last mission

// --- the arithmetic of reports: ReconReports.cpp

Catalogue& cfg_file();                                 // data/recon.json; tests replace it
Record cfg();
int64_t fnv(const Text& s);
double unit(const Text& s);
double signed_(const Text& s);
double accuracy_of(int64_t alive, int64_t tier, double tech, double counter);
double rel_err(double accuracy);
double loss_chance(double power, double counter, int64_t tier, double stealth);
int64_t roll_lost(const Text& key, int64_t n, double p);
double ttl_of(const Text& kind_prefix, int64_t tier);
Record scale_side(const Record& side, double k);
Battle::Guess guess(double ratio, const Text& tid, int64_t world);     // from the player's strength against theirs
Record build_report(const Text& tid, const Target& target, const Look& look);
bool is_fresh(const Record& report, double now);

// --- targets and what is known of them: ReconTargets.cpp

using Truth = std::function<Target()>;

Target truth(const Text& tid);
void register_truth(const Text& tid, Truth truth);
void unregister_truth(const Text& tid);
Record report_fresh(const Text& tid);
bool import_report(const Record& report);
struct Knowledge {
    bool scouted = false, stale = false;               // without a fresh report there is only a rough guess
    Record report;
    double accuracy = 0, left = 0, rel_err = 1;        // `left` in seconds
};
Knowledge knowledge(const Text& tid);
Text ui_sig();
Result last_result(const Text& tid);

// --- missions: ReconMissions.cpp

struct SendLimits { int64_t fewest, most; };

Record state();
double now();
int64_t tier();
int64_t busy_scouts();
List missions();                                       // whoever asks for them settles those that are over
Mission mission_of(const Text& tid);
double flight_seconds(double dist, int64_t tier);
double mission_seconds(const Text& tid);
double risk_of(const Text& tid);
double expected_accuracy(const Text& tid, int64_t n);
SendLimits send_limits();
Text check_send(const Text& tid, int64_t n = 1);
Record send(const Text& tid, int64_t n);
int64_t reconcile();

// --- forecasts through the eyes of the scouts: ReconForecasts.cpp

Battle::Forecast forecast_for(const Text& tid, const Record& mine, const Battle::Terms& terms = {}, int64_t runs = 24, int64_t seed = 0);
Battle::Forecast power_odds(const Text& tid, double my_power);
Battle::Forecast pirate_forecast_known(const Text& target_id, const Record& group, int64_t distance);
Battle::Forecast strike_forecast_known(const Text& fid, double fraction = 1);

}
