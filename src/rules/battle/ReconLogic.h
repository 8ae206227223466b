// What the player knows of an enemy: scouting missions, the reports they bring home, and forecasts that show no more
// than those reports tell. Owner of the section `recon`.
//
// A target is named by kind and key: "exp:x12_0", "base:pirate_skarn", "mega:core_relic", "raid:...", "lair:...".
#pragma once
#include "base/typed_record.h"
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

struct Report : TypedRecord {                          // as it is saved, with errors in all that it counts
    using TypedRecord::TypedRecord;

    double at() const { return real("at"); }
    double left() const;                               // in seconds; 0 once it is stale
    double accuracy() const { return real("accuracy"); }
    double rel_err() const { return real("rel_err"); }
    double power() const { return real("power"); }
    double true_power() const { return real("true_power"); }   // at that time; older reports don't have it
    Record side() const { return record("side"); }
    Record loot() const { return record("loot"); }
};

struct Mission {                                       // one that is under way
    int64_t id = 0, scouts = 0;
    double started_at = 0, ends_at = 0;

    bool empty() const { return id == 0; }
};

struct Result { int64_t lost = 0, alive = 0; double at = 0; };                // of the last mission

// --- targets and what is known of them: ReconTargets.cpp

struct Knowledge {
    Report report;
    bool scouted = false, stale = false;               // without a fresh report there is only a rough guess
};

using Truth = std::function<Target()>;

Target truth(const Text& tid);
void register_truth(const Text& tid, Truth truth);     // of a target that only its owner knows
Report report_fresh(const Text& tid);                  // empty once it is stale
Knowledge knowledge(const Text& tid);
Text ui_sig();
Result last_result(const Text& tid);

// --- missions: ReconMissions.cpp

struct SendLimits { int64_t fewest, most; };

Record state();
int64_t busy_scouts();
int64_t free_scouts();
SendLimits send_limits();
List missions();                                       // whoever asks for them settles those that are over
Mission mission_of(const Text& tid);
double mission_progress(const Mission& mission);
double mission_left(const Mission& mission);           // in seconds
double mission_seconds(const Text& tid);
double risk_of(const Text& tid);
double expected_accuracy(const Text& tid, int64_t n);
Text check_send(const Text& tid, int64_t n = 1);
Record send(const Text& tid, int64_t n);

// --- forecasts through the eyes of the scouts: ReconForecasts.cpp

Battle::Forecast forecast_for(const Text& tid, const Record& mine, const Battle::Terms& terms = {}, int64_t runs = 24, int64_t seed = 0);
Battle::Forecast power_odds(const Text& tid, double my_power);
Battle::Forecast pirate_forecast_known(const Text& target_id, const Record& group, int64_t distance);
Battle::Forecast strike_forecast_known(const Text& fid);

}
