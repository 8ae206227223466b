// Income is paid by whole periods since a mark in the saved game; what is left of a period waits in the mark.
#pragma once
#include "base/values.h"

constexpr double MINUTE = 60, HOUR = 3600, DAY = 86400;

// How many periods are due at `now`, at most so many. Moves the mark past them. Beyond the most, time is lost; a mark
// that is missing or ahead of the clock, as after the loss of a clock, begins anew.
int64_t settle(Record owner, Key mark, double now, double period = MINUTE, int64_t most = 1440);

double positive(const Record& amounts, Key except = "");   // what comes in, without what goes out
