// No missions; their flags are kept.
#include "rules/missions/MissionLogic.h"

#include "rules/core/Sim.h"

namespace MissionLogic {

// Creates the missions section on demand and fills in what it lacks, so the flag functions can go
// through it without a separate setup step. With an empty state it returns an empty Record and
// creates nothing.
Record ensure() {
    if (Sim::state().empty()) return {};

    Record missions = Sim::state().ensure_record("missions");
    missions.ensure_list("done");
    missions.ensure_record("flags");
    // Set only when the key is absent; without the test each call would put a stored step of 3
    // back to 0.
    if (!missions.has("step")) missions.set("step", 0);
    if (!missions.has("active")) missions.set("active", "");
    return missions;
}

Record active_mission() { return {}; }
Record active_step() { return {}; }
// The total is 0, so a caller working out step / total must test for zero first.
Record progress() { return {{"step", 0}, {"total", 0}}; }

void set_flag(const Text& name, bool value) {
    // Before the simulation has started the flag is dropped, not held back for later.
    if (Sim::started()) ensure().record("flags").set(name, value);
}

// Reading goes through ensure() too, so a mere query can add the missions section to a state that
// has none.
bool has_flag(const Text& name) { return ensure().record("flags").flag(name); }

}
