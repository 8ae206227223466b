#include "screens/colony/build/BuildOrder.h"

#include "base/translate.h"
#include "rules/economy/Price.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/ColonyGround.h"
#include "screens/colony/build/BuildItems.h"

namespace {

BuildRequest build_request(const BuildOrder& order) {
    const Text& id = order.building;
    BuildRequest request;
    request.badge = BuildItems::step_title(ColonyLogic::building_step(id));
    request.about = ColonyTexts::description(id);
    if (Text near = ColonyTexts::neighbours(id); !near.empty()) request.about = request.about + "\n" + near;
    request.gives = ColonyTexts::gives(id);
    request.facts = List::of(fill(tr("build.confirm.cells"), {{"n", ColonyLogic::cells_of(id)}}));
    for (Text need : ColonyTexts::needs(id)) request.facts.append(need);
    request.cost = ColonyLogic::build_cost(id);
    request.seconds = ColonyLogic::build_seconds(id, order.colony);
    request.can_turn = ColonyLogic::cells_of(id) > 1 && ColonyLogic::in_grid(order.at);
    request.ok = tr("build.confirm.ok_build");
    return request;
}

// What a higher command centre opens up.
void add_growth(List changes, int64_t from, int64_t to) {
    changes.append(fmt("%s %d → %d", tr("col.stat.area"), ColonyLogic::area_for(from), ColonyLogic::area_for(to)));
    if (ColonyLogic::slots_for(from) != ColonyLogic::slots_for(to))
        changes.append(fmt("%s %d → %d", tr("col.stat.slots"), ColonyLogic::slots_for(from), ColonyLogic::slots_for(to)));
}

BuildRequest upgrade_request(const BuildOrder& order) {
    const ColonyLogic::UpgradePlan plan = ColonyLogic::upgrade_preview(order.colony, order.at.x, order.at.y);
    BuildRequest request;
    request.level = plan.to;
    request.badge = fill(tr("build.confirm.badge_up"), {{"a", plan.from}, {"b", plan.to}});
    request.about = ColonyTexts::description(order.building);
    request.changes = ColonyTexts::changes(order.building, plan.from, plan.to);
    if (order.building == ColonyLogic::CC_ID) add_growth(request.changes, plan.from, plan.to);
    request.cost = plan.cost;
    request.seconds = plan.seconds;
    request.ok = fill(tr("col.upgrade.btn"), {{"n", plan.to}});
    return request;
}

BuildRequest demolish_request(const BuildOrder& order) {
    const int64_t level = ColonyLogic::level_at(order.colony, order.at.x, order.at.y);
    BuildRequest request;
    request.level = level;
    request.badge = fill(tr("build.confirm.badge_demolish"), {{"n", level}});
    request.about = tr("build.confirm.demolish_text");
    request.gives = ColonyTexts::gives(order.building, level);
    for (auto [id, amount] : ColonyLogic::cost_at(order.building, level)) request.cost.set(id, amount.whole() / 2);
    request.ok = tr("build.confirm.ok_demolish");
    return request;
}

}


Text BuildOrder::check() const {
    if (kind == Kind::Upgrade) return ColonyLogic::check_upgrade(colony, at.x, at.y);
    if (kind == Kind::Demolish) return ColonyLogic::upgrading(colony, at.x, at.y).empty() ? "" : "busy";
    return ColonyLogic::in_grid(at) ? ColonyLogic::check_build(colony, at.x, at.y, building, turned) : Text("no_cell");
}

Text BuildOrder::refusal(const Text& code) const {
    if (code.empty()) return {};
    if (code == "resources") return tr("build.warn.resources");
    if (kind == Kind::Upgrade) return ColonyTexts::upgrade_refusal(colony, building, code);
    return ColonyTexts::lock_reason(building, code);
}

BuildRequest BuildOrder::request() const {
    BuildRequest request = kind == Kind::Build ? build_request(*this) : kind == Kind::Upgrade ? upgrade_request(*this) : demolish_request(*this);
    request.kind = kind;
    request.id = building;
    request.name = ColonyTexts::building(building);
    request.land = ColonyGround::view_of(ColonyLogic::get_colony(colony));
    request.warning = refusal(check());
    if (kind != Kind::Demolish) request.shortages = ColonyTexts::shortages(colony, request.cost);
    return request;
}

Text BuildOrder::carry_out() const {
    if (!check().empty()) return {};

    const Record name = {{"name", ColonyTexts::building(building)}};
    if (kind == Kind::Build) return ColonyLogic::start_build(colony, at.x, at.y, building, turned).empty() ? Text() : fill(tr("colonyui.started"), name);
    if (kind == Kind::Upgrade) return ColonyLogic::start_upgrade(colony, at.x, at.y).empty() ? Text() : fill(tr("col.upgrade.started"), name);

    // What cost nothing brings nothing back: an empty place tells that it worked.
    const Record refund = ColonyLogic::demolish(colony, at.x, at.y);
    const bool gone = ColonyLogic::anchor_of(colony, at.x, at.y).empty();
    return gone ? fill(tr("col.demolish.done"), {{"list", refund.empty() ? tr("colonyui.none") : Price::text(refund)}}) : Text();
}
