#include "screens/shop/ShopPanel.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/translate.h"
#include "kit/Navigator.h"
#include "kit/Visible.h"
#include "kit/widgets/NeonDialog.h"
#include "kit/widgets/NeonToast.h"
#include "rules/core/Clock.h"
#include "rules/core/Economy.h"
#include "rules/core/Sim.h"
#include "rules/daily/DailyLogic.h"
#include "rules/economy/Price.h"
#include "rules/shop/TaskSpeedUps.h"
#include "screens/shop/GoodsView.h"

using HubKit::u;
using HubWidgets::Role;
using ShopLogic::Goods, ShopLogic::Pay;

namespace {

constexpr const char* COATS = "cosmetics";
constexpr Pay WAYS[] = {Pay::Resources, Pay::DarkMatter};      // what is scarce comes last
constexpr float BUY = 92;

bool can_buy(const Text& id) { return ShopLogic::check_buy(id, WAYS[0]).empty() || ShopLogic::check_buy(id, WAYS[1]).empty(); }

Goods of_category(const Text& category) {
    Goods all = ShopLogic::goods();
    std::erase_if(all, [&](const ShopLogic::Item& one) { return one.category != category; });
    return all;
}

// " → 150 Metal", where it depends on the way of paying.
Text brings(const Text& id, Pay pay) {
    if (ShopLogic::effect_of(id).use != ShopLogic::Use::Income) return {};
    return " → " + Price::counted(ShopLogic::gains(ShopLogic::bought(id, pay)).resources);
}

// What may still be saved today, to the minute: bars needn't be drawn more often.
List allowances() {
    List left = List::of(ShopLogic::capped_spent());
    for (auto [group, kinds] : ShopLogic::task_groups()) left.append(to_whole(TaskSpeedUps::speed_left(group) / 60));
    return left;
}

}

void ShopPanel::build() {
    category_ = meta().text("category", category_);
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

    const Economy::Look look;
    const Goods goods = of_category(category_);
    List state = List::of(category_, ShopLogic::check_daily(), allowances(), int64_t(ShopLogic::dark_matter()));
    for (const ShopLogic::Item& one : goods)
        for (const Pay pay : WAYS) state.append(List::of(ShopLogic::check_buy(one.id, pay), brings(one.id, pay)));
    if (!shown_.anew(Sim::events(), state)) return;

    free_children();
    add_wallet();
    add_find();
    std::vector<GoodsView::Choice> categories;
    for (const ShopLogic::Category& one : ShopLogic::categories())
        if (!of_category(one.id).empty()) categories.push_back({one.id, tr("shop.cat." + one.id), one.icon});
    GoodsView::choices(*this, categories, category_, [this](const Text& id) {
        category_ = id;
        meta().set("category", id);
        later_once("refresh", [this] { refresh(); });
    });
    add_allowances(goods);
    if (category_ == COATS) add_wardrobe();
    add_shelves(goods);
}

void ShopPanel::follow_time() {
    if (!next_find_) return;
    const double left = ShopLogic::daily_seconds_left();
    next_find_->ratio(1 - left / DailyLogic::DAY_SECONDS).value(Clock::format_duration(left));
}

// It can't be bought, and the button says why.
void ShopPanel::add_wallet() {
    auto& row = HubWidgets::hbox(HubWidgets::card(*this), 12);
    row.add<NeonIcon>("shop.dark_matter", u(40)).ring().center_y();
    HubWidgets::lbl(row, tr("shop.balance"), Role::Body, HubKit::TEXT_SOFT).center_y();
    HubWidgets::lbl(row, fmt_num(std::floor(ShopLogic::dark_matter())), Role::Mono).wrap(Wrap::None).expand_x(0).center_y();
    auto& more = HubWidgets::btn(row, tr("hubb.shop.topup_short"), "shop.coins").center_y().enabled(false);
    more.tooltip(fmt("%s — %s", tr("shop.topup"), tr("shop.soon")));
}

void ShopPanel::add_find() {
    auto& row = HubWidgets::hbox(HubWidgets::card(*this, {}, 0.4f), 12);
    row.add<NeonIcon>("shop.gift_box", u(48)).ring().center_y();
    auto& texts = HubWidgets::vbox(row, 2).center_y();
    HubWidgets::title(texts, tr("hubb.shop.daily"), Role::Title);
    const bool ready = ShopLogic::check_daily().empty();
    const int64_t most = ShopLogic::longest_streak(), streak = ShopLogic::daily_streak();
    HubWidgets::lbl(texts, fmt(tr(ready ? "shop.daily_ready" : "hubb.shop.daily_streak"), streak, most), Role::Caption, HubKit::TEXT_SOFT);
    texts.add<HubWidgets::Pips>(int(most), int(streak)).align_x(Align::Begin);
    if (!ready) {
        next_find_ = &row.add<HubKit::Ring>(64.0f).caption(tr("hubb.shop.next"));
        next_find_->expand_x(0);
        return follow_time();
    }
    auto& claim = HubWidgets::cta(HubWidgets::btn(row, tr("shop.daily_claim")).center_y());
    claim.pressed.connect(this, [this] {
        const Reward found = ShopLogic::claim_daily();
        if (!found.empty()) GoodsView::show_gains(*this, "shop.gift_box", tr("hubb.shop.daily"), found);
    });
}

// How much of the day's measure is left: of dark matter for supplies, or of time that can be saved.
void ShopPanel::add_allowances(const Goods& goods) {
    const bool capped = std::any_of(goods.begin(), goods.end(), [](const ShopLogic::Item& one) { return one.capped; });
    const bool grouped = std::any_of(goods.begin(), goods.end(), [](const ShopLogic::Item& one) { return !one.effect.group.empty(); });
    if (capped) {
        const double spent = ShopLogic::capped_spent(), most = std::max(ShopLogic::capped_most(), 1.0);
        HubWidgets::bar(*this, tr("hubb.shop.cap_dm"), fmt("%d / %d", spent, most), spent / most, spent < most ? "" : "gold")
            .tooltip(fmt(tr("e.shop.cap_dm"), spent, most));
    }
    if (!grouped) return;
    HubWidgets::sec(*this, tr("hubb.shop.cap_speed"));
    auto& bars = add<HubWidgets::AutoGrid>(150.0f, 6);
    for (auto [group, kinds] : ShopLogic::task_groups()) {
        const double left = TaskSpeedUps::speed_left(group);
        HubWidgets::bar(bars, tr("shop.grp." + group), Clock::format_duration(left), left / std::max(TaskSpeedUps::speed_most(), 1.0),
                                  left > 0 ? "" : "dim");
    }
}

// Goods for one kind of work stand together.
void ShopPanel::add_shelves(const Goods& goods) {
    List groups;
    for (const ShopLogic::Item& one : goods)
        if (!groups.has(one.effect.group)) groups.append(one.effect.group);
    for (Text group : groups) {
        if (groups.size() > 1) HubWidgets::sec(*this, tr(group.empty() ? Text("hubb.shop.misc") : "shop.grp." + group));
        auto& grid = add<HubWidgets::AutoGrid>(300.0f, 3);
        for (const ShopLogic::Item& one : goods)
            if (one.effect.group == group) add_goods(grid, one);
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

void ShopPanel::add_goods(Node& grid, const ShopLogic::Item& item) {
    const Text id = item.id;
    const int64_t owned = ShopLogic::owned(id);
    auto& card = GoodsView::card(grid, id, owned > 0 ? fmt("×%d", owned) : Text());
    auto& counter = HubWidgets::hbox(card);
    auto& terms = HubWidgets::vbox(counter, 0).center_y();
    const int64_t left = ShopLogic::left_today(id);
    if (left >= 0) {
        const Text caption = tr(item.once ? "hubb.shop.left_once" : "hubb.shop.left_today");
        HubWidgets::tag(HubWidgets::flow(terms), item.once ? "star" : "clock", fmt("%d", left), caption, left > 0 ? "" : "dim");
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
            HubWidgets::tag(prices, "res." + resource, fmt_num(amount.real()) + brings(id, pay), {}, Sim::can_afford(price) ? "" : "dim");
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
                                : fmt(tr("hubb.shop.buy_res"), Price::counted(cost));
        const char* style = options.buttons.empty() ? "primary" : "ghost";
        options.buttons.push_back({dark ? "dark" : "resources", price + brings(id, pay), style, refused.empty()});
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
