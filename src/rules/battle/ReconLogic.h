// What the player knows of an enemy: scouting missions, the reports they bring home, and forecasts that show no more
// than those reports tell. Owner of the section `recon`.
//
// A target is named by kind and key: "exp:x12_0", "base:pirate_skarn", "mega:core_relic", "raid:...", "lair:...".
#pragma once
#include "base/catalogue.h"

#include <functional>

namespace ReconLogic {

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
Text rough_label(double ratio, const Text& tid, int64_t world);   // "weaker", "even" or "stronger"
Record build_report(const Text& tid, const Record& truth, const Record& params);
bool is_fresh(const Record& report, double now);

// --- targets and what is known of them: ReconTargets.cpp

using Truth = std::function<Record()>;

Record truth(const Text& tid);                         // {ok, kind, me, side, power, loot, counter, dist, name, name_tr, system}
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
Record last_result(const Text& tid);

// --- missions: ReconMissions.cpp

struct SendLimits { int64_t fewest, most; };

Record state();
double now();
int64_t rev();
int64_t tier();
int64_t busy_scouts();
int64_t free_scouts();
List missions();
Record mission_of(const Text& tid);
double flight_seconds(double dist, int64_t tier);
double mission_seconds(const Text& tid);
double risk_of(const Text& tid);
double expected_accuracy(const Text& tid, int64_t n);
SendLimits send_limits();
Text check_send(const Text& tid, int64_t n = 1);
Record send(const Text& tid, int64_t n);
double mission_progress(const Record& mission);
double mission_left(const Record& mission);
int64_t reconcile();

// --- forecasts through the eyes of the scouts: ReconForecasts.cpp

Record forecast_for(const Text& tid, const Record& mine, const Record& opts = {}, int64_t runs = 24, int64_t seed = 0);
Record power_odds(const Text& tid, double my_power);
Record pirate_forecast_known(const Text& target_id, const Record& group, int64_t distance);
Record strike_forecast_known(const Text& fid, double fraction = 1);

}
