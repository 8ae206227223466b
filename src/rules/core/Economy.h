// The periodic work of the whole game, in one fixed order: what fell due is settled, income is paid, threats move on.
// The shell calls it by its timers, tests and long simulations by themselves.
#pragma once
#include "base/signal.h"
#include "base/values.h"

#include <optional>

namespace Economy {

constexpr double TICK_SECONDS = 5;
constexpr double STATISTICS_SECONDS = 60;

// Moments of the tick at which the shell has something to show. Not while a time away is lived through.
extern Signal<> encounters_due;            // an encounter or a first contact may be waiting
extern Signal<> journal_due;               // there may be new finds
extern Signal<bool> power_checked;         // true: the energy has run out

void tick();
int64_t running_tick();                    // its number; 0 between ticks
List advance_statistics();                 // the achievements that reached a new tier

// What many owners ask for during a tick and none of them changes much: made once a tick, between ticks each time.
template <class T> class OncePerTick {
public:
    template <class Make> const T& get(Make make) {
        if (!value_ || running_tick() == 0 || running_tick() != made_in_) value_.emplace(make());
        made_in_ = running_tick();
        return *value_;
    }

private:
    std::optional<T> value_;
    int64_t made_in_ = 0;
};

}
