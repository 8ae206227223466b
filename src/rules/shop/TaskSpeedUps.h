// What the goods in the player's bag can do for one timed task: one of them, as many as fit, or the fewest that finish
// it. A group of tasks may be shortened by so much a day, and each task by a share of its length.
// Owner of `speed` in the section `shop`.
#pragma once
#include "base/values.h"
#include "rules/core/Clock.h"

#include <vector>

namespace TaskSpeedUps {

enum class Mode : unsigned char { Single, Batch, Finish };

// Made on demand and good for a moment: it is compared with how things stand when it is applied.
struct Plan {
    int64_t task = -1;
    Mode mode = Mode::Single;
    Text item;                                         // "" with Finish
    Text key;                                          // "single:skip_build_1h", "finish_all"
    Record spend;                                      // item -> count
    int64_t owned = 0, count = 0;
    double cut = 0, before = 0, after = 0, ends_at = 0;   // seconds
    Text reason;                                       // why it can't be applied
};

double speed_most();                                   // that may be cut from a group in a day, in seconds
double speed_left(const Text& group);                  // of it
double cut_room(const Clock::Task& task);              // that may still be cut

List tasks(const Text& group);                         // under way, the next to end first
Text check(const Text& item, const Clock::Task& task); // "" or why this one thing is of no use now
void shorten(const Text& item, const Clock::Task& task);               // does what the thing does, but leaves it in the bag
void finish_now(const Clock::Task& task);              // whatever its owner does at its end is done when this returns

std::vector<Plan> options(int64_t task);
Text apply(const Plan& plan);                          // "" or the code of the refusal

}
