#include "screens/shop/GoodsView.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/NeonDialog.h"
#include "screens/vessa/VessaHullArt.h"

using HubWidgets::Role;

namespace {

constexpr float PICTURE = 60, COAT = 92;

// What costs more dark matter is rarer, and has a ring of its own colour.
struct Rarity {
    double most;
    Colour colour;
    const char* name;
};
constexpr Rarity RARITIES[] = {{3, palette::MUTED, "ach.r.common"},
                               {8, palette::COSMIC, "ach.r.uncommon"},
                               {15, palette::CYAN, "ach.r.rare"},
                               {30, palette::LILAC, "ach.r.epic"},
                               {1e9, palette::ORANGE, "ach.r.legendary"}};

const Rarity& rarity_of(const Text& id) {
    const double price = ShopLogic::price(id, ShopLogic::Pay::DarkMatter).real("dark_matter");
    return *std::find_if(std::begin(RARITIES), std::end(RARITIES) - 1, [=](const Rarity& one) { return price <= one.most; });
}

bool is_coat(const Text& id) { return ShopLogic::effect_of(id).use == ShopLogic::Use::Coat; }

// Coats are shown as they are worn.
void add_picture(Node& in, const Text& id) {
    const float high = HubKit::u(PICTURE);
    if (!is_coat(id)) in.add<NeonIcon>(GoodsView::icon_of(id), high).ring().colour(rarity_of(id).colour);
    else in.add<TextureRect>(VessaHullArt::in_coat(ShopLogic::effect_of(id).of)).min_size(HubKit::u(COAT), high);
}

}

namespace GoodsView {

Text reason(const Text& code) { return tr_or("shop.reason." + code, tr("shop.reason.failed")); }

Text icon_of(const Text& id) {
    const ShopLogic::Item item = ShopLogic::item(id);
    const Text own = "shop." + item.id;
    return HubKit::has_icon(own) ? own : "shop." + item.icon;
}

// In a row of cards the buttons stand on one line, however long the texts are.
Column& card(Node& in, const Text& id, const Text& count) {
    auto& column = HubWidgets::card(in);
    auto& row = HubWidgets::hbox(column, 12);
    add_picture(row, id);
    auto& texts = HubWidgets::vbox(row, 4);
    HubWidgets::title(texts, ShopLogic::item_name(id) + (count.empty() ? Text() : "  " + count), Role::Body).wrap();
    if (!is_coat(id)) HubWidgets::lbl(texts, tr(rarity_of(id).name), Role::Caption, rarity_of(id).colour);
    HubWidgets::lbl(texts, ShopLogic::describe(id), Role::Caption, HubKit::TEXT_SOFT);
    column.spacer();
    return column;
}

void show_gains(Node& from, const Text& icon, const Text& title, const Reward& gains) {
    NeonDialog::Options options;
    options.title = title;
    options.icon = icon;
    options.no_cancel = true;
    for (auto [id, count] : gains.items)
        options.chips.push_back(HubKit::chip_of(icon_of(id), fmt("×%d", count.whole()), ShopLogic::item_name(id), true));
    for (auto [id, amount] : gains.resources)
        options.chips.push_back(HubKit::chip_of("res." + id, "+" + fmt_num(amount.real()), tr("res." + id)));
    NeonDialog::confirm(from.top(), std::move(options));
}

void choices(Node& in, const std::vector<Choice>& all, const Text& chosen, const std::function<void(const Text&)>& pick) {
    auto& row = HubWidgets::flow(in);
    for (const Choice& one : all) {
        auto& button = HubWidgets::btn(row, one.text, one.icon).active(one.id == chosen);
        button.name(one.id);
        button.pressed.connect(&button, [id = one.id, pick] { pick(id); });
    }
}

}
