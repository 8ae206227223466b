#include "screens/shop/GoodsView.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/widgets/NeonDialog.h"
#include "rules/shop/ShopLogic.h"

using HubWidgets::Role;

namespace {

constexpr float PICTURE = 60;

// What costs more dark matter is rarer, and has a ring of its own colour.
struct Rarity {
    double most;
    Colour colour;
};
constexpr Rarity RARITIES[] = {{3, palette::MUTED}, {8, palette::COSMIC}, {15, palette::CYAN}, {30, palette::LILAC}};

Colour rarity_colour(const Text& id) {
    const double price = ShopLogic::price(id, ShopLogic::Pay::DarkMatter).real("dark_matter");
    for (const Rarity& rarity : RARITIES)
        if (price <= rarity.most) return rarity.colour;
    return palette::ORANGE;
}

Text picture_of(const Text& id) { return "shop." + ShopLogic::item(id).text("id"); }

}

namespace GoodsView {

Text reason(const Text& code) { return tr_or("shop.reason." + code, tr("shop.reason.failed")); }

// In a row of cards the buttons stand on one line, however long the texts are.
Column& card(Node& in, const Text& id, const Text& count) {
    auto& column = HubWidgets::card(in);
    auto& row = HubWidgets::hbox(column, 12);
    row.add<NeonIcon>(picture_of(id), HubKit::u(PICTURE)).ring().colour(rarity_colour(id));
    auto& texts = HubWidgets::vbox(row, 4);
    HubWidgets::title(texts, ShopLogic::item_name(id) + (count.empty() ? Text() : "  " + count), Role::Body).wrap();
    HubWidgets::lbl(texts, ShopLogic::describe(id), Role::Caption, HubKit::TEXT_SOFT);
    column.spacer();
    return column;
}

void show_gains(Node& from, const Text& icon, const Text& title, const Record& gains) {
    NeonDialog::Options options;
    options.title = title;
    options.icon = icon;
    options.no_cancel = true;
    for (auto [id, count] : gains.record("items"))
        options.chips.push_back(HubKit::chip_of(picture_of(id), fmt("×%d", count.whole()), ShopLogic::item_name(id), true));
    for (auto [id, amount] : gains.record("resources"))
        options.chips.push_back(HubKit::chip_of("res." + id, "+" + fmt_num(amount.real()), tr("res." + id)));
    NeonDialog::confirm(from.top(), std::move(options));
}

void choices(Node& in, const std::vector<Choice>& all, const Text& chosen, const std::function<void(const Text&)>& pick) {
    auto& row = HubWidgets::flow(in);
    for (const Choice& one : all) {
        auto& button = HubWidgets::btn(row, one.text).active(one.id == chosen);
        button.name(one.id);
        button.pressed.connect(&button, [id = one.id, pick] { pick(id); });
    }
}

}
