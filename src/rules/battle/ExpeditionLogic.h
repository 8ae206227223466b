// Daily expeditions: targets drawn from the seed, the dangers on the way, and what the ships bring home.
// Owner of the section `expeditions`.
#pragma once
#include "rules/battle/BattleTerms.h"
#include "rules/core/Clock.h"

#include <optional>
#include <vector>

namespace ExpeditionLogic {

constexpr const char* KIND = "expedition";
inline constexpr std::array MATERIAL_POOL = {"iridium", "neodymium", "titanium"};

struct Outcome {
    const char* id;
    std::array<double, 3> weights;                     // in per cent, by the distance band
    uint32_t color;                                    // of the odds strip
};

// In the order in which they are drawn and shown.
inline constexpr std::array<Outcome, 12> OUTCOMES = {{
    {"nothing", {23, 19, 15}, 0x3a4460},
    {"resources", {30, 24, 18}, 0x5f7dff},
    {"materials", {12, 14, 16}, 0x58d0ff},
    {"fragment", {8, 10, 12}, 0xb9a2ff},
    {"core", {0, 3, 5}, 0xd6bcff},
    {"biomodule", {4, 5, 6}, 0x3ee6c4},
    {"ship", {4, 5, 5}, 0x3d8eff},
    {"anomaly", {4, 6, 7}, 0x7a97ff},
    {"dark", {1, 2, 3}, 0x7a4a9e},
    {"pirates", {10, 9, 9}, 0xf0b45c},
    {"partial", {4, 3, 3}, 0xff5c7a},
    {"full", {0, 0, 1}, 0xc0405a},
}};

struct Goal {                                          // where an expedition can go
    Text id, code, kind;
    int64_t distance = 1, hours = 0;
    double base_risk = 0;

    bool empty() const { return id.empty(); }
    static Goal of(const Record& saved);
};

struct Flight {                                        // one that is out
    Text task;
    Goal goal;
    Record ships;
    int64_t system;
    double started_at;
};

struct Result {                                        // what came of one
    Text kind, outcome;                                // one of OUTCOMES; "success", "damaged" or "disaster"
    Record loot, lost, damaged;
    bool discovery = false;
    Record extra;                                      // more about some kinds, as it is saved

    Record saved() const;
};

struct Report {                                        // one that came home
    Goal goal;
    Text kind, outcome;
    Record loot, lost, damaged;
    Text ship;                                         // found on the way
    bool ship_kept, won, escort, discovery;            // won: against pirates
    int64_t battle;                                    // its number, or 0
    double at;
};

constexpr int64_t FAR_NAVIGATION = 3;                  // needed for far targets

// --- targets and risk: ExpeditionTargets.cpp

Record section();
int64_t max_parallel();
int64_t target_count();
std::vector<Goal> targets();                           // of today, drawn when first asked for
Goal target(int64_t index);

int64_t recon_rank(const Record& group);

int64_t band(int64_t distance);                        // 0..2
double weight(const Text& outcome, int64_t band);      // before research and recon
Record weights(int64_t distance, const Record& group = {}, bool mods = true);
Text pick_outcome(const Record& weights, double r);

Record pirate_fleet(int64_t distance, double growth = -1);
bool escort_ok(const Record& group, int64_t distance); // strong enough that pirates stay away
Battle::Forecast pirate_forecast(const Record& group, int64_t distance);
Record clean(const Record& group);                     // current ids, known ships, counts above 0
Battle::Terms pirate_opts(const Record& group);

double risk(int64_t index, const Record& group);
double duration_raw(int64_t index, const Record& group);
double duration(int64_t index, const Record& group);
Record fuel(int64_t index, const Record& group);       // that the flight takes
bool nav_locked(int64_t index);
Text check_send(int64_t index, const Record& group);

// --- dispatch and outcomes: ExpeditionLogic.cpp

std::vector<Flight> active();
Record auto_group();
Clock::Task send(int64_t index, const Record& group);
Result roll(const Record& entry, const Text& key, const Text& forced = {});
std::optional<Report> last_report();
List discoveries();

}
