#include "screens/colony/cards/CellCard.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingIcon.h"
#include "screens/colony/art/BuildingPlans.h"
#include "screens/colony/plan/WorkLine.h"
#include "screens/shop/TaskBoost.h"

using namespace Pieces;
using UiKit::Role;


CellCard::CellCard() : Fluent(palette::CYAN) { white_tick(false).padding(20); }

void CellCard::build_panel() {
    list_ = &add<Column>(8);
    refresh();
}

void CellCard::show_cell(Place colony, Cell cell) {
    colony_ = colony;
    cell_ = cell;
    if (list_) refresh();
}

void CellCard::refresh() {
    if (colony_.empty()) return;
    if (!shown_.anew(Sim::events(), colony_.key(), cell_.key(), ColonyLogic::check_upgrade(colony_, cell_), yield())) {
        const ColonyLogic::UpgradePlan plan = ColonyLogic::upgrade_preview(colony_, cell_);
        if (auto* cost = list_->find<CostChips>("upgrade cost")) cost->show_cost(plan.cost, plan.seconds);
        return;
    }
    list_->free_children();
    const ColonyLogic::Standing building = ColonyLogic::building_at(colony_, cell_);
    if (!ColonyLogic::in_grid(cell_)) fill_overview();
    else if (building.empty()) fill_free();
    else if (building.rising) fill_site(building);
    else fill_building(building);
}

void CellCard::fill_overview() {
    const Text role = "colony.role." + ColonyLogic::colony(colony_).role;
    accent(palette::CYAN);
    line(*list_, labelled(tr("colonyui.role"), tr(role)), Role::H2, palette::CYAN);
    line(*list_, tr(role + ".hint"), Role::Body, palette::WHITE.with_alpha(0.85f));
    line(*list_, tr("b156.card.overview"), Role::Body, palette::MUTED);
}

void CellCard::fill_free() {
    accent(palette::MUTED);
    line(*list_, fmt("%s · [%s]", tr("colony.ui.empty_cell"), cell_.key()), Role::H2);
    line(*list_, tr("build.card.empty_hint"), Role::Body, palette::MUTED);
    auto& build = button(*list_, tr("build.btn_here"), "build", NeonButton::Primary, palette::NEON_BLUE);
    build.pressed.connect(this, [this] { build_pressed(); });
}

void CellCard::fill_site(const ColonyLogic::Standing& building) {
    const Text& id = building.module;
    accent(BuildingPlans::accent(id));
    auto& head = list_->add<Row>(12);
    head.add<BuildingIcon>(id, 72.0f).align_y(Align::Begin);
    auto& about = head.add<Column>(4).expand_x();
    line(about, ColonyTexts::building(id), Role::H2, palette::CYAN);
    line(about, tr("col.card.constructing"), Role::Body, palette::CYAN);
    add_work(building.task);
    line(*list_, ColonyTexts::description(id), Role::Body, palette::WHITE.with_alpha(0.85f));
    chips(*list_, ColonyTexts::effects(colony_, {id, cell_, 1}));
}

void CellCard::fill_building(const ColonyLogic::Standing& building) {
    const Text& id = building.module;
    const int64_t level = building.level;
    accent(BuildingPlans::accent(id));
    auto& head = list_->add<Row>(12);
    head.add<BuildingIcon>(id, 88.0f, level).align_y(Align::Begin);
    auto& about = head.add<Column>(4).expand_x();
    line(about, ColonyTexts::building(id), Role::H2, palette::CYAN);
    line(about, fill(tr("colonyui.level"), {{"n", level}}), Role::Body, palette::MUTED);
    line(*list_, ColonyTexts::description(id), Role::Body, palette::WHITE.with_alpha(0.85f));
    chips(*list_, ColonyTexts::effects(colony_, {id, cell_, level}));
    add_yield();

    if (building.task > 0) {
        line(*list_, fill(tr("col.upgrade.btn"), {{"n", level + 1}}) + " · " + tr("col.upgrade.keeps"), Role::Body, palette::MUTED);
        add_work(building.task);
        return;
    }
    if (level >= building.kind->max_level) line(*list_, tr("col.upgrade.max"), Role::Body, palette::CYAN);
    else add_upgrade(id);
    if (id == ColonyLogic::CC_ID) return;
    auto& demolish = button(*list_, tr("col.demolish.btn"), "cross", NeonButton::Ghost, palette::MUTED);
    demolish.name("demolish").align_x(Align::Begin);
    demolish.pressed.connect(this, [this] { demolish_pressed(); });
}

void CellCard::add_work(int64_t task) {
    auto& row = list_->add<Row>(10);
    row.add<WorkLine>(task).expand_x();
    row.add<TaskBoost>().bind_task(Clock::task(task));
}

// What really comes out of it.
Text CellCard::yield() const {
    List parts;
    for (auto [resource, rate] : ColonyLogic::building_yield(colony_, cell_))
        parts.append(paired(StorageLogic::name_of(resource), ColonyTexts::amount(rate.real()) + tr("colonyui.per_min")));
    return listed(parts);
}

void CellCard::add_yield() {
    if (const Text made = yield(); !made.empty()) line(*list_, labelled(tr("colony.ui.production"), made), Role::Body, palette::CYAN);
    const ColonyLogic::Colony colony = ColonyLogic::colony(colony_);
    const ColonyLogic::Standing* building = colony.on(cell_);
    const double bonus = building ? colony.neighbor_bonus(*building) : 0;
    const Text more = fmt_percent(fmt("+%d", std::round(100 * bonus)));
    if (bonus > 0) line(*list_, labelled(tr("colonyui.bonus_now"), more), Role::Body, palette::LIME);
    const Text helpers = building ? ColonyTexts::neighbours(building->kind->id) : Text();
    if (!helpers.empty()) line(*list_, helpers, Role::Caption, palette::MUTED);
}

void CellCard::add_upgrade(const Text& id) {
    const ColonyLogic::UpgradePlan plan = ColonyLogic::upgrade_preview(colony_, cell_);
    heading(*list_, fill(tr("col.upgrade.title"), {{"n", plan.to}}));
    chips(*list_, ColonyTexts::changes(colony_, {id, cell_, plan.from}, plan.to), palette::LIME);
    list_->add<CostChips>().name("upgrade cost").show_cost(plan.cost, plan.seconds);

    const Text code = ColonyLogic::check_upgrade(colony_, cell_);
    auto& upgrade = button(*list_, fill(tr("col.upgrade.btn"), {{"n", plan.to}}), "bolt", NeonButton::Primary, palette::NEON_BLUE);
    upgrade.name("upgrade");
    upgrade.enabled(code.empty() || code == "resources");
    upgrade.pressed.connect(this, [this] { upgrade_pressed(); });
    if (!code.empty() && code != "resources") line(*list_, ColonyTexts::upgrade_refusal(colony_, id, code), Role::Caption, palette::ORANGE);
}
