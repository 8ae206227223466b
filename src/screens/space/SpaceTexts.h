// Amounts, prices and refusals of what is built in space and on moons.
#pragma once
#include "base/values.h"

namespace space_texts {

Text num(double amount);                               // "7", "7.5", "12.3k"
Text cost(const Record& cost);                         // "300 metal · 5 water"
Text station_refusal(const Text& code, const Text& id, int64_t system);
Text moon_refusal(const Text& code, const Text& id);
Text orbital_refusal(const Text& code, int64_t level);  // of the next level of a station above a world
Text arc_refusal(const Text& code, int64_t system);    // of collectors around a star

}
