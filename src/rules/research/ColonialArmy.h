// What research gives to ground troops: unit roles and bonuses in the field.
#pragma once
#include "base/values.h"

namespace ColonialArmy {

bool has_blueprint(const Text& id);
Text tech_of(const Text& role);                        // the research that opens a vehicle of the workshop
List researched_units();                               // role ids
Record field_bonuses();                                // factors by name, each within its bounds

}
