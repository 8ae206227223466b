// Bookkeeping behind the roster: counts, veterans and the order in which ships joined. Ids are canonical here.
#pragma once
#include "rules/fleet/FleetLogic.h"

namespace Roster {

using FleetLogic::Ranks, FleetLogic::State;

void change(State state, const Text& id, int64_t by);  // an id without ships leaves the map

// How many ships hold ranks 1, 2 and 3, of all or of the damaged ones. Those of rank 0 follow from the counts.
Ranks veterans(State of, const Text& id);
void set_veterans(State of, const Text& id, const Ranks& ranks);

List order();                                          // one id for every ship owned, the oldest first
void join(const Text& id, int64_t n = 1);              // new ships, the youngest of all
void settle(const Text& id);                           // no state or rank holds more ships than there are

}
