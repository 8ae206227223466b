#include "rules/colony/ColonyLogic.h"

#include "rules/core/Sim.h"

#include <algorithm>

namespace ColonyLogic {

namespace {

const Record HIRE_COST = {{"water", 20}, {"metal", 20}};
const Record CYBORG_HIRE_COST = {{"metal", 40}};

}


Text check_hire(const Text& key) {
    if (!colony(key).has_settlement()) return "no_settlement";

    const Stats now = stats(key);
    if (now.pop + HIRE_BATCH > std::min(now.pop_cap, now.life_cap)) return "full";
    return Sim::can_afford(hire_cost(key)) ? "" : "resources";
}

Record hire_cost(const Text& key) { return auto_mode(key) == Mode::Cyborg ? CYBORG_HIRE_COST : HIRE_COST; }

bool hire(const Text& key) {
    if (!check_hire(key).empty() || !Sim::spend(hire_cost(key))) return false;

    SavedColony colony = get_colony(key);
    colony.set("pop", colony.pop() + HIRE_BATCH);
    colony.add("hired", HIRE_BATCH);
    Sim::state_changed("colonies");
    return true;
}

}
