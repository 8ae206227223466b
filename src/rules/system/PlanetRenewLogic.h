// A mined-out colony planet is struck by a comet, glows for half a day and is reborn as another world.
// Keeps its state in the body: `renew` while it lasts, `renew_era` afterwards.
#pragma once
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

namespace PlanetRenewLogic {

// What becomes of a body; empty for most.
struct Renewal : TypedRecord {
    using TypedRecord::TypedRecord;

    bool hot() const { return text("phase") == "hot"; }                     // the comet has struck
    double hit_at() const { return real("hit_at"); }
    double cool_at() const { return real("cool_at"); }
    double flown() const;                              // by the comet: 0 to 1
};
Renewal renewal(const Body& body);
int64_t era(const Body& body);                         // how often it has become another world
Text visual_id(const Body& body);                      // draw it as this

bool eligible(Place at);
List zone_pool(Place at);
Text pick_new_type(Place at, int64_t era = 0);

bool start_impact(Place at);
Record evacuate(const Text& colony);                   // what was refunded
void process();

}
