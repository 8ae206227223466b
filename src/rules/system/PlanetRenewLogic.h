// A mined-out colony planet is struck by a comet, glows for half a day and is reborn as another world.
// Keeps its state in the body: `renew` while it lasts, `renew_era` afterwards.
#pragma once
#include "rules/core/places.h"
#include "rules/galaxy/StarSystem.h"

namespace PlanetRenewLogic {

constexpr const char* PHASE_INCOMING = "incoming";
constexpr const char* PHASE_HOT = "hot";
constexpr const char* HOT_VISUAL_ID = "b_lava";

// A body, as the maps ask.
Record renew_of(const Body& body);
bool is_renewing(const Body& body);
bool is_hot(const Body& body);
bool is_incoming(const Body& body);
Text visual_id(const Body& body);                      // draw it as this
double cool_left(const Body& body);
double incoming_progress(const Body& body);
double since_hit(const Body& body);                    // 1e9 when there is no impact to draw

// Rules.
bool eligible(Place at);
List zone_pool(Place at);
Text pick_new_type(Place at, int64_t era = 0);

bool start_impact(Place at);
Record evacuate(const Text& colony);                   // what was refunded
void process();

void debug_force(Place at, const Text& phase, double fraction = 0.5);

}
