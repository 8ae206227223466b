// How long a group of ships flies from the mothership to something in the same system.
#pragma once
#include "base/values.h"

namespace SystemFlight {

double seconds(const Record& group, double orbit_au);

}
