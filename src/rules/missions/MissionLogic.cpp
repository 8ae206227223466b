#include "rules/missions/MissionLogic.h"

#include "base/table.h"
#include "base/text.h"
#include "rules/core/Sim.h"

#include <algorithm>

namespace MissionLogic {

Signal<Text, int64_t> step_changed;

namespace {

constexpr int MOST_AT_ONCE = 20;           // steps that a game far ahead of its missions finishes in one go

Mission read_mission(const Record& row) {
    Mission mission = {row.text("id"), row.text("name_key"), row.text("next"), {}};
    for (Record step : row.list("steps"))
        mission.steps.push_back({step.text("title_key"), step.text("text_key"), step.text("hint_key"), step.text("speaker"),
                                 step.record("condition"), Reward::of(step.record("reward"))});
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

void go_on_after(const Mission& finished) {
    Record section = ensure();
    List done = section.list("done");
    if (!done.has(finished.id)) done.append(finished.id);

    const bool goes_on = !done.has(finished.next) && !mission(finished.next).empty();
    section.set("active", goes_on ? finished.next : Text());
    section.set("step", 0);
}

void finish_step() {
    Record section = ensure();
    const Mission current = active_mission();
    const Step step = active_step();
    int64_t number = section.whole("step") + 1;
    bool complete = number == int64_t(current.steps.size());
    step.reward.claim();
    Sim::log_event("log.mission_step", {{"mission", current.id},
                                        {"step", number},
                                        {"title_tr", step.title_key},
                                        {"mission_complete", complete}});
    section.set("step", number);
    if (complete) go_on_after(current);
    step_changed(section.text("active"), section.whole("step"));
    Sim::state_changed("missions");
}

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


void set_flag(const Text& name) {
    if (Sim::started()) ensure().record("flags").set(name, true);
}

bool has_flag(const Text& name) { return ensure().record("flags").flag(name); }

Text step_flag(const char* what) {
    Record section = ensure();
    return fmt("%s_%s_%d", what, section.text("active"), section.whole("step"));
}

void ack() {
    if (!active_step().empty()) set_flag(step_flag("ack"));
}

void mark_seen() {
    if (!active_step().empty()) set_flag(step_flag("seen"));
}

bool is_seen() { return has_flag(step_flag("seen")); }


// Rewards announce themselves at once, and whoever listens may ask again: the step is paid only once.
bool evaluate() {
    static bool running = false;
    if (running || ensure().empty()) return false;

    running = true;
    int finished = 0;
    while (finished < MOST_AT_ONCE && check_condition(active_step().condition)) {
        finish_step();
        ++finished;
    }
    running = false;
    return finished > 0;
}

}
