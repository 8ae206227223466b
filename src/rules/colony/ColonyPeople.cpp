#include "rules/colony/ColonyLogic.h"

#include "rules/core/Sim.h"

#include <algorithm>

namespace ColonyLogic {

namespace {

const Record HIRE_COST = {{"water", 20}, {"metal", 20}};
const Record CYBORG_HIRE_COST = {{"metal", 40}};

}


Text check_hire(Place at) {
    if (!colony(at).has_settlement()) return "no_settlement";

    const Stats now = stats(at);
    if (now.pop + HIRE_BATCH > std::min(now.pop_cap, now.life_cap)) return "full";
    return Sim::can_afford(hire_cost(at)) ? "" : "resources";
}

Record hire_cost(Place at) { return auto_mode(at) == Mode::Cyborg ? CYBORG_HIRE_COST : HIRE_COST; }

bool hire(Place at) {
    if (!check_hire(at).empty() || !Sim::spend(hire_cost(at))) return false;

    SavedColony colony = get_colony(at);
    colony.set("pop", colony.pop() + HIRE_BATCH);
    colony.add("hired", HIRE_BATCH);
    Sim::state_changed("colonies");
    return true;
}

}
