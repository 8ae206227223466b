#include "screens/shop/InventoryPanel.h"

#include "base/text.h"
#include "base/translate.h"
#include "kit/TabSlider.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/shop/ShopLogic.h"
#include "rules/shop/TaskSpeedUps.h"
#include "screens/shop/SpeedSheet.h"

using namespace HubWidgets;
using namespace palette;

namespace {

constexpr float CELL = 104, CELL_PICTURE = 56, HEAD_PICTURE = 72;
constexpr int MOST_COLUMNS = 8;
constexpr Colour RARITY[] = {Colour::hex(0x8d99b5), Colour::hex(0x5f7dff), Colour::hex(0x58d0ff), Colour::hex(0xb9a2ff), Colour::hex(0xf0b45c)};
constexpr double PRICES[] = {3, 8, 15, 30};            // up to which a thing is of that rarity
constexpr const char* EFFECTS[] = {ShopLogic::SHIELD_PLANET, ShopLogic::SHIELD_VESSA, ShopLogic::HASTE, ShopLogic::PLASMA_GEN};

struct Filter { const char *id, *icon; };
constexpr Filter FILTERS[] = {{"all", "crate"}, {"boost", "bolt"}, {"shield", "shield"}, {"tp", "wormhole"}, {"other", "gift"}};

Text picture_of(const Text& item) {
    const Text own = "shop." + text::replace(item, "@x", "");
    return HubKit::has_icon(own) ? own : ShopLogic::item(item).text("icon", "gift");
}

Text reason_text(const Text& code) { return tr_or("shop.reason." + code, tr_or("e.shop.reason." + code, tr("shop.reason.failed"))); }

}

static HubSections::Offer offer("inventory", [] { return Owned<Node>(new InventoryPanel); });

InventoryPanel::InventoryPanel() : Fluent(u(10)) { expand_x(); }

Text InventoryPanel::kind_of(const Text& item) {
    const Text type = ShopLogic::effect_of(item).text("type");
    if (type == "reduce" || type == "finish" || type == "haste") return "boost";
    return type == "shield" ? "shield" : type == "teleport" ? "tp" : "other";
}

int64_t InventoryPanel::rarity_of(const Text& item) {
    const double price = std::floor(ShopLogic::item(item).record("price").real("dm"));
    return std::count_if(std::begin(PRICES), std::end(PRICES), [&](double most) { return price > most; });
}

void InventoryPanel::build() {
    said_ = &lbl(*this, Text()).hide();
    effects_ = &add<Column>(u(6)).hide();
    filters_ = &flow(*this);
    detail_ = &add<Column>();
    items_ = &add<Column>(u(8));
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(0.5, [this] { if (visible_in_tree()) show_effects(); });
    refresh();
}

void InventoryPanel::translated() {
    effects_shown_ = {};
    if (items_) refresh();
}

void InventoryPanel::show_boosters() {
    filter_ = "boost";
    open_ = {};
    refresh();
}

void InventoryPanel::refresh() {
    items_->free_children();
    if (!Sim::started()) return;

    const List owned = ShopLogic::inventory_list();
    if (ShopLogic::owned(open_) <= 0) open_ = {};
    show_effects();
    show_filters(!owned.empty());
    show_detail();
    show_items(owned);
}


// What is at work.
void InventoryPanel::show_effects() {
    List active;
    for (const char* effect : EFFECTS)
        if (ShopLogic::effect_remaining(effect) > 0) active.append(effect);
    if (const Text now = text::join(active, ","); now != std::exchange(effects_shown_, now)) {
        effects_->free_children();
        running_.clear();
        if (!active.empty()) sec(*effects_, tr("shop.active"));
        auto& tags = flow(*effects_);
        for (Text effect : active) running_.emplace_back(effect, &tag(tags, "state.buff", Text(), tr("shop.eff." + effect), "lit"));
        effects_->visible(!active.empty());
    }
    name_effects();
}

void InventoryPanel::name_effects() {
    for (auto& [effect, shown] : running_)
        if (shown) shown->value(Clock::format_duration(ShopLogic::effect_remaining(effect)));
}


// All that is owned.
void InventoryPanel::show_filters(bool any) {
    filters_->free_children();
    filters_->visible(any);
    for (const Filter& filter : FILTERS) {
        auto& button = btn(*filters_, tr(fmt("hubb.inv.f.%s", filter.id)), filter.icon).chosen(filter_ == filter.id);
        button.name(filter.id).pressed.connect(this, [this, id = filter.id] {
            filter_ = id;
            refresh();
        });
    }
}

void InventoryPanel::show_items(const List& owned) {
    if (owned.empty()) return empty(*items_, "shop.chest", tr("shop.inv_empty"), tr("hubb.inv.empty_sub"));

    auto& grid = items_->add<AutoGrid>(CELL, MOST_COLUMNS);
    bool any = false;
    for (Record one : owned) {
        const Text item = one.text("id");
        if (filter_ != "all" && kind_of(item) != filter_) continue;
        add_cell(grid, item, one.whole("count"));
        any = true;
    }
    if (!any) empty(*items_, "ui.filter", tr("hubb.inv.none_f"));
}

void InventoryPanel::add_cell(Node& grid, const Text& item, int64_t count) {
    const bool opened = item == open_;
    auto& cell = grid.add<Card>(8.0f).interactive(true).lit(opened ? 0.7f : 0);
    cell.name(item).tooltip(ShopLogic::describe(item)).accessible(ShopLogic::item_name(item)).expand_x();
    cell.pressed.connect(this, [this, item] { open(item == open_ ? Text() : item); });
    auto& column = vbox(cell, 4);
    column.pointer(Pointer::Ignore);
    column.add<Glyph>(picture_of(item), CELL_PICTURE).center_x();
    lbl(column, fmt("×%d", count), Role::Mono, opened ? CYAN : MUTED).text_align(Align::Center);
    lbl(column, ShopLogic::item_name(item), Role::Caption).lines_at_most(3).text_align(Align::Center);
    column.spacer();
    column.add<ColourRect>(RARITY[rarity_of(item)]).min_height(2);
}

void InventoryPanel::open(const Text& item) {
    open_ = item;
    refresh();
    if (!item.empty()) after_frames(1, [this] {
        if (auto* scroll = above<Scroll>()) scroll->reveal_at_top(*detail_);
    });
}


// The thing that he looks at.
void InventoryPanel::show_detail() {
    detail_->free_children();
    detail_->visible(!open_.empty());
    if (open_.empty()) return;

    auto& all = card(*detail_, Text(), 0.35f);
    add_head(all);
    const Record effect = ShopLogic::effect_of(open_);
    const Text type = effect.text("type"), mode = effect.text("mode");
    if (type == "reduce" || type == "finish") add_tasks(all);
    else if (type == "teleport" && mode == "orbit") add_worlds(all);
    else if (type == "teleport" && mode == "system") add_systems(all);
    else add_use(all);
}

void InventoryPanel::add_head(Node& card) {
    auto& head = hbox(card, 12);
    head.add<Glyph>(picture_of(open_), HEAD_PICTURE).align_y(Align::Begin);
    auto& about = vbox(head, 4);
    about.expand_x();
    title(about, ShopLogic::item_name(open_));
    auto& tags = flow(about);
    tag(tags, "crate", fmt("×%d", ShopLogic::owned(open_)), tr("hubb.inv.have"), "lit");
    tag(tags, "star", tr(fmt("hubb.inv.r.%d", rarity_of(open_))), Text(), "dim");
    lbl(about, ShopLogic::describe(open_), Role::Body, HubKit::TEXT_SOFT);
}

void InventoryPanel::add_use(Node& card) {
    const Text refusal = ShopLogic::check_use(open_);
    if (!refusal.empty()) lbl(card, reason_text(refusal), Role::Caption, MUTED);
    auto& button = btn(card, tr("shop.use"), "ui.ok", refusal.empty(), true);
    button.name("Use").enabled(refusal.empty()).pressed.connect(this, [this] { use(); });
    if (refusal.empty()) cta(button);
}

void InventoryPanel::add_tasks(Node& card) {
    sec(card, tr("hubb.inv.choose_task"));
    const Record effect = ShopLogic::effect_of(open_);
    const List tasks = TaskSpeedUps::tasks(effect.text("group"));
    if (tasks.empty()) lbl(card, tr("shop.reason.no_task"), Role::Caption, MUTED);
    for (Record task : tasks) {
        const int64_t id = task.whole("id");
        const Text refusal = ShopLogic::check_use(open_, {{"task", id}});
        lbl(card, fmt("%s · %s", ShopLogic::task_name(task), Clock::format_duration(Clock::task_remaining(task))));
        auto& button = btn(card, tr("shop.apply_booster"), "time", refusal.empty(), true).enabled(refusal.empty());
        const Text preferred = effect.text("type") == "finish" ? Text("finish_all") : "single:" + open_;
        button.pressed.connect(this, [this, id, preferred] { SpeedSheet::open(*this, id, preferred); });
        if (!refusal.empty()) lbl(card, reason_text(refusal), Role::Caption, MUTED);
    }
}

void InventoryPanel::add_worlds(Node& card) {
    sec(card, tr("hubb.inv.choose_orbit"));
    const int64_t system = GalaxyLogic::current_index();
    int64_t index = -1;
    for (Record body : SystemGen::ensure(system).list("bodies")) {
        ++index;
        if (body.text("kind") == "belt" || body.flag("devoured")) continue;
        add_target(card, body.text("name", body.text("id")), {{"system", system}, {"body", index}});
    }
}

void InventoryPanel::add_systems(Node& card) {
    sec(card, tr("hubb.inv.choose_system"));
    const List systems = GalaxyGen::ensure();
    for (Value visited : Sim::state().record("galaxy").list("visited"))
        if (const int64_t index = visited.whole(); index < int64_t(systems.size()))
            add_target(card, systems.at(index).record().text("name"), {{"system", index}});
}

void InventoryPanel::add_target(Node& card, const Text& name, const Record& target) {
    const Text refusal = ShopLogic::check_use(open_, target);
    auto& button = btn(card, name, "ui.chevron_forward", false, true);
    button.enabled(refusal.empty()).tooltip(refusal.empty() ? Text() : reason_text(refusal));
    button.pressed.connect(this, [this, name, target] {
        Confirm::Spec question;
        question.icon = picture_of(open_);
        question.title = ShopLogic::item_name(open_);
        question.sub = tr("hubb.inv.confirm");
        question.lines = {ShopLogic::describe(open_), fmt(tr("hubb.inv.target"), name)};
        question.ok = tr("shop.use");
        question.ok_icon = "ui.ok";
        Confirm::open(*this, question, [this, target] { use(target); });
    });
}

void InventoryPanel::use(const Record& target) {
    const Text item = open_, refusal = ShopLogic::check_use(item, target);
    const bool used = refusal.empty() && ShopLogic::use(item, target);
    said_->text(used ? fmt(tr("shop.used"), ShopLogic::item_name(item)) : reason_text(refusal.empty() ? Text("failed") : refusal));
    said_->colour(used ? CYAN : GOLD).show();
    later_once("refresh", [this] { refresh(); });
}
