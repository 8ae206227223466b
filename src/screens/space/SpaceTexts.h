// Why something cannot be built in space or on a moon, and what a departure would cost.
#pragma once
#include "kit/Refusals.h"
#include "rules/core/Clock.h"
#include "rules/core/places.h"
#include "rules/vessa/VessaFleetLogic.h"

namespace SpaceTexts {

Text progress(const char* key, const Clock::Task& task);               // of a text with {pct} and {time}
Text lost_by_leaving();                                                // what the Vessa would leave unfinished, as the end of a question
Text lost_by_leaving(const VessaFleetLogic::Vessa& sister);

Destination to_building(Place colony, const Text& id);                 // what has to grow there, or the site of what is missing
Refusal station_refusal(const Text& code, const Text& id, int64_t system);   // also of the half ring
Refusal moon_refusal(const Text& code, const Text& id, Place at);
Refusal orbital_refusal(const Text& code, int64_t level);  // of the next level of a station above a world
Refusal harvest_refusal(const Text& code);
Refusal arc_refusal(const Text& code, int64_t system);    // of collectors around a star

}
