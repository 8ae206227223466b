// The periodic work of the whole game, in one fixed order: what fell due is settled, income is paid, threats move on.
// The shell calls it by its timers, tests and long simulations by themselves.
#pragma once
#include "base/signal.h"
#include "base/values.h"

namespace Economy {

constexpr double TICK_SECONDS = 5;
constexpr double STATISTICS_SECONDS = 60;

// Moments of the tick at which the shell has something to show.
extern Signal<> encounters_due;            // an encounter or a first contact may be waiting
extern Signal<> journal_due;               // there may be new finds
extern Signal<bool> power_checked;         // true: the energy has run out

void tick();
List advance_statistics();                 // the achievements that reached a new tier

}
