// Which world the body screen shows, and which kinds of worlds have been scanned for their science.
// Owner of the section `body` of the saved game.
#pragma once
#include "base/typed_record.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"

namespace BodyLogic {

// Beside the kind that is on show, the body that was picked in a system.
struct Shown : TypedRecord {
    using TypedRecord::TypedRecord;

    Text name() const;                                 // as it is today: names follow the language
    int64_t system() const;                            // here, when nobody has picked any
    int64_t index() const { return whole("index", -1); }   // -1: a kind in general, or a star
    bool has_seed() const { return has("visual_seed"); }
    int64_t seed() const { return whole("visual_seed"); }
};

Shown section();

Text current_id();                                     // the kind on show
void set_current(const Text& id);

double science_value(const Text& id);
bool is_scanned(const Text& id);
Clock::Task active_scan(const Text& id);               // the running task
bool is_scan_of(const Clock::Task& task, const Text& id);
Clock::Task start_scan(const Text& id);                // the started task; empty when refused

}
