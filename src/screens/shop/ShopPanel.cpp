#include "screens/shop/ShopPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "rules/core/Sim.h"
#include "rules/shop/TaskSpeedUps.h"
#include "screens/shop/GoodsView.h"

using HubKit::u;
using HubWidgets::Role;
using ShopLogic::Pay;

namespace {

constexpr const char* COATS = "cosmetics";
constexpr Pay WAYS[] = {Pay::Resources, Pay::DarkMatter};      // what is scarce comes last
constexpr float BUY = 92;

bool can_buy(const Text& id) { return ShopLogic::check_buy(id, WAYS[0]).empty() || ShopLogic::check_buy(id, WAYS[1]).empty(); }

List of_category(const Text& category) {
    List all;
    for (Record one : ShopLogic::goods())
        if (one.text("category") == category) all.append(one.text("id"));
    return all;
}

constexpr double DAY = 86400;

Text group_of(const Text& id) { return ShopLogic::effect_of(id).group; }

// What may still be saved today, to the minute: bars needn't be drawn more often.
List allowances() {
    List left = List::of(ShopLogic::capped_spent());
    for (auto [group, rules] : ShopLogic::catalogue()().record("task_groups")) left.append(to_whole(TaskSpeedUps::speed_left(group) / 60));
    return left;
}

}

static HubSections::Offer offer("shop", [] { return Owned<Node>(new ShopPanel); });

ShopPanel::ShopPanel() : Fluent(u(10)) { expand_x(); }

void ShopPanel::build() {
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    every(1, [this] {
        if (!visible_in_tree()) return;
        refresh();
        follow_time();
    });
    refresh();
}

void ShopPanel::refresh() {
    if (!in_tree() || !Sim::started()) return;

    const List ids = of_category(category_);
    List state = List::of(category_, ShopLogic::check_daily(), allowances(), int64_t(ShopLogic::dark_matter()));
    for (Text id : ids) {
        state.append(List::of(ShopLogic::owned(id), ShopLogic::left_today(id)));
        for (const Pay pay : WAYS) state.append(ShopLogic::check_buy(id, pay));
    }
    if (!shown_.anew(state)) return;

    free_children();
    add_wallet();
    add_find();
    std::vector<GoodsView::Choice> categories;
    for (Record one : ShopLogic::catalogue()().list("categories"))
        if (const Text id = one.text("id"); !of_category(id).empty()) categories.push_back({id, tr("shop.cat." + id), one.text("icon")});
    GoodsView::choices(*this, categories, category_, [this](const Text& id) {
        category_ = id;
        later_once("refresh", [this] { refresh(); });
    });
    add_allowances(ids);
    if (category_ == COATS) add_wardrobe();
    add_shelves(ids);
}

void ShopPanel::follow_time() {
    if (!next_find_) return;
    const double left = ShopLogic::daily_seconds_left();
    next_find_->ratio(1 - left / DAY).value(HubWidgets::dur(left));
}

// It can't be bought, and the button says why.
void ShopPanel::add_wallet() {
    auto& row = HubWidgets::hbox(HubWidgets::card(*this), 12);
    row.add<NeonIcon>("shop.dark_matter", u(40)).ring().center_y();
    HubWidgets::lbl(row, tr("shop.balance"), Role::Body, HubKit::TEXT_SOFT, false).expand_x(0).center_y();
    HubWidgets::lbl(row, fmt_num(std::floor(ShopLogic::dark_matter())), Role::Mono).wrap(Wrap::None).center_y();
    auto& more = HubWidgets::btn(row, tr("hubb.shop.topup_short"), "shop.coins").center_y().enabled(false);
    more.tooltip(fmt("%s — %s", tr("shop.topup"), tr("shop.soon")));
}

void ShopPanel::add_find() {
    auto& row = HubWidgets::hbox(HubWidgets::card(*this, {}, 0.4f), 12);
    row.add<NeonIcon>("shop.gift_box", u(48)).ring().center_y();
    auto& texts = HubWidgets::vbox(row, 2).center_y();
    HubWidgets::title(texts, tr("hubb.shop.daily"), Role::Title);
    const bool ready = ShopLogic::check_daily().empty();
    const int64_t most = ShopLogic::catalogue()().record("daily").whole("max_streak"), streak = ShopLogic::daily_streak();
    HubWidgets::lbl(texts, fmt(tr(ready ? "shop.daily_ready" : "hubb.shop.daily_streak"), streak, most), Role::Caption, HubKit::TEXT_SOFT);
    texts.add<HubWidgets::Pips>(int(most), int(streak)).align_x(Align::Begin);
    if (!ready) {
        next_find_ = &row.add<HubKit::Ring>(64.0f).caption(tr("hubb.shop.next"));
        next_find_->expand_x(0);
        return follow_time();
    }
    auto& claim = HubWidgets::cta(HubWidgets::btn(row, tr("shop.daily_claim")).center_y());
    claim.pressed.connect(this, [this] {
        const ShopLogic::Gains found = ShopLogic::claim_daily();
        if (!found.empty()) GoodsView::show_gains(*this, "shop.gift_box", tr("hubb.shop.daily"), found);
    });
}

// How much of the day's measure is left: of dark matter for supplies, or of time that can be saved.
void ShopPanel::add_allowances(const List& goods) {
    bool capped = false, grouped = false;
    for (Text id : goods) {
        capped = capped || ShopLogic::item(id).flag("dm_cap");
        grouped = grouped || !group_of(id).empty();
    }
    if (capped) {
        const double spent = ShopLogic::capped_spent(), most = std::max(ShopLogic::capped_most(), 1.0);
        HubWidgets::bar(*this, tr("hubb.shop.cap_dm"), fmt("%d / %d", spent, most), spent / most, spent < most ? "" : "gold")
            .tooltip(fmt(tr("e.shop.cap_dm"), spent, most));
    }
    if (!grouped) return;
    HubWidgets::sec(*this, tr("hubb.shop.cap_speed"));
    auto& bars = add<HubWidgets::AutoGrid>(150.0f, 6);
    for (auto [group, rules] : ShopLogic::catalogue()().record("task_groups")) {
        const double left = TaskSpeedUps::speed_left(group);
        HubWidgets::bar(bars, tr("shop.grp." + group), HubWidgets::dur(left), left / std::max(TaskSpeedUps::speed_most(), 1.0),
                                  left > 0 ? "" : "dim");
    }
}

// Goods for one kind of work stand together.
void ShopPanel::add_shelves(const List& goods) {
    List groups;
    for (Text id : goods)
        if (!groups.has(group_of(id))) groups.append(group_of(id));
    for (Text group : groups) {
        if (groups.size() > 1) HubWidgets::sec(*this, tr(group.empty() ? Text("hubb.shop.misc") : "shop.grp." + group));
        auto& grid = add<HubWidgets::AutoGrid>(300.0f, 3);
        for (Text id : goods)
            if (group_of(id) == group) add_goods(grid, id);
    }
}

// Coats are tried on before they are bought.
void ShopPanel::add_wardrobe() {
    auto& row = HubWidgets::hbox(HubWidgets::card(*this, {}, 0.4f), 12);
    row.add<NeonIcon>("shop.gift", u(48)).ring().center_y();
    HubWidgets::title(row, tr("ui.v5.vessa.skin")).center_y();
    auto& open = HubWidgets::cta(HubWidgets::btn(row, tr("ui.v5.vessa.skin_hint")).center_y());
    open.name("Wardrobe");
    open.pressed.connect(this, [] { Navigator::go({"ship", "coats", "vessa"}); });
}

void ShopPanel::add_goods(Node& grid, const Text& id) {
    const int64_t owned = ShopLogic::owned(id);
    auto& card = GoodsView::card(grid, id, owned > 0 ? fmt("×%d", owned) : Text());
    auto& counter = HubWidgets::hbox(card);
    auto& terms = HubWidgets::vbox(counter, 0).center_y();
    const int64_t left = ShopLogic::left_today(id);
    if (left >= 0) {
        const bool once = ShopLogic::item(id).flag("once");
        const Text caption = tr(once ? "hubb.shop.left_once" : "hubb.shop.left_today");
        HubWidgets::tag(HubWidgets::flow(terms), once ? "star" : "clock", fmt("%d", left), caption, left > 0 ? "" : "dim");
    }
    add_prices(terms, id);

    const bool possible = can_buy(id);
    const Text refused = possible ? Text() : ShopLogic::check_buy(id, Pay::DarkMatter);
    if (!possible && refused != "funds") HubWidgets::lbl(terms, GoodsView::reason(refused), Role::Caption, palette::MUTED);
    auto& button = HubWidgets::btn(counter, tr("hubb.shop.buy")).enabled(possible);
    button.name("buy:" + id).min_width(u(BUY)).expand_x(0).center_y();
    if (!possible) button.tooltip(GoodsView::reason(refused));
    button.pressed.connect(this, [this, id] { ask(id); });
}

// What the player can't pay is dim.
void ShopPanel::add_prices(Node& in, const Text& id) {
    auto& prices = HubWidgets::flow(in);
    for (const Pay pay : WAYS) {
        const Record price = ShopLogic::price(id, pay);
        if (!price.empty() && prices.child(0)) HubWidgets::lbl(prices, "/", Role::Body, palette::MUTED, false).expand_x(0).center_y();
        for (auto [resource, amount] : price)
            HubWidgets::tag(prices, "res." + resource, fmt_num(amount.real()), {}, Sim::can_afford(price) ? "" : "dim");
    }
}

// --- what players do

void ShopPanel::ask(const Text& id) {
    NeonDialog::Options options;
    options.icon = GoodsView::icon_of(id);
    options.title = ShopLogic::item_name(id);
    options.text = tr("hubb.shop.confirm") + "\n" + ShopLogic::describe(id);
    for (const Pay pay : WAYS) {
        const Record cost = ShopLogic::price(id, pay);
        if (cost.empty()) continue;
        const bool dark = pay == Pay::DarkMatter;
        const Text refused = ShopLogic::check_buy(id, pay);
        const Text price = dark ? fmt(tr("hubb.shop.buy_dm"), cost.whole("dark_matter"))
                                : fmt(tr("hubb.shop.buy_res"), ShopLogic::amounts(cost));
        options.buttons.push_back({dark ? "dark" : "resources", price, options.buttons.empty() ? "primary" : "ghost", refused.empty()});
        if (!refused.empty() && refused != "funds") options.text = options.text + "\n" + GoodsView::reason(refused);
    }
    options.buttons.push_back({"cancel", tr("ui.cancel")});
    NeonDialog::confirm(top(), std::move(options)).closed.connect(this, [this, id](const Text& choice) {
        if (choice != "cancel") buy(id, choice == "dark" ? Pay::DarkMatter : Pay::Resources);
    });
}

void ShopPanel::buy(const Text& id, Pay pay) {
    const Text refused = ShopLogic::buy(id, pay);
    if (refused.empty()) NeonToast::toast(*this, fmt(tr("shop.bought"), ShopLogic::item_name(id)));
    else NeonToast::toast(*this, GoodsView::reason(refused), palette::ORANGE);
}
