// What waves and sorties share.
#pragma once
#include "base/random.h"
#include "rules/cyber/CyberLogic.h"

namespace CyberLogic {

// A contact as it is saved.
struct Stack : TypedRecord {
    using TypedRecord::TypedRecord;

    Text id() const { return text("id"); }
    Text type() const { return text("type"); }
    Text line() const { return text("line", "light"); }
    int64_t count() const { return whole("n"); }
    bool elite() const { return flag("elite"); }
    Record reward() const { return record("reward"); } // for all of its machines
};

struct Wave : TypedRecord {
    using TypedRecord::TypedRecord;

    int64_t number() const { return whole("n"); }
    int64_t level() const { return whole("level"); }
    int64_t system() const { return whole("system"); }
    List stacks() const { return list("contacts"); }
};
Wave live_wave();                                      // empty when there is none

Random cyber_random(const Text& salt, int64_t n);

void advance_sortie(Record state);                     // locks the battle on arrival, ends the sortie when it is over
void recall_sortie();                                  // without waves the ships come home

}
