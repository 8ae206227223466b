// Time passes and somebody plays, without a display: for long simulations.
#pragma once
#include "base/clock.h"
#include "base/random.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"

// The game as it is now, to which a test comes back after having tried something.
class Moment {
public:
    void come_back_after(double seconds = 0) const;    // as if the game had been closed here

    Record state = Sim::state().copy();

private:
    Record clock_ = Clock::to_dict();
    double at_ = wall::now();
};

// The wall clock must be pretended. The economy is settled at each step, as the shell does it every five seconds.
void let_time_pass(double seconds, double step = 60);

// The game is closed meanwhile.
void be_away(double seconds);

// Starts whatever is allowed, in an order of his own.
void do_as_one_likes(Random& random);

// Every hour a player who wants everything starts whatever he is allowed to, in an order of his own.
void play_eagerly(double days, int64_t player_seed, double step = 60);
