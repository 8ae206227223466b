// Which ship the fleet could use next, and what for.
#pragma once
#include "base/values.h"

namespace FleetAdvice {

enum class Why : unsigned char { Nothing, FirstOfRole, ThinLine };

struct Advice {
    Text ship;
    Why why = Why::Nothing;
};

Advice next_ship();
Text best_of(const Text& role);                        // the strongest that can be paid for, else the cheapest; "" for none

}
