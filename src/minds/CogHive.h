// A pool that several characters share. Each gives what it believes and what it has learned, as far as it is bound to
// the others, and drifts toward what all of them make of it. The pool is a record of its owner's, like a character.
#pragma once
#include "base/values.h"

namespace CogHive {

constexpr double LINK_STRONG = 0.9, LINK_ANDROID = 0.15;

enum class Seen { ByLink, Yes, No };                   // by others; a weak link is hidden

Record create(const Text& id);
bool join(Record hive, Record agent, double link = LINK_ANDROID, Seen seen = Seen::ByLink);
void leave(Record hive, const Text& id);               // with all that it gave
double link_of(const Record& hive, const Text& id);
double visible_link(const Record& hive, const Text& id);
void set_link(Record hive, const Text& id, double link);
void reward_trust(Record hive, const Text& id, double delta);

struct Consensus {
    bool known = false;
    double val = 0, conf = 0;
    int64_t n = 0;
    double spread = 0, agree = 0, scale = 1;
};
Consensus consensus(const Record& hive, const Text& key);

struct Shared {
    bool ok = false;
    Text reason;                                       // the key of a text, "cog.hive.no_link"
    double thr = 0;                                    // the importance that was missed
    Consensus consensus;
};
Shared share(Record hive, const Record& agent, const Record& item, double now);   // {key, val, importance, conf, scale}
int64_t pull(const Record& hive, Record agent);        // facts that it took or changed

int64_t pool_learning(Record hive, Record agent);      // values that it changed
double opinion(const Record& hive, const Text& ctx, const Text& action);
Record sync_mood(Record hive, const List& agents);

}
