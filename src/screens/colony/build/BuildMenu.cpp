#include "screens/colony/build/BuildMenu.h"

#include "base/translate.h"
#include "kit/widgets/DragList.h"
#include "kit/widgets/Pieces.h"

using UiKit::Side;

namespace {

constexpr int LAYER = 55;
constexpr float BESIDE_BAR = 8, GAP = 10, NARROWEST = 340, WIDEST = 480, SHARE = 0.42f;
constexpr float LOW = 640, LOW_TOP = 0.3f;             // a low window keeps its upper part free
constexpr float FROM_BELOW = 96, FROM_SIDE = 72;

}


BuildMenu::BuildMenu(const Text& title, const std::vector<BuildCategory>& categories) : Fluent(title), categories_(categories) {
    number(LAYER);
    veil = veil.with_alpha(0.62f);
    if (!categories.empty()) category_ = categories.front().id;
    hide();
}

void BuildMenu::fill_head() {
    auto& words = head->add<Column>(2).expand_x().center_y();
    Pieces::window_title(words, tr(title));
    words.add<BuildHint>().tell(hint_);
    Pieces::cross(*head).pressed.connect(this, [this] { close(); });
}

void BuildMenu::fill() {
    auto& body = content->add<Row>(8).expand();
    list_ = &body.add<DragList>().expand();
    cards_ = &list_->add<Margin>(0, 0, BESIDE_BAR, 0).add<BuildList>(false);
    cards_->build_pressed.connect(this, [this](const Text& id) { picked(id); });
    cards_->link_pressed.connect(this, [this](const Destination& link) { link_pressed(link); });
    tabs_ = &body.add<Scroll>().add<BuildTabs>(categories_);
    tabs_->chosen.connect(this, [this](const Text& category) { choose(category); });
    refresh();
}


void BuildMenu::show_items(const std::vector<BuildItem>& items) {
    items_ = items;
    refresh();
}

void BuildMenu::refresh() {
    if (!cards_) return;
    for (const BuildCategory& category : categories_)
        if (category.id == category_) cards_->show_items(items_, category);
    tabs_->mark(category_, items_);
}

void BuildMenu::choose(const Text& category) {
    if (category == category_) return;
    category_ = category;
    refresh();
    list_->value({});
    cards_->come_in();
}

void BuildMenu::open(const Text& hint, const Text& category) {
    const bool was_open = is_open();
    if (!category.empty()) category_ = category;
    hint_ = hint;
    Sheet::open();
    refresh();
    head->find<BuildHint>()->tell(hint, !was_open);
    if (auto* tab = tabs_->find<NeonButton>(category_)) tabs_->above<Scroll>()->reveal(*tab);
    if (!was_open) cards_->come_in();
}

void BuildMenu::come_in(Node& panel) {
    const bool below = covers_screen(size());
    UiKit::slide_in(panel, below ? Side::Bottom : Side::Right, below ? FROM_BELOW : FROM_SIDE);
}

void BuildMenu::go_out(Node& panel, UiKit::Then then) {
    const bool below = covers_screen(size());
    UiKit::slide_out(panel, below ? Side::Bottom : Side::Right, std::move(then), below ? FROM_BELOW : FROM_SIDE);
}

// Over the lower three quarters of an upright screen; otherwise at the right, and what is beside it stays usable.
Rect BuildMenu::place_of(Node&, Vec2 window) const {
    if (covers_screen(window)) return {GAP / 2, 0.25f * window.y, window.x - GAP, 0.75f * window.y - GAP / 2};

    const float share = UiKit::is_flat_phone() ? 0.5f : SHARE;
    const float wide = std::clamp(share * window.x, UiKit::touchable(NARROWEST), UiKit::touchable(WIDEST)),
                top = window.y < LOW ? LOW_TOP * window.y : GAP;
    return {window.x - wide - GAP, top, wide, window.y - top - GAP};
}
