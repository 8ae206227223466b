#include "rules/missions/MissionLogic.h"

#include "base/rows.h"
#include "base/text.h"
#include "rules/core/Sim.h"

#include <algorithm>

namespace MissionLogic {

Signal<Text, int64_t> step_changed;

namespace {

Catalogue crew_file("data/crew.json");
Rows crew_rows(crew_file, "crew");
Rows missions(catalogue(), "missions");

// "ack_first_base_0"
Text step_flag(const char* what) {
    Record section = ensure();
    return fmt("%s_%s_%d", what, section.text("active"), section.whole("step"));
}

Text seen_flag() { return step_flag("seen"); }

}


Catalogue& catalogue() {
    static Catalogue file("data/missions.json");
    return file;
}

List all_missions() { return missions.all(); }

Record mission(const Text& id) { return missions.find(id); }

List roster() { return crew_rows.all(); }

Record crew(const Text& id) { return crew_rows.find(id); }


Record ensure() {
    if (Sim::state().empty()) return {};

    Record section = Sim::state().ensure_record("missions");
    List done = section.ensure_list("done");
    section.ensure_record("flags");
    if (!section.has("step")) section.set("step", 0);
    if (!section.has("active")) section.set("active", "");
    if (section.text("active").empty() && missions.has(START_MISSION) && !done.has(START_MISSION)) {
        section.set("active", START_MISSION);
        section.set("step", 0);
    }
    return section;
}

Record active_mission() { return mission(ensure().text("active")); }

Record active_step() { return active_mission().list("steps").at(ensure().whole("step")); }

Progress progress() {
    int64_t total = int64_t(active_mission().list("steps").size());
    return {std::min(ensure().whole("step") + 1, total), total};
}

bool is_done(const Text& id) { return ensure().list("done").has(id); }


void set_flag(const Text& name, bool value) {
    if (Sim::started()) ensure().record("flags").set(name, value);
}

bool has_flag(const Text& name) { return ensure().record("flags").flag(name); }

void ack() {
    if (!active_step().empty()) set_flag(step_flag("ack"));
}

void mark_seen() {
    if (!active_step().empty()) set_flag(seen_flag());
}

bool is_seen() { return has_flag(seen_flag()); }

}
