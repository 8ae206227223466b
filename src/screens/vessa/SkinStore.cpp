#include "screens/vessa/SkinStore.h"

#include "base/numbers.h"
#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/widgets/NeonIcon.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/Pieces.h"
#include "platform/layout/Scroll.h"
#include "rules/core/Sim.h"
#include "rules/shop/ShopLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "screens/vessa/SkinCarousel.h"
#include "screens/vessa/SkinInfo.h"

using namespace Pieces;
using namespace palette;
using UiKit::Role;

namespace {

constexpr int LAYER = 60;
constexpr float GAP = 10, EDGE = 16, LEAST_ROW = 200;
constexpr float WIDE = 1.15f, INFO_SHARE = 0.36f, LEAST_INFO = 300, MOST_INFO = 440;

}


SkinStore::SkinStore(const Text& tab, const Text& cls) : Fluent(LAYER), tab_(tab == "fleet" ? tab : Text("vessa")), cls_(cls) {}

void SkinStore::build() {
    cover().keep_focus(true);
    room_ = &add<Drawing>([this](Canvas& canvas, Vec2 size) { draw_room(canvas, size); }).cover().pointer(Pointer::Stop);
    auto& page = add<Margin>(EDGE, GAP).cover().add<Column>(GAP);
    add_head(page);
    add_tabs(page);
    body_ = &page.add<Scroll>().expand().add<Box>(false, EDGE);
    carousel_ = &body_->add<SkinCarousel>().expand();
    plate_ = &body_->add<NeonPanel>(NEON_BLUE).white_tick(false).padding(24);
    info_ = &plate_->add<SkinInfo>();
    carousel_->turned.connect(this, [this] { show_current(); });
    info_->changed.connect(this, [this] { carousel_->refresh(); });

    auto refresh = [this] {
        later_once("refresh", [this] {
            balance_->text(fmt_num(ShopLogic::dark_matter()));
            info_->refresh();
        });
    };
    Sim::state_changed.connect(this, [refresh](const Text&) { refresh(); });
    Sim::resources_changed.connect(this, [refresh](const Record&) { refresh(); });
    refresh();
    resized();
    choose(tab_, cls_);
    UiKit::fade(*this, 0, 1);
    grab_focus();
}

void SkinStore::add_head(Node& page) {
    auto& head = page.add<Row>(12);
    back_ = &for_touch(head.add<NeonButton>("←", NeonButton::Ghost, NEON_BLUE)).name("CloseStore");
    back_->pressed.connect(this, [this] { close(); });
    title_ = &UiKit::style_header(head.add<Label>().shorten(), Role::H2, CYAN).expand_x().center_y();
    auto& owned = head.add<Row>(6).center_y().tooltip(tr("mat.dark_matter"));
    owned.add<NeonIcon>("blackhole", 24.0f).center_y();
    balance_ = &UiKit::style_label(owned.add<Label>().center_y(), Role::Title, LILAC);
}

void SkinStore::add_tabs(Node& page) {
    auto& row = page.add<Flow>(8);
    tabs_ = {{"vessa", "skins.tab.vessa", {}}, {"fleet", "skins.tab.fleet", {}}};
    for (Tab& tab : tabs_) {
        tab.button = &for_touch(button(row, {}, Text(tab.id) == "vessa" ? "ship" : "rocket", NeonButton::Tab)).name(tab.id);
        tab.button->pressed.connect(this, [this, id = tab.id] { choose(id, cls_); });
    }
    class_row_ = &row.add<Row>(8);
    classes_ = {{"heavy", "skins.cls.heavy", {}}, {"agile", "skins.cls.agile", {}}};
    for (Tab& cls : classes_) {
        cls.button = &for_touch(button(*class_row_, {}, {}, NeonButton::Tab, LILAC)).name(cls.id);
        cls.button->pressed.connect(this, [this, id = cls.id] { choose("fleet", id); });
    }
    name_all();
}

void SkinStore::name_all() {
    title_->text(capitals(tr("skins.title")));
    back_->tooltip(tr("ui.back")).accessible(tr("ui.back"));
    for (std::vector<Tab>* row : {&tabs_, &classes_})
        for (Tab& tab : *row) tab.button->text(tr(tab.text));
}

void SkinStore::translated() {
    if (title_) name_all();
}

void SkinStore::choose(const Text& tab, const Text& cls) {
    tab_ = tab;
    cls_ = cls;
    for (Tab& each : tabs_) each.button->active(tab_ == each.id);
    for (Tab& each : classes_) each.button->active(cls_ == each.id);
    class_row_->visible(tab_ == "fleet");
    ids_ = tab_ == "fleet" ? SkinLogic::fleet_list(cls_) : SkinLogic::vessa_ids();
    int first = 0;
    for (int64_t i = 0; i < int64_t(ids_.size()); ++i)
        if (ids_.at(i).text() == SkinLogic::current(tab_, cls_)) first = int(i);
    carousel_->show_skins(tab_, ids_, first);
}

void SkinStore::look_at(const Text& skin) {
    if (const SkinLogic::Skin& line = SkinLogic::item("fleet", skin); !line.empty()) choose("fleet", line.cls);
    if (ids_.has(skin)) carousel_->step_by(int(ids_.find(skin)) - carousel_->current());
}

Text SkinStore::looked_at() const { return ids_.at(carousel_->current()).text(); }

void SkinStore::show_current() {
    const Text id = looked_at();
    plate_->accent(SkinLogic::item(tab_, id).accent());
    info_->show_skin(tab_, id);
    room_->redraw();
}

// A dark hall, lit in the colour of what is looked at.
void SkinStore::draw_room(Canvas& canvas, Vec2 size) const {
    const Vec2 corners[] = {{0, 0}, {size.x, 0}, size, {0, size.y}};
    const Colour top = Colour::hex(0x0b1222), floor = Colour::hex(0x04050a), colours[] = {top, top, floor, floor};
    canvas.polygon(corners, colours);
    const Text id = carousel_ ? looked_at() : Text();
    const Colour light = SkinLogic::rarity_color(SkinLogic::item(tab_, id).rarity).mix(NEON_BLUE, 0.4f);
    canvas.disc({0.36f * size.x, 0.5f * size.y}, 0.75f * std::min(size.x, size.y), light.with_alpha(0.16f), light.with_alpha(0));
}

bool SkinStore::input_last(const Event& event) {
    if (event.cancel()) close();
    else if (event.pressed(Keys::Left)) carousel_->step_by(-1);
    else if (event.pressed(Keys::Right)) carousel_->step_by(1);
    else return false;
    return true;
}

void SkinStore::close() {
    pointer(Pointer::Ignore);
    UiKit::fade(*this, 1, 0, UiKit::D_EXIT, [this] { free(); });
}

// Beside each other where there is room for it, else the words below.
void SkinStore::resized() {
    if (!body_) return;
    const bool wide = width() > WIDE * height() && !UiKit::is_phone();
    body_->upright(!wide).gap(wide ? EDGE : 0);
    carousel_->min_height(UiKit::px(LEAST_ROW));
    plate_->min_width(wide ? clamp(INFO_SHARE * width(), LEAST_INFO, MOST_INFO) : 0).align_y(wide ? Align::Center : Align::End);
}
