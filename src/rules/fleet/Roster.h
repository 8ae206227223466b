// Bookkeeping behind the roster: counts, veterans and the order in which ships joined. Ids are canonical here.
#pragma once
#include "rules/fleet/FleetLogic.h"

namespace Roster {

void change(Record counts, const Text& id, int64_t by);   // an id without ships leaves the map

// `vet` and `vet_dmg` map ids to how many ships hold ranks 1, 2 and 3; those of rank 0 follow from the counts.
FleetLogic::Ranks veterans_in(const Record& lists, const Text& id);
void set_veterans(Record lists, const Text& id, const FleetLogic::Ranks& ranks);

List order();                                          // one id for every ship owned, the oldest first
void join(const Text& id, int64_t n = 1);              // new ships, the youngest of all
void settle(const Text& id);                           // no state or rank holds more ships than there are

}
