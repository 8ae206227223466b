// A mined-out colony planet is struck by a comet, glows for half a day and is reborn as another world.
// Keeps its state in the body: `renew` while it lasts, `renew_era` afterwards.
#pragma once
#include "base/values.h"

namespace PlanetRenewLogic {

constexpr const char* PHASE_INCOMING = "incoming";
constexpr const char* PHASE_HOT = "hot";
constexpr const char* HOT_VISUAL_ID = "b_lava";

// A body, as the maps ask.
Record renew_of(const Record& body);
bool is_renewing(const Record& body);
bool is_hot(const Record& body);
bool is_incoming(const Record& body);
Text visual_id(const Record& body);                    // draw it as this
double cool_left(const Record& body);
double incoming_progress(const Record& body);
double since_hit(const Record& body);                  // 1e9 when there is no impact to draw

// Rules.
bool eligible(int64_t system, int64_t body);
List zone_pool(int64_t system, int64_t body);
Text pick_new_type(int64_t system, int64_t body, int64_t era = 0);

bool start_impact(int64_t system, int64_t body);
Record evacuate(const Text& colony);                   // what was refunded
void process();

void debug_force(int64_t system, int64_t body, const Text& phase, double fraction = 0.5);

}
