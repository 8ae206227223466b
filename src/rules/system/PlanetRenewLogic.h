// A mined-out colony planet is struck by a comet, glows for half a day and is reborn as another world.
// Keeps its state in the body: `renew` while it lasts, `renew_era` afterwards.
#pragma once
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

namespace PlanetRenewLogic {

// What becomes of a body; empty for most.
struct Renewal : TypedRecord {
    using TypedRecord::TypedRecord;

    bool is_hot() const { return text("phase") == "hot"; }                  // the comet has struck
    bool is_incoming() const { return !empty() && !is_hot(); }
    double hit_at() const { return real("hit_at"); }
    double cool_at() const { return real("cool_at"); }
    double incoming_progress() const;                  // 0 to 1
    double since_hit() const;                          // seconds; 1e9 when there is no impact to draw
    double cool_left() const;                          // seconds; 0 unless it is hot
};
Renewal renew_of(const Body& body);
bool is_renewing(const Body& body);
int64_t era(const Body& body);                         // how often it has become another world
Text visual_id(const Body& body);                      // draw it as this

bool eligible(Place at);
List zone_pool(Place at);
Text pick_new_type(Place at, int64_t era = 0);

bool start_impact(Place at);
Record evacuate(Place at);                             // what was refunded
void process();

void debug_force(Place at, const Text& phase, double fraction = 0.5);

}
