// What a character remembers: the last seconds, the last hours, what mattered, and what it has made of it all. An
// episode fades along a curve that flattens each time it is lived or recalled again; old ones become facts.
#pragma once
#include "base/values.h"

namespace CogMemory {

Record ensure(Record agent);                           // its part of the record, repaired
double importance(const Record& agent, const Record& event);

struct Place {
    double importance = 0;
    Text where;                                        // "wm", "stm", "ltm": for seconds, hours, or long
    bool merged = false;                               // with an episode of its kind
};
Place encode(Record agent, const Record& event, double now);
int64_t consolidate(Record agent, double now);         // episodes that are kept for long from now on

// A cue is {kind, who, tags, val, now}. Copies come back, the best first, with score, store, strength and importance.
List recall(const Record& agent, const Record& cue, int64_t n = 3);
List recall_and_rehearse(const Record& agent, const Record& cue, double now, int64_t n = 3);
List working(const Record& agent, double now);         // what is on its mind
void clear_working(Record agent);

Record fact(const Record& agent, const Text& key);     // {val, conf, n, t}
void learn_fact(Record agent, const Text& key, const Value& val, double conf, double now);

struct Sizes { size_t wm = 0, stm = 0, ltm = 0, sem = 0; };
Sizes stats(const Record& agent);

}
