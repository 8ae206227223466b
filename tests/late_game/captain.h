// A captain who does what the game advises: he heeds the warnings, then takes the recommended step, researches towards
// what is in his way, and settles every world that he may. For long simulations of the economy.
#pragma once
#include "base/values.h"

class Captain {
public:
    void play_through(double seconds);                 // looks in every minute
    void live_until(double base_seconds);              // three visits of a quarter of an hour a day

    int64_t thirsty = 0, dark = 0;                     // times that he found no water, no energy

private:
    void look_in();
    void note_shortages();
};
