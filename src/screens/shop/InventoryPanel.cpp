#include "screens/shop/InventoryPanel.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Unread.h"
#include "kit/Visible.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/TaskSpeedUps.h"
#include "rules/vessa/VessaOrbit.h"
#include "screens/shop/GoodsView.h"
#include "screens/shop/SpeedSheet.h"
#include "screens/space/SpaceTexts.h"

using HubKit::u;
using ShopLogic::Leap;
using ShopLogic::Use;

namespace {

struct Effect { const char *id, *icon; };
constexpr Effect EFFECTS[] = {{ShopLogic::HASTE, "shop.haste_1h"},
                              {ShopLogic::SHIELD_PLANET, "shop.planet_shield"},
                              {ShopLogic::SHIELD_VESSA, "shop.vessa_shield"},
                              {ShopLogic::PLASMA_GEN, "res.plasma"}};
struct Filter { const char *id, *icon; };
constexpr Filter FILTERS[] = {{"all", "crate"}, {"boost", "bolt"}, {"shield", "shield"}, {"tp", "wormhole"}, {"other", "gift"}};

bool shortens_tasks(const Text& id) { return !ShopLogic::effect_of(id).group.empty(); }

Text filter_of(const Text& id) {
    switch (ShopLogic::effect_of(id).use) {
    case Use::Reduce:
    case Use::Finish:
    case Use::Haste: return "boost";
    case Use::Shield: return "shield";
    case Use::Leap: return "tp";
    default: return "other";
    }
}

bool is_pack(const Text& id) { return ShopLogic::effect_of(id).use == Use::Pack; }

Text action_of(const Text& id) {
    if (is_pack(id)) return tr("ui.radial.open");
    return tr(shortens_tasks(id) ? "shop.apply_booster" : "shop.use");
}

Leap leap_of(const Text& id) { return ShopLogic::effect_of(id).leap; }

bool needs_target(const Text& id) { return shortens_tasks(id) || leap_of(id) == Leap::Orbit || leap_of(id) == Leap::System; }

}

void InventoryPanel::build() {
    filter_ = meta().text("filter", filter_);
    effects_ = &add<Column>(u(6));
    goods_ = &add<Column>(u(10));
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (visible_in_tree()) refresh();
    });
    refresh();
}

void InventoryPanel::show_boosters() { filter("boost"); }

void InventoryPanel::filter(const Text& kind) {
    filter_ = kind;
    meta().set("filter", kind);
    later_once("refresh", [this] { refresh(); });
}

void InventoryPanel::refresh() {
    if (!goods_ || !Sim::started()) return;

    show_effects();
    List state = List::of(filter_);
    for (const ShopLogic::Stack& one : ShopLogic::inventory_list())
        state.append(List::of(one.id, one.count, refusal(one.id), ShopLogic::describe(one.id)));
    if (!shown_.anew(state)) return;

    goods_->free_children();
    if (state.size() == 1) show_nothing();
    else show_goods();
}

void InventoryPanel::show_effects() {
    List running;
    for (const Effect& one : EFFECTS)
        if (const double left = ShopLogic::effect_remaining(one.id); left > 0)
            running.append(List::of(one.id, one.icon, Clock::format_duration(left)));
    if (!effects_shown_.anew(running)) return;

    effects_->free_children();
    effects_->visible(!running.empty());
    if (running.empty()) return;
    HubWidgets::sec(*effects_, tr("shop.active"));
    auto& row = HubWidgets::flow(*effects_);
    for (List one : running) HubWidgets::chip(row, one.at(1).text(), one.at(2).text(), tr("shop.eff." + one.at(0).text()), true);
}

void InventoryPanel::show_nothing() {
    HubWidgets::empty(*goods_, "shop.chest", tr("shop.inv_empty"), tr("hubb.inv.empty_sub"));
    auto& shop = HubWidgets::btn(*goods_, tr("ui.hub.shop"), "shop.cart").center_x();
    shop.pressed.connect(this, [] { Navigator::open_hub("shop"); });
}

void InventoryPanel::show_goods() {
    std::vector<GoodsView::Choice> filters;
    for (const Filter& one : FILTERS) filters.push_back({one.id, tr(fmt("hubb.inv.f.%s", one.id)), one.icon});
    GoodsView::choices(*goods_, filters, filter_, [this](const Text& kind) { filter(kind); });

    auto& grid = goods_->add<HubWidgets::AutoGrid>(300.0f, 3);
    for (const ShopLogic::Stack& one : ShopLogic::inventory_list())
        if (filter_ == "all" || filter_ == filter_of(one.id)) add_goods(grid, one.id, one.count);
    if (!grid.child(0)) HubWidgets::empty(*goods_, "shop.chest", tr("hubb.inv.none_f"));
}

void InventoryPanel::add_goods(Node& grid, const Text& id, int64_t count) {
    auto& card = GoodsView::card(grid, id, fmt("×%d", count));
    if (const Text refused = refusal(id); !refused.empty()) {
        HubWidgets::lbl(card, GoodsView::reason(refused), HubWidgets::Role::Caption, palette::MUTED);
        return;
    }
    auto& button = HubWidgets::btn(card, action_of(id), {}, false, true);
    button.name("use:" + id);
    button.pressed.connect(this, [this, id] { press(id); });
}

// --- what it can be used on

Text InventoryPanel::refusal(const Text& id) {
    if (!needs_target(id)) return ShopLogic::check_use(id);
    const std::vector<Target> all = targets(id);
    for (const Target& one : all)
        if (one.refused.empty()) return {};
    return all.empty() ? Text("no_task") : all.back().refused;
}

std::vector<InventoryPanel::Target> InventoryPanel::targets(const Text& id) {
    if (leap_of(id) == Leap::Orbit) return worlds(id);
    if (leap_of(id) == Leap::System) return systems(id);

    std::vector<Target> found;
    if (!shortens_tasks(id)) return found;
    for (Clock::Task task : TaskSpeedUps::tasks(ShopLogic::effect_of(id).group)) {
        const Text name = ShopLogic::task_name(task) + " · " + Clock::format_duration(Clock::task_remaining(task));
        found.push_back({name, {.task = task.id()}});
    }
    return found;
}

std::vector<InventoryPanel::Target> InventoryPanel::worlds(const Text& id) {
    std::vector<Target> found;
    const int64_t system = GalaxyLogic::current_index();
    int64_t index = 0;
    for (Body body : SystemGen::ensure(system).bodies()) {
        const ShopLogic::Target target = {.system = system, .body = index++};
        if (body.is_belt() || body.devoured()) continue;
        found.push_back({body.name(), target, ShopLogic::check_use(id, target)});
    }
    return found;
}

std::vector<InventoryPanel::Target> InventoryPanel::systems(const Text& id) {
    std::vector<Target> found;
    for (const Value& visited : GalaxyLogic::visited()) {
        const ShopLogic::Target target = {.system = visited.whole()};
        found.push_back({GalaxyGen::ensure().at(visited.whole()).name(), target, ShopLogic::check_use(id, target)});
    }
    return found;
}

// --- what players do

void InventoryPanel::press(const Text& id) {
    const std::vector<Target> all = targets(id);
    if (leap_of(id) == Leap::Recall && !SpaceTexts::lost_by_leaving().empty()) use_on(id, {GalaxyGen::ensure().at(0).name(), {}, {}});
    else if (all.empty()) use(id);
    else if (all.size() == 1 && shortens_tasks(id)) use_on(id, all[0]);
    else choose(id, all);
}

// What is out of reach stands there with the reason.
void InventoryPanel::choose(const Text& id, const std::vector<Target>& targets) {
    const Text what = shortens_tasks(id) ? "task" : leap_of(id) == Leap::Orbit ? "orbit" : "system";
    std::vector<MenuItem> items = {{.text = tr("hubb.inv.choose_" + what), .enabled = false}};
    for (const Target& one : targets) {
        const Text why = one.refused.empty() ? Text() : GoodsView::reason(one.refused);
        items.push_back({.text = joined({one.name, why}), .enabled = one.refused.empty()});
    }
    auto& menu = Menu::open(top(), find("use:" + id)->window_rect(), std::move(items), UiKit::menu_style());
    menu.chosen.connect(this, [this, id, targets](int index) { use_on(id, targets[size_t(index) - 1]); });
}

// A leap asks once more: it can't be taken back.
void InventoryPanel::use_on(const Text& id, const Target& target) {
    if (shortens_tasks(id)) {
        const bool finishes = ShopLogic::effect_of(id).use == Use::Finish;
        SpeedSheet::open(*this, target.where.task, finishes ? Text("finish_all") : "single:" + id);
        return;
    }
    NeonDialog::Options options;
    options.icon = GoodsView::icon_of(id);
    options.title = ShopLogic::item_name(id);
    Text where = fmt(tr("hubb.inv.target"), target.name);
    if (leap_of(id) == Leap::Orbit) {                  // it spares her the flight alone
        const double moors = VessaOrbit::next_deploy_seconds({target.where.system, target.where.body});
        where = joined({where, fmt(tr("ui.radial.deploy_next"), Clock::format_duration(moors))});
    }
    options.text = ShopLogic::describe(id) + "\n" + where + SpaceTexts::lost_by_leaving();
    options.ok = tr("shop.use");
    NeonDialog::confirm(top(), std::move(options)).confirmed.connect(this, [this, id, where = target.where] { use(id, where); });
}

void InventoryPanel::use(const Text& id, const ShopLogic::Target& where) {
    const Reward gains = ShopLogic::gains(id);
    const Text refused = ShopLogic::check_use(id, where);
    if (!refused.empty() || !ShopLogic::use(id, where)) {
        NeonToast::toast(*this, GoodsView::reason(refused), palette::ORANGE);
        return;
    }
    if (ShopLogic::owned(id) == 0) add<Unread>();      // the next thing moves into its place
    if (is_pack(id)) GoodsView::show_gains(*this, "shop." + id, ShopLogic::item_name(id), gains);
    else NeonToast::toast(*this, fmt(tr("shop.used"), ShopLogic::item_name(id)));
}
