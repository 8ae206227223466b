// Time passes and somebody plays, without a display: for long simulations.
#pragma once
#include "base/random.h"

// The wall clock must be pretended. The economy is settled at each step, as the shell does it every five seconds.
void let_time_pass(double seconds, double step = 60);

// Every hour a player who wants everything starts whatever he is allowed to, in an order of his own.
void play_eagerly(double days, int64_t player_seed, double step = 60);
