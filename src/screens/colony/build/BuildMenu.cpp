#include "screens/colony/build/BuildMenu.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/DragList.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "kit/widgets/Scrim.h"

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr int LAYER = 55;
constexpr float BESIDE_BAR = 8, GAP = 10, NARROWEST = 340, WIDEST = 480, SHARE = 0.42f;
constexpr float LOW = 640, LOW_TOP = 0.3f;             // a low window keeps its upper part free
constexpr float FROM_BELOW = 96, FROM_SIDE = 72;

}


BuildMenu::BuildMenu(const Text& title, const std::vector<BuildCategory>& categories)
    : Fluent(LAYER), title_(title), categories_(categories) {
    if (!categories.empty()) category_ = categories.front().id;
    hide();
}

void BuildMenu::build() {
    keep_focus(true);
    auto& scrim = add<Scrim>(0.62f).cover();
    scrim_ = &scrim;
    scrim.pressed.connect(this, [this](Vec2) { close(); });

    sheet_ = &add<NeonPanel>(palette::NEON_BLUE).glow(0.9f).white_tick(false).padding(16).floating(true).pointer(Pointer::Stop);
    auto& all = sheet_->add<Column>(10);
    build_head(all);
    auto& body = all.add<Row>(8).expand();
    scroll_ = &body.add<DragList>().expand();
    cards_ = &scroll_->add<Margin>(0, 0, BESIDE_BAR, 0).add<BuildList>(false);
    cards_->build_pressed.connect(this, [this](const Text& id) { picked(id); });
    cards_->link_pressed.connect(this, [this](const Destination& link) { link_pressed(link); });
    tabs_ = &body.add<Scroll>().add<BuildTabs>(categories_);
    tabs_->chosen.connect(this, [this](const Text& category) { choose(category); });
    refresh();
}

void BuildMenu::build_head(Node& column) {
    auto& head = column.add<Row>(10);
    auto& words = head.add<Column>(2).expand_x().center_y();
    window_title(words, title_);
    hint_ = &words.add<BuildHint>();
    cross(head).pressed.connect(this, [this] { close(); });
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
    scroll_->value({});
    cards_->come_in();
}

void BuildMenu::open(const Text& hint, const Text& category) {
    const bool was_open = std::exchange(open_, true);
    if (!category.empty()) category_ = category;
    show();
    refresh();
    hint_->tell(hint, !was_open);
    fit();
    if (auto* tab = tabs_->find<NeonButton>(category_)) tabs_->above<Scroll>()->reveal(*tab);
    if (was_open) return;
    UiKit::slide_in(*sheet_, upright() ? UiKit::Side::Bottom : UiKit::Side::Right, upright() ? FROM_BELOW : FROM_SIDE);
    if (upright()) UiKit::fade(*scrim_, 0, 1);
    cards_->come_in();
}

void BuildMenu::close() {
    if (!std::exchange(open_, false)) return;

    UiKit::fade(*scrim_, 1, 0, UiKit::D_EXIT);
    UiKit::slide_out(*sheet_, upright() ? UiKit::Side::Bottom : UiKit::Side::Right, [this] { if (!open_) hide(); },
                     upright() ? FROM_BELOW : FROM_SIDE);
    closed();
}

void BuildMenu::resized() { fit(); }

bool BuildMenu::input_last(const Event& event) {
    if (!open_ || !event.cancel()) return false;
    close();
    return true;
}

// Over the lower three quarters of an upright screen; otherwise at the right, and what is beside it stays usable.
void BuildMenu::fit() {
    if (!sheet_) return;

    scrim_->visible(upright());
    if (upright()) {
        sheet_->rect({GAP / 2, 0.25f * height(), width() - GAP, 0.75f * height() - GAP / 2});
        return;
    }
    const float share = UiKit::is_flat_phone() ? 0.5f : SHARE;
    const float wide = std::clamp(share * width(), UiKit::touchable(NARROWEST), UiKit::touchable(WIDEST)),
                top = height() < LOW ? LOW_TOP * height() : GAP;
    sheet_->rect({width() - wide - GAP, top, wide, height() - top - GAP});
}
