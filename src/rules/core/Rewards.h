// Rewards that the player takes: of the day, of the week, of a chapter, of a mission. Whoever pays one in another way
// says so here.
#pragma once
#include "base/signal.h"
#include "base/values.h"

namespace Rewards {

extern Signal<> claimed;

void pay(const Record& reward);            // {resources, science, materials, items}, each of them optional

}
