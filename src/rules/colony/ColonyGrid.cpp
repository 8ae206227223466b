#include "rules/colony/ColonyLogic.h"

#include "rules/materials/MaterialsLogic.h"
#include "rules/shop/ShopLogic.h"

#include "base/numbers.h"

#include <algorithm>

namespace ColonyLogic {

const List SECTORS = List::of("industrial", "residential", "port", "energy");

namespace {

// By command level.
constexpr std::array<int64_t, MAX_CC> AREA_BY_LEVEL = {9, 16, 24, 30, 36};
constexpr std::array<int64_t, MAX_CC> SLOTS_BY_LEVEL = {2, 2, 3, 3, 4};

const Record SECTOR_BY_ID = {{CC_ID, "industrial"}, {"alloy_smelter", "industrial"}};
const Record SECTOR_BY_CATEGORY = {
    {"extraction", "industrial"}, {"settlement", "residential"}, {"life_support", "residential"},
    {"research", "residential"},  {"infrastructure", "port"},    {"defense", "port"},
    {"energy", "energy"}};
const Record RESEARCH_BY_GROUP = {{"he3", 1}, {"exotic", 2}};

int64_t by_level(const std::array<int64_t, MAX_CC>& table, int64_t level) {
    return table[size_t(clamp<int64_t>(level, 1, MAX_CC) - 1)];
}

}


int64_t cc_level(Place at) {
    return clamp<int64_t>(get_colony(at).cells().record(CENTER.key()).whole("level", 1), 1, MAX_CC);
}

int64_t area_for(int64_t level) { return by_level(AREA_BY_LEVEL, level); }

int64_t area_total(Place at) { return area_for(cc_level(at)); }

int64_t slots_for(int64_t level) { return by_level(SLOTS_BY_LEVEL, level); }

int64_t slots_total(Place at) { return slots_for(cc_level(at)) + ShopLogic::colony_slots_bonus(); }

Text step_key(int64_t level) { return fmt("col.step.%d", clamp<int64_t>(level, 1, MAX_CC)); }


Text sector_of_cell(Cell at) { return SECTORS.at((at.x < GRID / 2 ? 0 : 1) + (at.y < GRID / 2 ? 0 : 2)).text(); }

Text sector_for_building(const Text& id) {
    if (SECTOR_BY_ID.has(id)) return SECTOR_BY_ID.text(id);
    return SECTOR_BY_CATEGORY.text(building(id).category, "port");
}

bool sector_rule(Place at) {
    const WorldClass world = control_class(at);
    return world == WorldClass::Ore || world == WorldClass::Moon;
}

int64_t tech_needed(const Text& id) {
    const Building& kind = building(id);
    if (!kind.digs()) return 0;

    const std::vector<Flow>& yields = kind.effect_at(1).yields;
    const bool plain = std::any_of(yields.begin(), yields.end(), [](const Flow& flow) { return !flow.material; });
    int64_t level = RESEARCH_BY_GROUP.whole(kind.needs_group);
    if (plain || kind.trickle > 0) return level;

    for (const Flow& flow : yields)
        level = std::max(level, MaterialsLogic::def(resource_of(flow.resource)).research_level);
    return level;
}

}
