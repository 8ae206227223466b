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

// What can start, else what lacks only means.
static Text idle_in(const Text& branch) {
    Text waiting;
    for (Record node : nodes_of(branch)) {
        Text id = node.text("id");
        if (is_done(id) || !revealed(id) || !task_of(id).empty()) continue;

        Text code = check_start(id);
        if (code.empty()) return id;
        if (TechFacts::only_short(code) && waiting.empty()) waiting = id;
    }
    return waiting;
}

Text ResearchGoal::tech_in(const Text& branch) {
    for (Record node : nodes_of(branch))
        if (!task_of(node.text("id")).empty()) return node.text("id");
    return idle_in(branch);
}

// For a free place.
ResearchGoal ResearchGoal::next() {
    if (const Text wanted = MissionAim::wanted_tech(); !wanted.empty() && ResearchLogic::task_of(wanted).empty())
        return {node(wanted).text("branch"), wanted};

    Text second_best;
    for (Text branch : branches()) {
        BranchStats stats = BranchStats::of(branch);
        if (stats.affordable > 0) return {branch, idle_in(branch)};
        if (stats.available > 0 && second_best.empty()) second_best = branch;
    }
    if (const Text further = MissionAim::idle_research(); !further.empty()) return {ResearchLogic::node(further).text("branch"), further};
    if (!second_best.empty()) return {second_best, idle_in(second_best)};
    return {branches().at(0).text(), {}};
}
