// What the overview of the headquarters tells: what runs, what flies, what to aim for, how the stores stand, and the one
// thing to do next. Everything is read from its owners; nothing is kept here.
#pragma once
#include "kit/Navigator.h"

#include <vector>

namespace HubDash {

// A line of a box.
struct Line {
    Text icon = {}, text = {}, right = {};
    double ratio = -1;                                 // of the bar below it; below 0: none
    Text tone = {};                                    // "lit", "warn", "danger"
    Destination to = {};                               // a press leads there
    Text tip = {};
    int64_t task = -1;                                 // in the queue
    Text sum = {};                                     // of the threat: its part of the box's summary
    friend bool operator==(const Line&, const Line&) = default;
    bool empty() const { return text.empty(); }
};

struct Content {
    std::vector<Line> lines;
    Text summary;                                      // shown when the box is folded
    bool boostable = false;
};

inline const List IDS = List::of("queue", "fleet", "goals", "res");
constexpr size_t MAX_ROWS = 6;

Text fmt_left(double seconds);                         // "2 days 1:05:09"
Text week_left();                                      // "2 days 1:05", for views that look once a minute
Text short_left(double seconds);                       // "2 days", "5h", below an hour "12m"
Record badges();                                       // section -> how much waits there
Text group_of(const Text& kind);                       // "flight", "build", "repair", "research" or "other"
bool phone_keeps(const Text& id, const Record& badges, const Text& current, bool expanded);

Content queue_data();
Content fleet_data();
Content goals_data();
Content res_data();
Line threat_data();
Line now_action();

}
