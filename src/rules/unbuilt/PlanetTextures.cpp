// Not built yet: answers as if there were none.
#include "rules/body/PlanetTextures.h"

namespace PlanetTextures {

// Starts empty, and calling an empty std::function throws std::bad_function_call, so test it
// before use.
std::function<bool(const Text&)> withdrawn;
List sets_for_type(const Text&) { return {}; }
List candidates(const Text&) { return {}; }
Record pick(const Text&, int64_t, const Text&) { return {}; }
Record render_pick(const Text&, int64_t, const Text&) { return {}; }
Text known_id(const Record&, const Text&) { return {}; }
// The two overloads share no code; a rule added to one does not reach callers of the other.
Text assigned_id(Record, const Text&) { return {}; }
Text assigned_id(Record, const Text&, int64_t) { return {}; }
Text system_id(const List&, int64_t, const Text&) { return {}; }
Picture picture(const Text&) { return {}; }

}
