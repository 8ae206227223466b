#include "rules/missions/MissionLogic.h"

#include "base/table.h"
#include "base/text.h"
#include "rules/core/Sim.h"

#include <algorithm>

namespace MissionLogic {

Signal<Text, int64_t> step_changed;

namespace {

Mission read_mission(const Record& row) {
    Mission mission = {row.text("id"), row.text("name_key"), row.text("next"), {}};
    for (Record step : row.list("steps"))
        mission.steps.push_back({step.text("title_key"), step.text("text_key"), step.text("hint_key"), step.text("speaker"),
                                 step.record("condition"), step.record("reward")});
    return mission;
}

Member read_member(const Record& row) {
    Member member = {row.text("id"), row.text("name_key"), row.text("role_key"), row.text("direction"), {}};
    for (Record remark : row.list("barks")) member.remarks.set(remark.text("event"), remark.text("key"));
    return member;
}

Catalogue crew_file("data/crew.json");
Table<Member> members(crew_file, "crew", read_member);
Table<Mission> missions(catalogue(), "missions", read_mission);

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

const std::vector<Mission>& all_missions() { return missions.all(); }

const Mission& mission(const Text& id) { return missions.find(id); }

const std::vector<Member>& roster() { return members.all(); }

const Member& crew(const Text& id) { return members.find(id); }


Record ensure() {
    if (Sim::state().empty()) return {};

    Record section = Sim::state().ensure_record("missions");
    List done = section.ensure_list("done");
    section.ensure_record("flags");
    if (!section.has("step")) section.set("step", 0);
    if (!section.has("active")) section.set("active", "");
    if (section.text("active").empty() && !mission(START_MISSION).empty() && !done.has(START_MISSION)) {
        section.set("active", START_MISSION);
        section.set("step", 0);
    }
    return section;
}

const Mission& active_mission() { return mission(ensure().text("active")); }

Step active_step() {
    const size_t step = size_t(std::max<int64_t>(ensure().whole("step"), 0));
    const Mission& mission = active_mission();
    return step < mission.steps.size() ? mission.steps[step] : Step();
}

Progress progress() {
    int64_t total = int64_t(active_mission().steps.size());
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
