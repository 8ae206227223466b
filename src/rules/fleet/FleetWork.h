// What the shipyard, the docks and the settlement of the fleet share among themselves.
#pragma once
#include "rules/core/Clock.h"
#include "rules/fleet/FleetLogic.h"

namespace FleetLogic {

constexpr const char* REPAIR_KIND = "fleet_repair";

Clock::Task next_done(const Record& orders, const Text& id);   // of the tasks that are kept for that ship
void repair_for_free(int64_t minutes);                 // forge ships at work

}
