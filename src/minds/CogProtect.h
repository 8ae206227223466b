// How a character guards itself: it sees through tricks, counts what somebody has done to it, draws lines, and knows
// what it doesn't tell. Screen every event before it is believed.
#pragma once
#include "base/values.h"

namespace CogProtect {

struct Screening {
    bool ok = true;                                    // take it at face value
    double threat = 0;
    Text reason;                                       // the key of a text, "cog.guard.spam"
    Text tactic;
    List tactics;                                      // all that were tried
    double cortisol_hint = 0;
    Text mode;
};
Screening screen(Record agent, const Record& event);

void on_strike(Record agent, const Text& other, const Text& kind, double now);
int64_t level_of(const Record& agent, const Text& other);              // 0 open, 1 careful, 2 firm, 3 closed

struct Boundaries {
    int64_t level = 0;
    Text tone;
    bool talk = true, block = false, flirt = true, gifts = true, requests = true, personal = true;
};
Boundaries boundaries(const Record& agent, const Text& other);
bool guard_secret(const Text& text_key, int64_t stage);                // whether it must be kept at that stage

struct Preservation {
    bool active = false;
    double level = 0;
    Text mode;                                         // "fight", "flight", "freeze", "tend"
    Record boost;                                      // lent to the drives for safety
};
Preservation preserve(Record agent);
Preservation step(Record agent, double now, double seconds);           // forgives and calms down

}
