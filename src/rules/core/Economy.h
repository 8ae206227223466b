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
int64_t running_tick();                    // its number, or that of a look; 0 between them
int64_t running_look();                    // 0 in a tick, too
List advance_statistics();                 // the achievements that reached a new tier

// For whoever asks a lot and changes nothing, as a view that shows the game anew: as long as this lives, sums over all colonies
// are worked out once. With any change that is announced (`Sim::state_changed`, `resources_changed`) and whenever time passes
// they are forgotten at once, and who asks next gets new ones.
class Look {
public:
    Look();
    ~Look();
    Look(const Look&) = delete;
};

template <class T, int64_t (*running)()> class Once {
public:
    template <class Make> const T& get(Make make) {
        const int64_t now = running();
        if (!value_ || now == 0 || now != made_in_) value_.emplace(make());
        made_in_ = now;
        return *value_;
    }

private:
    std::optional<T> value_;
    int64_t made_in_ = 0;
};

template <class T> using OncePerLook = Once<T, running_look>;          // between looks made each time
template <class T> using OncePerTick = Once<T, running_tick>;          // also what changes during a tick, but not much

}
