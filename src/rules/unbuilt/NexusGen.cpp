#include "rules/galaxy/NexusGen.h"

// Not built yet.
namespace NexusGen {

Record generate(int64_t, int64_t, const Record&, const Text&, const Text&) { return {}; }

}
