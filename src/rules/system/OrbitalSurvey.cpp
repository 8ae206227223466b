#include "rules/system/OrbitalSurvey.h"

#include "rules/core/Orders.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/SurveyLogic.h"
#include "rules/vessa/VessaOrbit.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>

namespace OrbitalSurvey {

namespace {

constexpr double ENERGY_PER_LEVEL = 15, SECONDS_PER_LEVEL = 120;

Entry make_entry(Place at) {
    if (!section().has(at.key()))
        section().set(at.key(), Record{{"level", 0},
                                       {"levels", Record()},
                                       {"prev", Record()},
                                       {"task", 0},
                                       {"pending", Record()},
                                       {"runs", 0}});
    return get_entry(at);
}

bool is_world(const Body& body) { return !body.empty() && !body.is_belt(); }

// A report only ever grows.
bool would_grow(const Entry& entry, const Record& levels, int64_t level) {
    for (Text section : sections())
        if (levels.whole(section) > entry.levels().whole(section)) return true;
    return level > entry.level();
}

void raise(Entry entry, const Record& levels, int64_t level) {
    Record before = entry.levels(), after;
    for (Text section : sections()) after.set(section, std::max(before.whole(section), levels.whole(section)));
    entry.set("prev", before);
    entry.set("levels", after);
    entry.set("level", std::max(entry.level(), level));
    entry.add("runs", 1);
}

void file_report(Place at) {
    Entry known = get_entry(at);
    const Record pending = known.record("pending");
    if (pending.empty()) return;

    raise(known, pending, known.whole("pending_level", 1));
    known.set("pending", Record());
    known.set("pending_level", 0);
    Sim::log_event("log.survey_orbit", {{"name", SystemGen::body(at).name()}, {"level", known.level()}});
    Sim::state_changed("orbital_surveys");
}

void finish(const Orders::Done& done) { file_report(Place::of(done.at[0])); }

const Orders orders({KIND}, "orbital_surveys.*.task", finish);

Record current_levels() {
    Record levels;
    for (Text section : sections()) levels.set(section, section_level(section));
    return levels;
}

}


const List& sections() {
    static const List ALL = List::of("general", "physical", "atmosphere", "resources", "life", "hazards", "anomalies");
    return ALL;
}


Record section() { return Sim::started() ? Sim::state().ensure_record("orbital_surveys") : Record(); }

Entry get_entry(Place at) { return Sim::state().record("orbital_surveys").record(at.key()); }


int64_t current_level() { return clamp<int64_t>(1 + Sim::research_level("planets"), 1, MAX_LEVEL); }

// Two sections have a science of their own.
int64_t section_level(const Text& section) {
    bool helped = section == "resources" || section == "life";
    return clamp<int64_t>(current_level() + (helped ? Sim::research_level(section) / 2 : 0), 1, MAX_LEVEL);
}

bool has_report(Place at) { return report_level(at) > 0; }

int64_t report_level(Place at) { return get_entry(at).level(); }

int64_t stored_level(Place at, const Text& section) { return get_entry(at).levels().whole(section); }

bool can_refine(Place at) {
    if (!has_report(at)) return false;
    for (Text section : sections())
        if (section_level(section) > stored_level(at, section)) return true;
    return false;
}


Record cost() { return {{"energy", ENERGY_PER_LEVEL * double(current_level())}}; }

double seconds() { return nearest(SECONDS_PER_LEVEL * double(current_level()) * SurveyLogic::time_factor(KIND)); }

Text check(Place at) {
    if (!Sim::started()) return "no_game";
    Body body = SystemGen::body(at);
    if (body.empty()) return "no_body";
    if (body.devoured() || body.flag("devouring")) return "destroyed";
    if (!is_world(body)) return "not_planet";
    if (!body.scanned() && !SystemGen::ensure(at.system).scanned()) return "not_scanned";
    if (!active_task(at).empty()) return "busy";
    if (has_report(at) && !can_refine(at)) return "no_new";
    if (!VessaOrbit::is_orbiting(at)) return "no_orbit";
    return Sim::can_afford(cost()) ? "" : "resources";
}

// What research reaches now is what the report will hold.
Clock::Task start(Place at) {
    if (!check(at).empty() || !Sim::spend(cost())) return {};

    const Record levels = current_levels();
    make_entry(at);
    Clock::Task task = orders.begin({KIND, seconds(), {{"key", at.key()}, {"levels", levels.copy()}, {"level", current_level()}}},
                               Record{{"pending", levels}, {"pending_level", current_level()}}, {at.key()});
    Sim::state_changed("orbital_surveys");
    return task;
}

Clock::Task active_task(Place at) { return orders.running({at.key()}); }

double progress(Place at) {
    const Clock::Task task = active_task(at);
    return task.empty() ? 0 : Clock::task_progress(task);
}

int64_t grant_capped(Place at, int64_t cap) {
    if (!Sim::started() || !is_world(SystemGen::body(at))) return report_level(at);

    Record capped;
    for (auto [section, level] : current_levels()) capped.set(section, std::min(level.whole(), cap));
    Entry entry = make_entry(at);
    int64_t level = std::min(current_level(), cap);
    if (would_grow(entry, capped, level)) {
        raise(entry, capped, level);
        Sim::state_changed("orbital_surveys");
    }
    return report_level(at);
}

void debug_complete(Place at) {
    Entry entry = make_entry(at);
    entry.set("pending", current_levels());
    entry.set("pending_level", current_level());
    file_report(at);
}

}
