#include "screens/vessa/DeckPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Refusals.h"
#include "kit/Visible.h"
#include "kit/hub/HubWidgets.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/Pieces.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/economy/StorageLogic.h"
#include "screens/colony/cards/MiniStat.h"
#include "screens/vessa/WorkList.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr float TILE = 140;

std::vector<MiniStat::Content> totals_now() {
    const VessaLogic::Stats stats = VessaLogic::stats();
    const int64_t made = to_whole(stats.yield.real("energy")), used = to_whole(stats.energy_use), sites = VessaLogic::slots();
    const int64_t pending = int64_t(VessaLogic::orders().size());
    auto share = [](int64_t part, int64_t whole) { return double(part) / double(std::max<int64_t>(whole, 1)); };
    auto plain = [](const Text& caption, double value, const char* icon, const char* sign = "") {
        return MiniStat::Content{.caption = caption, .value = sign + fmt("%d", value), .icon = icon, .muted = value <= 0};
    };
    return {plain(tr("vessa.v5.st.modules"), double(stats.count), "base"),
            {.caption = tr("vessa.v5.st.energy"), .value = fmt("+%d/−%d", made, used), .icon = "energy",
             .ratio = share(made, used), .warns = made < used},
            plain(tr("vessa.v5.st.housing"), stats.pop_cap, "users"),
            plain(tr("vessa.v5.st.defense"), stats.defense, "shield"),
            plain(tr("vessa.v5.st.hangar"), stats.hangar, "ship"),
            plain(tr("col.stat.storage"), stats.storage * StorageLogic::multiplier(), "crate", "+"),
            {.caption = tr("vessa.v5.st.speed"), .value = fmt_percent(fmt("+%d", nearest_whole(100 * stats.build_speed))), .icon = "build"},
            {.caption = tr("vessa.v5.st.builds"), .value = fmt("%d/%d", pending, sites), .icon = "clock", .ratio = share(pending, sites)}};
}

List tasks_on_deck() {
    List tasks;
    for (const BuildWork& order : VessaLogic::orders()) tasks.append(Clock::task(order.task));
    return tasks;
}

}


DeckPanel::DeckPanel() : Fluent(8) { expand_x(); }

void DeckPanel::build() {
    title_ = &UiKit::style_header(add<Label>().shorten(), Role::H2, CYAN);
    totals_ = &add<HubWidgets::AutoGrid>(TILE, 4);
    work_ = &add<WorkList>();
    grid_ = &add<DeckGrid>();
    grid_->cell_pressed.connect(this, [this](Cell) {
        show_place();
        if (auto* page = above<Scroll>()) after_frames(1, [this, page] { page->reveal(*upgrade_->parent()); });
    });
    place_ = &line(*this, {}, Role::Title);
    about_ = &line(*this, {}, Role::Body, MUTED).name("About");
    cost_ = &add<ResourceCostLedger>();
    time_ = &line(*this, {}, Role::Caption, MUTED);
    add_buttons();
    add_windows();

    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("place", [this] { show_place(); }); });
    UiKit::on_visible(*this, Clock::tick, [this](double, double) { work_->show_tasks(tasks_on_deck()); });
    refresh();
}

void DeckPanel::add_buttons() {
    auto& row = add<Row>(8);
    build_button_ = &button(row, {}, "build", NeonButton::Primary, NEON_BLUE).name("BuildModule").expand_x();
    build_button_->pressed.connect(this, [this] { open_menu(); });
    upgrade_ = &button(row, {}, "bolt").expand_x().name("UpgradeModule");
    upgrade_->pressed.connect(this, [this] { ask(DeckOrder::for_module(DeckOrder::Kind::Upgrade, chosen_module())); });
    demolish_ = &button(row, {}, "cross", NeonButton::Ghost, MUTED).expand_x().name("DemolishModule");
    demolish_->pressed.connect(this, [this] { ask(DeckOrder::for_module(DeckOrder::Kind::Demolish, chosen_module())); });
}

void DeckPanel::add_windows() {
    menu_ = &add<BuildMenu>("build.title.deck", DeckOrder::categories());
    menu_->picked.connect(this, [this](const Text& module) { ask(DeckOrder::new_module(module, free_place())); });
    menu_->link_pressed.connect(this, [this](const Destination& link) {
        menu_->close();
        ReqLink::open_tech(link.id);
    });
    confirm_ = &add<BuildConfirm>();
    confirm_->confirmed.connect(this, [this] { confirm(); });
    confirm_->cancelled.connect(this, [this] { forget_order(); });
    confirm_->turn_pressed.connect(this, [this] { turn(); });
}

// The menu keeps the words that it was made with.
void DeckPanel::translated() {
    if (!menu_) return;
    menu_->free();
    confirm_->free();
    add_windows();
    refresh();
}

void DeckPanel::hidden() {
    if (!menu_) return;
    menu_->close();
    forget_order();
}


// --- what is shown

void DeckPanel::refresh() {
    if (!Sim::started()) return;

    title_->text(capitals(tr("ui.vessa.title")));
    fill_totals();
    work_->show_tasks(tasks_on_deck());
    show_place();
}

void DeckPanel::fill_totals() {
    const auto totals = totals_now();
    Text now;
    for (const MiniStat::Content& total : totals) now = now + "|" + total.value;
    if (!totals_shown_.anew(now)) return;

    totals_->free_children();
    const Text rules = fmt(tr("ui.vessa.levels"), VessaLogic::vessa_level(), int64_t(VessaLogic::orders().size()),
                           VessaLogic::slots(), VessaLogic::module_max_level());
    for (const MiniStat::Content& total : totals) totals_->add<MiniStat>(total).tooltip(rules);
}

Built DeckPanel::chosen_module() const { return VessaLogic::module_at(grid_->selected()); }

void DeckPanel::show_place() {
    if (!Sim::started()) return;

    const Cell cell = grid_->selected();
    const Text zone = VessaLogic::zone_at(cell);
    const Built module = chosen_module();
    const BuildWork order = VessaLogic::order_at(cell);
    const bool none = cell == Cell{}, free = !zone.empty() && module.empty() && order.empty();
    cost_->hide();
    time_->hide();
    upgrade_->hide();
    build_button_->text(tr("build.btn")).visible(free);
    demolish_->visible(!module.empty()).text(tr("ui.vessa.demolish"));
    place_->text(none ? tr("ui.vessa.pick_cell") : zone.empty() ? tr("ui.vessa.shaft") : tr("vessa.zone." + VessaLogic::zone_id(zone)));
    about_->text(tr("ui.vessa.hint")).visible(free);
    if (!module.empty()) show_module(module);
    else if (!order.empty()) {
        place_->text(DeckOrder::name_of(order.module));
        about_->text(tr("ui.ship.building")).show();
    }
    if (menu_->is_open()) menu_->show_items(DeckOrder::items(free_place()));
    if (confirm_->is_open()) confirm_->show_request(order_.request());
}

void DeckPanel::show_module(const Built& module) {
    const DeckOrder next = DeckOrder::for_module(DeckOrder::Kind::Upgrade, module);
    const int64_t level = module.level;
    place_->text(fmt("%s · %s %d/%d", DeckOrder::name_of(next.module), tr("ui.vessa.level"), level, VessaLogic::MAX_MODULE_LEVEL));
    Text about = tr("vessa.m." + next.module + ".desc");
    const Text code = next.check();
    if (!code.empty() && code != "resources") about = about + "\n" + refusal_text(code, {"vessa.upgrade.err"});
    about_->text(about).show();
    if (level >= VessaLogic::MAX_MODULE_LEVEL) return;

    cost_->show();
    cost_->show_resources(VessaLogic::module_cost(next.module, level + 1));
    time_->text(tr("colonyui.time") + " · " + Clock::format_duration(VessaLogic::build_seconds(next.module, level + 1))).show();
    upgrade_->text(fmt(tr("ui.vessa.upgrade"), level + 1)).show();
    upgrade_->enabled(code.empty());
}


// --- what can be done

// The chosen cell if nothing stands there; else whoever builds looks for one.
Cell DeckPanel::free_place() const {
    const Cell cell = grid_->selected();
    const bool free = cell != Cell{} && !VessaLogic::zone_at(cell).empty() && chosen_module().empty() && VessaLogic::order_at(cell).empty();
    return free ? cell : Cell{};
}

void DeckPanel::open_menu() {
    const Cell cell = free_place();
    menu_->show_items(DeckOrder::items(cell));
    menu_->open(fill(tr("build.sub.cell"), {{"cell", fmt("%d,%d", cell.x, cell.y)}}), VessaLogic::zone_at(cell));
}

void DeckPanel::ask(const DeckOrder& order) {
    order_ = order;
    if (order.kind == DeckOrder::Kind::Build) {
        if (order.at != Cell{}) grid_->select(order.at);
        grid_->preview(order.module, order.turned);
    }
    confirm_->show_request(order.request());
}

void DeckPanel::turn() {
    DeckOrder turned = order_;
    turned.turned = !turned.turned;
    if (turned.fits()) ask(turned);
}

void DeckPanel::confirm() {
    if (!order_.carry_out()) return;
    menu_->close();
    forget_order();
}

void DeckPanel::forget_order() {
    confirm_->close();
    order_ = {};
    grid_->preview({});
    refresh();
}
