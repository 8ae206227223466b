#include "screens/research/BranchStats.h"

#include "rules/missions/MissionAim.h"
#include "rules/research/ResearchLogic.h"
#include "screens/research/TechFacts.h"

using namespace ResearchLogic;

BranchStats BranchStats::of(const Text& branch) {
    BranchStats stats;
    for (Record node : nodes_of(branch)) {
        Text id = node.text("id");
        ++stats.total;
        if (is_done(id)) {
            ++stats.done;
            if (!repeatable(id) || at_max_level(id)) continue;
            ++stats.remaining;
        }
        if (Record task = task_of(id); !task.empty()) {
            stats.tasks.append(task);
            continue;
        }
        if (!revealed(id)) continue;

        Text code = check_start(id);
        if (code.empty()) ++(is_done(id) ? stats.further : stats.affordable);
        if (!is_done(id) && (code.empty() || TechFacts::only_short(code))) ++stats.available;
        if (TechFacts::only_short(code) && (stats.blocked.empty() || code == "slots")) stats.blocked = code;
    }
    return stats;
}

// What runs, else what can start, else what lacks only means.
Text ResearchGoal::tech_in(const Text& branch) {
    Text startable, waiting;
    for (Record node : nodes_of(branch)) {
        Text id = node.text("id");
        if (!task_of(id).empty()) return id;
        if (is_done(id) || !revealed(id)) continue;

        Text code = check_start(id);
        if (code.empty() && startable.empty()) startable = id;
        if (TechFacts::only_short(code) && waiting.empty()) waiting = id;
    }
    return startable.empty() ? waiting : startable;
}

ResearchGoal ResearchGoal::next() {
    if (const Text wanted = MissionAim::wanted_tech(); !wanted.empty() && ResearchLogic::task_of(wanted).empty())
        return {node(wanted).text("branch"), wanted};

    Text second_best;
    for (Text branch : branches()) {
        BranchStats stats = BranchStats::of(branch);
        if (stats.affordable > 0) return {branch, tech_in(branch)};
        if (stats.available > 0 && second_best.empty()) second_best = branch;
    }
    if (!second_best.empty()) return {second_best, tech_in(second_best)};
    return {branches().at(0).text(), {}};
}
