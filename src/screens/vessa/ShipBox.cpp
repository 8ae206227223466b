#include "screens/vessa/ShipBox.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/HubWidgets.h"
#include "kit/ReqLink.h"
#include "kit/SysChip.h"
#include "kit/TabSlider.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "screens/colony/BuildPieces.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/vessa/WorkList.h"

using namespace build_pieces;
using namespace palette;

namespace {

constexpr float TILE = 150, GAP = 8;

Text main_id() { return VessaFleetLogic::MAIN_ID; }

Record level_task() { return VessaFleetLogic::task_by_id(VessaFleetLogic::main().whole("level_task")); }

SysChip& need(Node& in, const Text& text, bool met) { return in.add<SysChip>(text, met ? LIME : MUTED, met ? "check" : "lock"); }

}


ShipBox::ShipBox() : Fluent(8) { expand_x(); }

void ShipBox::build() {
    tiles_ = &add<Grid>(4, GAP);
    dilation_ = &line(*this, {}, UiKit::Role::Caption, MUTED);
    next_ = &add<Column>(8);
    work_ = &add<WorkList>();
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { show_work(); });
    refresh();
}

void ShipBox::resized() {
    if (tiles_) tiles_->columns(width() < 4 * (touch_size(TILE) + GAP) ? 2 : 4);
}

void ShipBox::translated() {
    tiles_shown_ = level_shown_ = {};
    if (tiles_) refresh();
}

void ShipBox::refresh() {
    if (!Sim::started()) return;

    fill_tiles();
    fill_next_level();
    show_work();
}

void ShipBox::fill_tiles() {
    const Record ship = Sim::state().record("ship");
    const double speed = ship.real("velocity_c"), gamma = Clock::gamma_for(speed);
    const int64_t level = VessaLogic::vessa_level();
    if (Text now = canonical(List::of(ship.whole("population"), speed, level)); now == std::exchange(tiles_shown_, now)) return;

    tiles_->free_children();
    HubWidgets::stat(*tiles_, "crown", fmt("%d", level), tr("vessa.v5.vessa_level"), -1, true).expand_x();
    HubWidgets::stat(*tiles_, "users", fmt_num(ship.real("population")), tr("ui.ship.population")).expand_x();
    HubWidgets::stat(*tiles_, "rocket", fmt("%.2fc", speed), tr("ui.ship.speed")).dim(speed <= 0).expand_x();
    HubWidgets::stat(*tiles_, "hourglass", fmt("%.2f", gamma), "γ").tooltip(tr("ui.ship.gamma")).expand_x();
    dilation_->text(fmt(tr("ui.ship.dilation"), text::fixed(gamma, 2))).visible(speed > 0);
}

// What she needs comes before what it costs: modules and techs take longer to get.
void ShipBox::fill_next_level() {
    const Text code = VessaFleetLogic::check_level(main_id());
    const Record needs = VessaFleetLogic::level_needs(main_id()), cost = VessaFleetLogic::level_cost(main_id());
    if (Text now = canonical(List::of(code, needs, cost)); now == std::exchange(level_shown_, now)) {
        if (auto* chips = next_->find<CostChips>()) chips->show_cost(cost, VessaFleetLogic::level_seconds(main_id()));
        return;
    }
    next_->free_children();
    if (code == "busy") return;
    if (code == "max") {
        heading(*next_, tr("vessa.ui.max_level"));
        return;
    }
    heading(*next_, fmt(tr("vessa.ui.upgrade_to"), VessaLogic::vessa_level() + 1));
    auto& chips = next_->add<Flow>(6);
    const int64_t have = needs.whole("have"), modules = needs.whole("modules");
    need(chips, fmt(tr("vessa.ui.need_modules"), have, modules), have >= modules);
    if (const Text tech = needs.text("tech"); !tech.empty()) {
        auto& chip = need(chips, fmt(tr("vessa.ui.need_tech"), ColonyTexts::tech(tech)), code != "tech");
        ReqLink::bind_link(chip, "tech", tech);
    }
    next_->add<CostChips>().show_cost(cost, VessaFleetLogic::level_seconds(main_id()));
    auto& raise = button(*next_, tr("vessa.ui.upgrade"), "crown", code.empty() ? NeonButton::Primary : NeonButton::Ghost, NEON_BLUE);
    raise.name("RaiseVessa").enabled(code.empty());
    raise.pressed.connect(this, [] { VessaFleetLogic::start_level(main_id()); });
}

void ShipBox::show_work() {
    const Record task = level_task();
    work_->show_tasks(task.empty() ? List() : List::of(task));
}
