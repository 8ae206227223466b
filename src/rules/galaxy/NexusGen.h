// Layouts of the systems that hold the Nexus or a fortress.
#pragma once
#include "base/values.h"

namespace NexusGen {

// The contents of a new system, not stored.
Record generate(int64_t seed, int64_t index, const Text& site, const Text& name, const Text& star_id);

}
