#include "rules/research/ResearchLogic.h"

#include "rules/core/Sim.h"

#include "base/numbers.h"
#include "base/table.h"
#include "base/text.h"

#include <algorithm>

namespace ResearchLogic {

namespace {

constexpr int64_t VERSION = 2;
constexpr const char* SINGULARITY = "singularity";
constexpr const char* SINGULARITY_TECH = "cyb_singularity";
constexpr int64_t SINGULARITY_LEVEL = 5;

const List USUAL_GATES = List::of(0, 2, 8, 18, 30);

Tech read_tech(const Record& row) {
    Tech tech = {.id = row.text("id"), .branch = row.text("branch"), .name_key = row.text("name_key"), .desc_key = row.text("desc_key"),
                 .tier = row.whole("tier", 1), .min_day = row.whole("min_day"), .seconds = row.real("seconds"),
                 .cost = row.record("cost"), .effects = row.record("effects"), .needs = row.list("requires"),
                 .secret = row.flag("secret"), .reveal = row.text("reveal"), .blueprint = row.text("blueprint"),
                 .legacy = row.list("legacy")};
    const Record opens = row.record("unlocks");
    tech.unlocks = {opens.list("buildings"), opens.list("ships"), opens.list("vessas"), opens.list("ship_tiers"), opens.whole("nav")};
    if (const Record more = row.record("repeat"); !more.missing()) {
        const Tech::Repeat usual;
        tech.repeat = {more.real("cost_growth", usual.cost_growth), more.real("time_growth", usual.time_growth),
                       more.real("decay", usual.decay)};
    }
    return tech;
}

Table<Tech>& table() {
    static Table<Tech> techs(tree(), "techs", read_tech);
    return techs;
}

// Adds a tech after everything it needs.
void add_with_requires(List done, const Text& id, Record visited) {
    if (done.has(id) || visited.has(id) || node(id).empty()) return;

    visited.set(id, true);
    for (Text needed : node(id).needs) add_with_requires(done, needed, visited);
    done.append(id);
}

List done_from_levels(const Record& levels) {
    List done;
    Record visited;
    for (auto [direction, techs] : tree()().record("legacy")) {
        int64_t level = levels.whole(direction);
        if (direction == SINGULARITY) {
            if (level >= SINGULARITY_LEVEL) add_with_requires(done, SINGULARITY_TECH, visited);
            continue;
        }
        for (Text tech : techs.list())
            if (level-- > 0) add_with_requires(done, tech, visited);
    }
    return done;
}

int64_t count_done(const List& done, const List& techs) {
    int64_t count = 0;
    for (Text tech : techs) count += done.has(tech);
    return count;
}

int64_t level_from(const List& done, const Text& direction) {
    if (direction == SINGULARITY) return done.has(SINGULARITY_TECH) ? SINGULARITY_LEVEL : 0;
    return count_done(done, legacy_list(direction));
}

// A raised level brings the missing techs and takes none away; a lowered one leaves exactly the first techs.
void follow_level(List done, const List& techs, int64_t level, bool raised) {
    int64_t missing = level - count_done(done, techs), at = 0;
    for (Text tech : techs) {
        const bool wanted = raised ? missing > 0 : at++ < level;
        if (wanted && !done.has(tech)) {
            done.append(tech);
            --missing;
        }
        if (!wanted && !raised) done.remove(tech);
    }
}

// The levels and their reference when both were last in step with `done`.
struct InStep {
    Value levels, counted;
};

InStep& in_step() {
    static InStep seen;
    static const OnReset hook([] { seen = {}; });
    return seen;
}

// Others may write `levels`; `done` follows. In a game just loaded a lower level is a damaged one, and takes no tech away.
void sync(const Record& section) {
    const Record levels = section.record("levels"), counted = section.record("lv");
    if (levels.missing() || (in_step().levels == levels && in_step().counted == counted)) return;

    bool differs = counted.missing();
    for (auto [direction, techs] : tree()().record("legacy")) {
        const int64_t before = counted.whole(direction), level = levels.whole(direction, before);
        differs |= !levels.has(direction);
        if (level == before) continue;

        differs = true;
        if (level < before && in_step().levels.kind() == Kind::Nil) continue;
        follow_level(section.list("done"), techs.list(), level, level > before);
    }
    if (differs) recompute(section);
    in_step() = {section.record("levels").shallow_copy(), section.record("lv").shallow_copy()};
}

// A tech as a candidate for the next step: the lowest tier first, then the least science.
struct Step {
    Text id;
    int64_t tier = 0;
    double science = 0;

    bool before(const Step& other) const {
        if (id.empty() || other.id.empty()) return !id.empty();
        return tier != other.tier ? tier < other.tier : science < other.science;
    }
};

Step step_of(const Tech& tech) { return {tech.id, tech.tier, tech.cost.real("science")}; }

bool can_follow(const Tech& tech, const List& running) {
    return !running.has(tech.id) && missing_requires(tech.id).empty() && tier_gate(tech.tier) <= done_count();
}

// The target and all it still needs.
List open_path(const Text& target) {
    List path;
    std::vector<Text> stack{target};
    while (!stack.empty()) {
        Text id = stack.back();
        stack.pop_back();
        if (path.has(id) || is_done(id)) continue;

        path.append(id);
        for (Text needed : node(id).needs) stack.push_back(needed);
    }
    return path;
}

Text step_towards(const Text& target, const List& running) {
    Step best;
    for (Text id : open_path(target)) {
        Step step = step_of(node(id));
        if (can_follow(node(id), running) && revealed(id) && step.before(best)) best = step;
    }
    return best.id;
}

Text filler(const List& excluded_branches, const List& running) {
    Step best;
    for (const Tech& tech : techs()) {
        if (excluded_branches.has(tech.branch) || is_done(tech.id)) continue;
        if (tech.secret || tech.min_day > 0 || !can_follow(tech, running)) continue;
        if (step_of(tech).before(best)) best = step_of(tech);
    }
    return best.id;
}

}


Catalogue& tree() {
    static Catalogue file("data/tech_tree.json");
    return file;
}

const std::vector<Tech>& techs() { return table().all(); }

List branches() { return tree()().list("branches"); }

const Tech& node(const Text& id) { return table().find(id); }

std::vector<Tech> nodes_of(const Text& branch) {
    std::vector<Tech> nodes;
    for (const Tech& tech : techs())
        if (tech.branch == branch) nodes.push_back(tech);
    std::stable_sort(nodes.begin(), nodes.end(), [](const Tech& a, const Tech& b) { return a.tier < b.tier; });
    return nodes;
}

int64_t tier_gate(int64_t tier) {
    const List given = tree()().list("tier_gate"), gates = given.empty() ? USUAL_GATES : given;
    return gates.at(clamp<int64_t>(tier - 1, 0, int64_t(gates.size()) - 1)).whole();
}

int64_t base_slots() { return tree()().whole("base_slots", 2); }

int64_t max_slots() { return tree()().whole("max_slots", 5); }

bool Tech::has_unlocks() const {
    const auto& [buildings, ships, vessas, ship_tiers, nav] = unlocks;
    return nav != 0 || !(buildings.empty() && ships.empty() && vessas.empty() && ship_tiers.empty());
}

List legacy_list(const Text& direction) { return tree()().record("legacy").list(direction); }


Record data() {
    Record section = Sim::state().record("research");
    if (section.missing()) return section;

    if (section.whole("v") < VERSION) migrate(Sim::state());
    section.ensure_list("done");
    sync(section);
    return section;
}

void migrate(const Record& state) {
    Record section = state.record("research");
    if (section.missing() || section.whole("v") >= VERSION) return;

    List done;                                         // a list that is there counts, as far as it names techs
    for (const Value& id : section.list("done"))
        if (!node(id.text()).empty()) done.append(id);
    for (const Value& id : done_from_levels(section.ensure_record("levels")))
        if (!done.has(id)) done.append(id);
    section.set("done", done);
    section.ensure_list("queue");
    section.set("v", VERSION);
    recompute(section);
}

void recompute(const Record& of) {
    Record section = of, levels = section.ensure_record("levels"), counted;
    for (auto [direction, techs] : tree()().record("legacy")) {
        int64_t level = level_from(section.list("done"), direction);
        levels.set(direction, level);
        counted.set(direction, level);
    }
    section.set("lv", counted);
}

List finished() { return data().list("done"); }

bool is_done(const Text& id) { return finished().has(id); }

int64_t done_count() { return int64_t(finished().size()); }

int64_t day() { return Clock::day() + 1; }

int64_t legacy_level(const Text& direction) {
    if (direction != ALL_DIRECTIONS) return level_from(finished(), direction);

    int64_t levels = 0;
    for (const char* one : Sim::DIRECTIONS) levels += legacy_level(one);
    return levels;
}

static Text nearest_level() {
    Text nearest;
    for (const char* direction : Sim::DIRECTIONS) {
        const Text next = legacy_next(direction);
        if (!next.empty() && (nearest.empty() || node(next).tier < node(nearest).tier)) nearest = next;
    }
    return nearest;
}

Text legacy_next(const Text& direction) {
    if (direction == SINGULARITY) return {};
    if (direction == ALL_DIRECTIONS) return nearest_level();

    const List done = finished();
    for (Text tech : legacy_list(direction))
        if (!done.has(tech)) return tech;
    return {};
}

Legacy legacy_of(const Text& id) {
    for (Text entry : node(id).legacy) {
        const std::vector<Text> parts = text::split(entry, ":");
        int64_t level = 0;
        if (parts.size() == 2 && parts[0] != SINGULARITY && text::read_whole(parts[1], level)) return {parts[0], level};
    }
    return {};
}

Text plan_for(const Text& target, const List& excluded_filler_branches) {
    if (target.empty() || is_done(target)) return {};

    List running = running_ids();
    Text step = step_towards(target, running);
    return step.empty() ? filler(excluded_filler_branches, running) : step;
}

}
