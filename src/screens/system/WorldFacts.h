// Short texts about stars and worlds for the system screen.
#pragma once
#include "base/values.h"

namespace world_facts {

Text star_name(const Record& system);
Text au(double distance);                              // "0.72", "12.3"
Text resource_name(const Text& group);                 // of a body's riches
Text resource_icon(const Text& group);                 // "" for none
Text hazard_name(const Text& id);
Text hazard_icon(const Text& id);

}
