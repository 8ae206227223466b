#include "screens/journal/CategoryTab.h"

#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "platform/widgets/Picture.h"
#include "screens/journal/FindSketch.h"

using namespace palette;
using HubKit::u;
using UiKit::Role;

namespace {

constexpr float PICTURE = 28, INSET = 10, GAP = 8, HEIGHT = 50;

Text count_text(const JournalLogic::Category& category) { return fmt("%d/%d", category.found, category.total); }

}


CategoryTab::CategoryTab(const JournalLogic::Category& category) : Fluent("", NeonButton::Tab, NEON_BLUE), category_(category) {
    Text title = tr("jrnui.cat." + category.id);
    float size = HubWidgets::fs(Role::Caption);
    float words = std::max(UiKit::FONT_BOLD.width(title, size), UiKit::FONT_MONO.width(count_text(category), size));
    cut(8, UiKit::CUT_TL | UiKit::CUT_TR).least_height(u(HEIGHT)).min_width(std::ceil(words + u(PICTURE + 2 * INSET + GAP) + 2));
    name(category.id).accessible(title);
}

void CategoryTab::build() {
    NeonButton::build();
    auto& row = add<Margin>(u(INSET), 0.0f).cover().pointer(Pointer::Ignore).add<Row>(u(GAP));
    Text shape = FindSketch::shape_of_category(category_.id);
    picture_ = &row.add<FindSketch>(shape, COSMIC.mix(CYAN, 0.3f)).min_size(u(PICTURE), u(PICTURE)).center_y();
    auto& words = row.add<Column>().expand_x().center_y();
    name_ = &HubWidgets::lbl(words, tr("jrnui.cat." + category_.id), Role::Caption, WHITE, false).font(UiKit::FONT_BOLD);
    count_ = &HubWidgets::lbl(words, {}, Role::Caption, WHITE, false).font(UiKit::FONT_MONO);
    light_ = &add<Drawing>([](Canvas& canvas, Vec2 size) {
        UiKit::draw_glow_circle(canvas, size / 2, u(3.5), NEON_BLUE);
        canvas.disc(size / 2, u(3), CYAN);
    }).size({u(10), u(10)}).pin({1, 0}, {-u(4), u(4)});
    show_counts(category_);
    choose(active());
}

void CategoryTab::show_counts(const JournalLogic::Category& category) {
    category_ = category;
    if (!count_) return;
    count_->text(count_text(category));
    light_->visible(category.unread > 0);
}

void CategoryTab::choose(bool chosen) {
    active(chosen);
    if (!count_) return;
    picture_->opacity(chosen ? 1 : 0.7f);
    name_->colour(chosen ? WHITE : MUTED);
    count_->colour(chosen ? CYAN : MUTED.with_alpha(0.8f));
}
