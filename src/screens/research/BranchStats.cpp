#include "screens/research/BranchStats.h"

#include "rules/research/ResearchLogic.h"

using namespace ResearchLogic;

BranchStats BranchStats::of(const Text& branch) {
    BranchStats stats;
    for (const Tech& tech : nodes_of(branch)) {
        const Text& id = tech.id;
        ++stats.total;
        if (is_done(id)) {
            ++stats.done;
            if (!repeatable(id) || at_max_level(id)) continue;
            ++stats.remaining;
        }
        if (Clock::Task task = task_of(id); !task.empty()) {
            stats.tasks.append(task);
            continue;
        }
        if (!check_open(id).empty()) continue;

        const Text code = check_start(id);
        ++stats.available;
        if (code.empty()) ++stats.affordable;
        else if (stats.blocked.empty() || code == "slots") stats.blocked = code;
    }
    return stats;
}

// What can start, new techs before further levels, else what lacks only means.
static Text idle_in(const Text& branch) {
    Text further, waiting;
    for (const Tech& tech : nodes_of(branch)) {
        const Text& id = tech.id;
        if (!check_open(id).empty() || !task_of(id).empty()) continue;

        Text code = check_start(id);
        if (code.empty() && !is_done(id)) return id;
        if (code.empty() && further.empty()) further = id;
        if (!is_done(id) && waiting.empty()) waiting = id;
    }
    return further.empty() ? waiting : further;
}

Text ResearchGoal::tech_in(const Text& branch) {
    for (const Tech& tech : nodes_of(branch))
        if (!task_of(tech.id).empty()) return tech.id;
    return idle_in(branch);
}

// Something new before the tenth crate.
ResearchGoal ResearchGoal::next() {
    ResearchGoal further, waiting;
    for (Text branch : branches()) {
        const BranchStats stats = BranchStats::of(branch);
        const ResearchGoal goal = {branch, idle_in(branch)};
        if (stats.affordable > 0 && !is_done(goal.tech)) return goal;
        if (stats.affordable > 0 && further.section.empty()) further = goal;
        if (stats.available > 0 && waiting.section.empty()) waiting = goal;
    }
    if (!further.section.empty()) return further;
    return waiting.section.empty() ? ResearchGoal{branches().at(0).text(), {}} : waiting;
}
