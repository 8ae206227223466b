#include "screens/colony/build/BuildList.h"

#include "base/translate.h"
#include "kit/Cascades.h"
#include "kit/PhoneSizes.h"
#include "kit/hub/HubParts.h"
#include "kit/widgets/Pieces.h"
#include "screens/colony/art/BuildingIcon.h"
#include "screens/colony/art/ConstructionArt.h"

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr float CARD_WIDTH = 236, RISE = 12;

StyleBox card_box(bool recommended) {
    StyleBox box;
    box.fill = recommended ? Colour{0.045f, 0.082f, 0.15f, 0.55f} : Colour{0.025f, 0.044f, 0.082f, 0.42f};
    box.border = recommended ? palette::LILAC.with_alpha(0.8f) : palette::LINE.mix(palette::NEON_BLUE, 0.25f).with_alpha(0.9f);
    return box.all_borders(recommended ? 2 : 1).all_radii(12).all_margins(10);
}

StyleBox hint_box() {
    StyleBox box;
    box.fill = palette::GRAPHITE_2.mix(palette::CYAN, 0.12f).with_alpha(0.62f);
    box.margin[0] = 6;
    return box.all_radii(5);
}

}


BuildCard::BuildCard(const BuildItem& item, bool explains) : Fluent(card_box(item.recommended)), item_(item), explains_(explains) {
    name("card " + item.id);
}

void BuildCard::build() {
    auto& card = add<Column>(8);
    auto& body = card.add<Column>(8).opacity(item_.blocked ? 0.78f : 1);
    auto& head = body.add<Row>(10);
    head.add<BuildingIcon>(item_.id, 64.0f).before(ConstructionArt::behind(item_.id, item_.category)).align_y(Align::Begin);
    auto& about = head.add<Column>(2).expand_x();
    UiKit::style_label(about.add<Label>(item_.name).wrap().lines_at_most(2).tooltip(item_.name), Role::Title);
    const Text step = item_.recommended ? "★ " + tr("build.recommended") + " · " + item_.step_line : item_.step_line;
    UiKit::style_label(about.add<Label>(step).wrap().lines_at_most(2).tooltip(step), Role::Caption,
                       item_.recommended ? palette::LILAC_SMALL : palette::MUTED);
    UiKit::style_label(about.add<Label>(item_.line).wrap().tooltip(item_.line_full), Role::Body,
                       item_.blocked ? palette::MUTED : palette::LIME);
    cost_ = &body.add<CostChips>();
    refresh(item_);

    card.spacer();
    auto& buttons = card.add<Row>(8);
    if (item_.blocked) {                               // what is missing stands where the way on would be
        condition(buttons, item_.reason.text, false, item_.reason.way, [this](const Destination& link) { link_pressed(link); });
        buttons.child(0)->expand_x();
    } else {
        auto& build = button(buttons, tr("build.confirm.ok_build"), "build", NeonButton::Primary, palette::NEON_BLUE);
        build.name("build " + item_.id).tooltip(item_.reason.text).expand_x();
        build.pressed.connect(this, [this] { build_pressed(); });
    }
    if (explains_) button(buttons, tr("b156.info"), "info").name("info " + item_.id).pressed.connect(this, [this] { info_pressed(); });
}

// The chips of the price explain their resources.
bool BuildCard::input(const Event& event) {
    if (cost_->rect_in(*this).has(event.at)) return false;
    if (tap_.tapped(event, area().has(event.at))) {
        if (explains_) info_pressed();
        else if (!item_.blocked) build_pressed();
    }
    return TapWatch::hears(event);
}

void BuildCard::refresh(const BuildItem& item) { cost_->show_cost(item.cost, item.seconds); }


BuildList::BuildList(bool docked) : Fluent(10), docked_(docked) {}

void BuildList::build() {
    if (!category_.id.empty()) fill();
}

void BuildList::show_items(const std::vector<BuildItem>& items, const BuildCategory& category) {
    category_ = category;
    items_.clear();
    std::copy_if(items.begin(), items.end(), std::back_inserter(items_),
                 [&](const BuildItem& item) { return item.category == category.id; });
    std::stable_sort(items_.begin(), items_.end(), [this](const BuildItem& a, const BuildItem& b) {
        if (!docked_ && a.group != b.group) return a.group < b.group;
        return a.recommended != b.recommended ? a.recommended : a.blocked < b.blocked;
    });
    if (in_tree()) fill();
}

Text BuildList::signature() const {
    Text all = fmt("%s|%d", category_.id, only_now_);
    for (const BuildItem& item : items_)
        all = all + fmt("|%s%d%d%d%s%s%s", item.id, item.blocked, item.can, item.recommended, item.reason.text, item.line, item.step_line);
    return all;
}

void BuildList::fill() {
    if (!shown_.anew(signature())) {
        refresh_prices();
        return;
    }
    free_children();
    fill_head(add<Row>(8));
    Grid* cards = nullptr;
    int64_t group = 0;
    for (const BuildItem& item : items_) {
        if (only_now_ && !item.can) continue;
        const bool opens = !docked_ && std::exchange(group, item.group) != item.group;
        if (opens) heading(*this, item.group_title);
        if (opens || !cards) cards = &add<Grid>(1, 10.0f).cell_width(UiKit::touchable(CARD_WIDTH));
        add_card(*cards, item);
    }
    if (!cards) line(*this, tr(only_now_ ? "build.empty_now" : "build.empty"), Role::Body, palette::MUTED);
}

void BuildList::refresh_prices() {
    for (Grid* cards : children<Grid>())
        for (BuildCard* card : cards->children<BuildCard>())
            for (const BuildItem& item : items_)
                if (item.id == card->id()) card->refresh(item);
}

void BuildList::fill_head(Node& row) {
    const int64_t ready = std::count_if(items_.begin(), items_.end(), [](const BuildItem& item) { return item.can; });
    const Text count = ::fill(tr("build.count"), {{"n", ready}, {"total", int64_t(items_.size())}});
    line(row, category_.label + " · " + count, Role::Body, palette::MUTED).expand_x().center_y();
    auto& filter = button(row, tr("build.filter.now"), "bolt", NeonButton::Tab);
    filter.active(only_now_);
    filter.pressed.connect(this, [this] {
        only_now_ = !only_now_;
        fill();
    });
}

void BuildList::add_card(Node& cards, const BuildItem& item) {
    auto& card = cards.add<BuildCard>(item, docked_);
    card.build_pressed.connect(this, [this, id = item.id] { build_pressed(id); });
    card.info_pressed.connect(this, [this, id = item.id] { info_pressed(id); });
    card.link_pressed.connect(this, [this](const Destination& link) { link_pressed(link); });
}

void BuildList::come_in() {
    if (Grid* cards = find<Grid>()) UiKit::cascade(*cards, RISE);
}


BuildTabs::BuildTabs(const std::vector<BuildCategory>& categories) : Fluent(6), categories_(categories) {}

void BuildTabs::build() {
    for (const BuildCategory& category : categories_) {
        auto& tab = button(*this, {}, category.emoji, NeonButton::Tab, palette::NEON_BLUE);
        tab.name(category.id).min_size(UiKit::touchable(44), UiKit::touchable(44)).tooltip(category.label).accessible(category.label);
        tab.pressed.connect(this, [this, id = category.id] { chosen(id); });
    }
}

void BuildTabs::mark(const Text& current, const std::vector<BuildItem>& items) {
    for (NeonButton* tab : children<NeonButton>()) {
        const bool shown = tab->name() == current;
        const bool any = std::any_of(items.begin(), items.end(),
                                     [&](const BuildItem& item) { return item.can && item.category == tab->name(); });
        tab->active(shown).opacity(any || shown ? 1 : 0.62f);
    }
}


BuildHint::BuildHint() : Fluent(hint_box()) {}

void BuildHint::build() {
    auto& row = add<Row>(4);
    words_ = &line(row, {}, Role::Caption, palette::MUTED).expand_x().center_y();
    auto& away = row.add<HubKit::Pressable>().min_size(UiKit::for_thumb(26), UiKit::for_thumb(26));
    away.add<NeonIcon>("close", UiKit::touchable(14)).center();
    away.name("close hint").tooltip(tr("build.close")).accessible(tr("build.close"));
    away.pressed.connect(this, [this] {
        away_ = true;
        hide();
    });
}

void BuildHint::tell(const Text& hint, bool opened) {
    if (opened) away_ = false;
    words_->text(hint);
    visible(!away_ && !hint.empty());
}
