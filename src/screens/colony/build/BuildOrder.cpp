#include "screens/colony/build/BuildOrder.h"

#include "base/translate.h"
#include "rules/economy/Price.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/ColonyGround.h"
#include "screens/colony/build/BuildItems.h"

namespace {

BuildRequest build_request(const BuildOrder& order) {
    const Text& id = order.building;
    const ColonyLogic::Building& kind = ColonyLogic::building(id);
    const ColonyTexts::Here here = order.colony;
    const Built planned = {id, order.at, 1, order.turned};
    BuildRequest request;
    request.badge = BuildItems::step_title(kind.step);
    request.about = ColonyTexts::description(id);
    if (Text near = ColonyTexts::neighbours(id); !near.empty()) request.about = request.about + "\n" + near;
    request.gives = ColonyTexts::gives(here, planned);
    request.facts = List::of(fill(tr("build.confirm.cells"), {{"n", kind.size.cells()}}));
    for (Text need : ColonyTexts::needs(here, planned)) request.facts.append(need);
    request.cost = ColonyLogic::build_cost(id);
    request.seconds = ColonyLogic::build_seconds(id, order.colony);
    request.can_turn = kind.size.cells() > 1 && ColonyLogic::in_grid(order.at);
    request.ok = tr("build.confirm.ok_build");
    return request;
}

BuildRequest upgrade_request(const BuildOrder& order) {
    const ColonyLogic::UpgradePlan plan = ColonyLogic::upgrade_preview(order.colony, order.at);
    BuildRequest request;
    request.level = plan.to;
    request.badge = fill(tr("build.confirm.badge_up"), {{"a", plan.from}, {"b", plan.to}});
    request.about = ColonyTexts::description(order.building);
    request.changes = ColonyTexts::changes(order.colony, {order.building, order.at, plan.from}, plan.to);
    request.cost = plan.cost;
    request.seconds = plan.seconds;
    request.ok = fill(tr("col.upgrade.btn"), {{"n", plan.to}});
    return request;
}

BuildRequest demolish_request(const BuildOrder& order) {
    const int64_t level = ColonyLogic::level_at(order.colony, order.at);
    BuildRequest request;
    request.level = level;
    request.badge = fill(tr("build.confirm.badge_demolish"), {{"n", level}});
    request.about = tr("build.confirm.demolish_text");
    request.gives = ColonyTexts::gives(order.colony, {order.building, order.at, level});
    request.cost = ColonyLogic::refund_at(order.building, level);
    request.ok = tr("build.confirm.ok_demolish");
    return request;
}

}


Text BuildOrder::check() const {
    if (kind == Kind::Upgrade) return ColonyLogic::check_upgrade(colony, at);
    if (kind == Kind::Demolish) return ColonyLogic::building_at(colony, at).task == 0 ? "" : "busy";
    return ColonyLogic::in_grid(at) ? ColonyLogic::check_build(colony, at, building, turned) : Text("no_cell");
}

Text BuildOrder::refusal(const Text& code) const {
    if (code.empty()) return {};
    if (code == "resources") return tr("build.warn.resources");
    if (kind == Kind::Upgrade) return ColonyTexts::upgrade_refusal(colony, building, code);
    return ColonyTexts::lock_reason(building, code).text;
}

BuildRequest BuildOrder::request() const {
    const auto describe = kind == Kind::Build ? build_request : kind == Kind::Upgrade ? upgrade_request : demolish_request;
    BuildRequest request = describe(*this);
    request.kind = kind;
    request.id = building;
    request.name = ColonyTexts::building(building);
    request.land = ColonyGround::view_of(ColonyLogic::colony(colony));
    request.warning = refusal(check());
    if (kind != Kind::Demolish) request.shortages = ColonyTexts::shortages(colony, request.cost);
    return request;
}

Text BuildOrder::carry_out() const {
    if (!check().empty()) return {};

    const Record name = {{"name", ColonyTexts::building(building)}};
    if (kind == Kind::Build)
        return ColonyLogic::start_build(colony, at, building, turned).empty() ? Text() : fill(tr("colonyui.started"), name);
    if (kind == Kind::Upgrade) return ColonyLogic::start_upgrade(colony, at).empty() ? Text() : fill(tr("col.upgrade.started"), name);

    // What cost nothing brings nothing back: an empty place tells that it worked.
    const Record refund = ColonyLogic::demolish(colony, at);
    const bool gone = ColonyLogic::building_at(colony, at).empty();
    return gone ? fill(tr("col.demolish.done"), {{"list", refund.empty() ? tr("colonyui.none") : Price::text(refund)}}) : Text();
}
