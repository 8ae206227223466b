// A choice among options, as a character would make it: by what it longs for, what it remembers, and a little chance.
#pragma once
#include "rules/mind/drives.h"

namespace MindDecision {

struct Option {
    Text id;
    drives::Effects effects;
    Text who;                              // whose trust speaks for it
};

struct Decision {
    Text pick;                             // "" when there was nothing to choose from
    Record scores;                         // option -> score
    Record trace;                          // what MindThought and `explain` ask for; the last ones are kept
};
Decision decide(const Text& id, const Text& ctx, const std::vector<Option>& options, const Text& rng_salt = {});

struct Explanation {
    Text top_drive, reason_key;            // "mind.why.drive", "mind.why.memory", "mind.why.toss"
    List factors;                          // {kind, id, v}
};
Explanation explain(const Record& trace);

}
