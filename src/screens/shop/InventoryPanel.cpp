#include "screens/shop/InventoryPanel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/ShopLogic.h"
#include "rules/shop/TaskSpeedUps.h"
#include "screens/shop/GoodsView.h"
#include "screens/shop/SpeedSheet.h"

using HubKit::u;

namespace {

struct Effect { const char *id, *icon; };
constexpr Effect EFFECTS[] = {
    {"haste", "shop.haste_1h"}, {"shield_planet", "shop.planet_shield"}, {"shield_vessa", "shop.vessa_shield"}, {"plasma_gen", "res.plasma"}};
constexpr const char* FILTERS[] = {"all", "boost", "shield", "tp", "other"};
constexpr size_t PAGE = 6;                             // targets to choose from at a time

bool shortens_tasks(const Text& id) { return !ShopLogic::effect_of(id).text("group").empty(); }

Text filter_of(const Text& id) {
    const Text type = ShopLogic::effect_of(id).text("type");
    if (type == "shield") return "shield";
    if (type == "teleport") return "tp";
    return type == "haste" || shortens_tasks(id) ? "boost" : "other";
}

bool is_pack(const Text& id) { return ShopLogic::effect_of(id).text("type") == "pack"; }

Text action_of(const Text& id) {
    if (is_pack(id)) return tr("ui.radial.open");
    return tr(shortens_tasks(id) ? "shop.apply_booster" : "shop.use");
}

Text mode_of(const Text& id) { return ShopLogic::effect_of(id).text("mode"); }

bool needs_target(const Text& id) { return shortens_tasks(id) || mode_of(id) == "orbit" || mode_of(id) == "system"; }

// Why there is nothing to use it on.
Text no_target(const Text& id) {
    if (shortens_tasks(id)) return "no_task";
    if (GalaxyLogic::is_traveling()) return "busy";
    return mode_of(id) == "orbit" ? "not_scanned" : "not_visited";
}

// Packs come first: they want to be opened.
List goods_in(const Text& filter) {
    List packs, rest;
    for (Record one : ShopLogic::inventory_list()) {
        const Text id = one.text("id");
        if (filter == "all" || filter == filter_of(id)) (is_pack(id) ? packs : rest).append(one);
    }
    for (Record one : rest) packs.append(one);
    return packs;
}

}

static HubSections::Offer offer("inventory", [] { return Owned<Node>(new InventoryPanel); });

InventoryPanel::InventoryPanel() : Fluent(u(10)) { expand_x(); }

void InventoryPanel::build() {
    effects_ = &add<Column>(u(6));
    goods_ = &add<Column>(u(10));
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (visible_in_tree()) refresh();
    });
    refresh();
}

void InventoryPanel::translated() {
    shown_ = effects_shown_ = {};
    refresh();
}

void InventoryPanel::show_boosters() { filter("boost"); }

void InventoryPanel::filter(const Text& kind) {
    filter_ = kind;
    later_once("refresh", [this] { refresh(); });
}

void InventoryPanel::refresh() {
    if (!goods_ || !Sim::started()) return;

    show_effects();
    List state = List::of(filter_);
    for (Record one : ShopLogic::inventory_list()) state.append(List::of(one, refusal(one.text("id"))));
    if (!shown_.anew(state)) return;

    goods_->free_children();
    if (state.size() == 1) show_nothing();
    else show_goods();
}

void InventoryPanel::show_effects() {
    List running;
    for (const Effect& one : EFFECTS)
        if (const double left = ShopLogic::effect_remaining(one.id); left > 0) running.append(List::of(one.id, one.icon, Clock::format_duration(left)));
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
    for (const char* kind : FILTERS) filters.push_back({kind, tr(fmt("hubb.inv.f.%s", kind))});
    GoodsView::choices(*goods_, filters, filter_, [this](const Text& kind) { filter(kind); });

    auto& grid = goods_->add<HubWidgets::AutoGrid>(300.0f, 3);
    const List goods = goods_in(filter_);
    for (Record one : goods) add_goods(grid, one.text("id"), one.whole("count"));
    if (goods.empty()) HubWidgets::empty(*goods_, "shop.chest", tr("hubb.inv.none_f"));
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
    return targets(id).empty() ? no_target(id) : Text();
}

std::vector<InventoryPanel::Target> InventoryPanel::targets(const Text& id) {
    if (mode_of(id) == "orbit") return worlds(id);
    if (mode_of(id) == "system") return systems(id);

    std::vector<Target> found;
    if (!shortens_tasks(id)) return found;
    for (Record task : TaskSpeedUps::tasks(ShopLogic::effect_of(id).text("group"))) {
        const Text name = ShopLogic::task_name(task) + " · " + Clock::format_duration(Clock::task_remaining(task));
        found.push_back({name, Record{{"task", task.whole("id")}}});
    }
    return found;
}

std::vector<InventoryPanel::Target> InventoryPanel::worlds(const Text& id) {
    std::vector<Target> found;
    const int64_t system = GalaxyLogic::current_index();
    int64_t index = 0;
    for (Record body : SystemGen::ensure(system).list("bodies")) {
        const Record target = {{"system", system}, {"body", index++}};
        if (ShopLogic::check_use(id, target).empty()) found.push_back({body.text("name"), target});
    }
    return found;
}

std::vector<InventoryPanel::Target> InventoryPanel::systems(const Text& id) {
    std::vector<Target> found;
    const List all = GalaxyGen::ensure();
    for (const Value& visited : Sim::state().record("galaxy").list("visited")) {
        const Record target = {{"system", visited.whole()}};
        if (ShopLogic::check_use(id, target).empty()) found.push_back({all.at(visited.whole()).record().text("name"), target});
    }
    return found;
}

// --- what players do

void InventoryPanel::press(const Text& id) {
    const std::vector<Target> all = targets(id);
    if (all.empty()) use(id);
    else if (all.size() == 1 && shortens_tasks(id)) use_on(id, all[0].where);
    else choose(id, all);
}

void InventoryPanel::choose(const Text& id, const std::vector<Target>& targets, size_t first) {
    const bool orbit = mode_of(id) == "orbit";
    NeonDialog::Options options;
    options.icon = "shop." + id;
    options.title = ShopLogic::item_name(id);
    options.text = tr(shortens_tasks(id) ? "hubb.inv.choose_task" : orbit ? "hubb.inv.choose_orbit" : "hubb.inv.choose_system");
    const size_t end = std::min(targets.size(), first + PAGE);
    for (size_t i = first; i < end; ++i) options.buttons.push_back({text::number(i), targets[i].name});
    if (end < targets.size()) options.buttons.push_back({"more", tr("ui.radial.more")});
    options.buttons.push_back({"cancel", tr("ui.cancel")});
    NeonDialog::confirm(top(), std::move(options)).closed.connect(this, [this, id, targets, end](const Text& choice) {
        int64_t index = 0;
        if (choice == "more") choose(id, targets, end);
        else if (text::read_whole(choice, index)) use_on(id, targets[size_t(index)].where);
    });
}

void InventoryPanel::use_on(const Text& id, const Record& where) {
    if (!shortens_tasks(id)) return use(id, where);

    const bool finishes = ShopLogic::effect_of(id).text("type") == "finish";
    SpeedSheet::open(*this, where.whole("task"), finishes ? Text("finish_all") : "single:" + id);
}

void InventoryPanel::use(const Text& id, const Record& destination) {
    const Record gains = ShopLogic::gains(id);
    const Text refused = ShopLogic::check_use(id, destination);
    if (!refused.empty() || !ShopLogic::use(id, destination)) NeonToast::toast(*this, GoodsView::reason(refused), palette::ORANGE);
    else if (is_pack(id)) GoodsView::show_gains(*this, "shop." + id, ShopLogic::item_name(id), gains);
    else NeonToast::toast(*this, fmt(tr("shop.used"), ShopLogic::item_name(id)));
}
