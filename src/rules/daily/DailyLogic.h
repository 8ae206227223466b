// Each day, counted in UTC, brings a few tasks that the player can do that day, their rewards, and a bonus for the whole
// list. Owner of the section `daily`. DailyGates decides what can be done, DailyMeasures how much of it was.
#pragma once
#include "base/catalogue.h"
#include "base/typed_record.h"
#include "rules/core/Reward.h"

#include <functional>
#include <vector>

namespace DailyLogic {

constexpr double DAY_SECONDS = 86400;
constexpr int64_t MIN_TASKS = 2;

// Tasks that there are.
struct Template {
    Text id, block, kind;
    Text act;                                          // what it is about: only one such task a day
    Text branch;                                       // of research, when it is about a certain one
    double weight = 1, target = 1;
    Reward reward;

    bool empty() const { return id.empty(); }
};
Catalogue& catalogue();                                // data/daily.json; tests replace it
const std::vector<Template>& templates();
const Template& template_(const Text& id);             // empty when unknown
Reward bonus_reward();

// The day, as it is saved.
struct Day : TypedRecord {
    using TypedRecord::TypedRecord;

    List ids() const { return list("ids"); }           // of its tasks
    Record about(const Text& id) const { return record("param").record(id); }  // what a task is about, or asks for
    Record base() const { return record("base"); }     // task -> its measure when the day began
    Record best() const { return record("best"); }     // how far it has grown since
    List claimed() const { return list("claimed"); }
    Record flags() const { return record("flags"); }   // what was seen once
    Record snap() const { return record("snap"); }     // what there was before
};
int64_t day_id();                                      // days since 1970
double time_left();                                    // seconds to the next midnight
Day record();                                          // today, drawn when it is first asked for
Record pick(int64_t day);                              // {ids, param}

// Progress: the best growth of the day, so that what is done stays done.
struct Task {
    Text id, kind, text;
    Text about;                                        // the ship, the branch of research, the kind of world, expedition or building
    double value = 0, target = 0;
    bool done = false, claimed = false;
    Reward reward;
};
struct Block {
    Text id, icon;
    std::vector<Task> tasks;
    int64_t done = 0;
};
struct Progress {
    int64_t day = 0, total = 0, claimed = 0;           // tasks
    int64_t claimable = 0;                             // rewards, with the bonus
    std::vector<Block> blocks;                         // only those with tasks today
    bool bonus_ready = false, bonus_claimed = false;
};
Progress progress();
double target_of(const Text& id, const Record& about);
void sync(bool force = false, int64_t min_ms = 1500);
void outlast(const std::function<void()>& loss);       // of much at once, which hides nothing that the day still brings
int64_t claimable_count();

// Rewards.
bool can_claim(const Text& id);
bool claim(const Text& id);
bool claim_bonus();

}
