// Each week, counted in UTC from Thursday on, has its own event, which bends some rules and sets goals. Goals bring
// points, and points open tiers of rewards. Owner of the section `weekly`.
#pragma once
#include "rules/core/Reward.h"

#include <vector>

namespace WeeklyEvents {

constexpr int64_t EVENT_COUNT = 8;
constexpr double WEEK_SECONDS = 604800;

struct Tier {
    int64_t points = 0;
    Reward reward;
    int64_t index = 0;
    bool done = false, claimed = false;

    bool ready() const { return done && !claimed; }
};
struct Goal : Tier {
    Text kind;
    double target = 0, value = 0;
};

// The week.
int64_t week_index();                      // which of the events it has
struct Week {
    Text id, name_key, theme_key, icon;
    Record rules;                          // that it bends: name -> factor
    std::vector<Goal> goals;

    bool empty() const { return id.empty(); }
};
const Week& current();                     // empty when there is none
double time_left();
void advance();                            // a new week begins to count

// The rules that it bends. Only the game follows the calendar: tests and simulations would change every Thursday.
void follow_calendar(bool follow = true);
double mult(const Text& name);             // 1 when the week leaves this rule alone
bool is_beneficial(const Text& name, double value);
Text modifier_text(const Text& name, double value);    // "Ship build time −25%"

// Goals: some are reported, the others are the growth of a figure of the game since the week began.
void track(const Text& kind, double amount = 1);
double value(const Text& kind);
struct Progress {
    int64_t points = 0, total_points = 0;
    std::vector<Goal> goals;
    std::vector<Tier> tiers;
};
Progress progress();

// Rewards, for the goal or tier at this place.
bool claim(int64_t goal);
bool claim_tier(int64_t tier);
int64_t claimable_count();

}
