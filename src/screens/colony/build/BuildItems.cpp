#include "screens/colony/build/BuildItems.h"

#include "base/translate.h"
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/ColonyTexts.h"

namespace {

BuildItem item_of(const ColonyTexts::Here& here, const ColonyLogic::Building& kind, const Text& recommended) {
    Place colony = here.picture.site.place;
    const Text& id = kind.id;
    BuildItem item;
    item.id = id;
    item.category = BuildItems::category_of(id);
    item.name = ColonyTexts::building(id);
    item.code = ColonyLogic::building_code(colony, id);
    item.blocked = ColonyTexts::is_blocked(item.code);
    item.can = item.code.empty();
    item.recommended = id == recommended && !ColonyTexts::is_locked(item.code);
    item.line = ColonyTexts::gives_line(here, {id, {}, 1});
    item.line_full = text::join(ColonyTexts::effects(here, {id, {}, 1}), " · ");
    item.cost = ColonyLogic::build_cost(id);
    item.seconds = ColonyLogic::build_seconds(id, colony);
    if (item.blocked) item.reason = ColonyTexts::block_reason(colony, id, item.code);

    item.group = kind.step;
    item.group_title = BuildItems::step_title(item.group);
    List facts = List::of(item.group_title);
    if (kind.size.cells() > 1) facts.append(tr("col.size.two"));
    if (int64_t built = ColonyLogic::colony(colony).count_built(id)) facts.append(fill(tr("b156.built"), {{"n", built}}));
    item.step_line = text::join(facts, " · ");
    return item;
}

}


const std::vector<BuildItems::Category>& BuildItems::categories() {
    static const std::vector<Category> all = {
        {"extraction", "metal", List::of("extraction")},      {"energy", "energy", List::of("energy")},
        {"home", "users", List::of("settlement", "life_support")}, {"research", "research", List::of("research")},
        {"defense", "shield", List::of("defense")},           {"infrastructure", "build", List::of("infrastructure")},
    };
    return all;
}

Text BuildItems::category_of(const Text& building) {
    const Text part = ColonyLogic::building(building).category;
    for (const Category& category : categories())
        if (category.parts.has(part)) return category.id;
    return "infrastructure";
}

std::vector<BuildItem> BuildItems::all(Place colony) {
    const ColonyLogic::Step step = ColonyLogic::next_step(colony);
    const Text recommended = step.builds() ? step.building : Text();
    const ColonyTexts::Here here = colony;
    std::vector<BuildItem> items;
    for (const Category& category : categories())
        for (Text part : category.parts) {
            ColonyLogic::Buildings kinds = ColonyLogic::buildings_of(part);
            std::stable_sort(kinds.begin(), kinds.end(), [](const auto& a, const auto& b) { return a.get().step < b.get().step; });
            for (const ColonyLogic::Building& kind : kinds)
                if (kind.id != ColonyLogic::CC_ID) items.push_back(item_of(here, kind, recommended));
        }
    return items;
}

Text BuildItems::step_title(int64_t level) {
    return fill(tr("build.group"), {{"n", level}, {"name", tr(ColonyLogic::step_key(level))}});
}
