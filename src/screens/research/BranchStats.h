// How far a branch of the tech tree is, and which of its techs to look at first.
#pragma once
#include "base/text.h"

struct BranchStats {
    int64_t done = 0, total = 0, affordable = 0, available = 0;   // available: known how, though something may be short
    int64_t remaining = 0;                             // finished techs that can be researched further
    Text blocked;                                      // what stands in the way of the available ones
    List tasks;

    static BranchStats of(const Text& branch);
    bool complete() const { return total > 0 && done >= total && remaining == 0; }
};

struct ResearchGoal {
    Text section, tech;                                // the tech may be empty

    static Text tech_in(const Text& branch);
    static ResearchGoal next();                        // for a free place
};
