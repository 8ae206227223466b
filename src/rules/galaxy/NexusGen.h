// Layouts of the systems that hold the Nexus or a fortress.
#pragma once
#include "base/values.h"

namespace NexusGen {

// `site` as NexusLogic::at_system gives it. New system contents, not stored.
Record generate(int64_t seed, int64_t index, const Record& site, const Text& name, const Text& star_id);

}
