// The worlds where a landing is worth while: what is known of each, and what its operations have won.
// Owner of the section `surface_campaign`.
#pragma once
#include "base/values.h"

namespace Worlds {

Record describe(int64_t system, int64_t body);         // the dossier; empty when the body offers no operation
Record visible_planet(int64_t system, int64_t body);   // the dossier, when the system map may mark the body
int64_t available_planet(int64_t system);              // the body to offer first; -1 when there is none

}
