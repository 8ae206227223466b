#include "screens/colony/cards/ColonyPicker.h"

#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/Pieces.h"
#include "platform/widgets/Choice.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/body/BodyGlobe.h"

namespace {

constexpr float HEIGHT = 48, GLOBE = 36, MARK = 20, EDGE = 10;

}

ColonyPicker::ColonyPicker() : Fluent(8) {}

void ColonyPicker::build() {
    const StyleBox box = UiKit::bevel_style(palette::GRAPHITE_2.with_alpha(0.9f), palette::NEON_BLUE.with_alpha(0.6f)).all_margins(EDGE);
    list_ = &add<Choice>().menu_style(UiKit::menu_style());
    list_->colours(Button::State::Normal, box, palette::WHITE).colours(Button::State::Hover, box, palette::CYAN);
    list_->focus_box(UiKit::bevel_style({0, 0, 0, 0}, palette::WHITE, 6, 2));
    list_->text_style({UiKit::FONT_DISPLAY, UiKit::font_size(UiKit::Role::Title)}).text_align(Align::Begin).shorten();
    list_->icon_room(UiKit::touchable(GLOBE)).min_height(UiKit::touchable(HEIGHT)).expand_x();
    list_->chosen.connect(this, [this](int) { chosen(list_->value().text()); });
    globe_ = &list_->add<BodyGlobe>().pointer(Pointer::Ignore).min_size(UiKit::touchable(GLOBE), UiKit::touchable(GLOBE));
    globe_->pin({0, 0.5f}, {EDGE, 0});

    crews_ = &Pieces::button(*this, tr("col.crews.all"), "users", NeonButton::Primary).name("all crews");
    crews_->tooltip(tr("col.crews.hint"));
    crews_->pressed.connect(this, [this] { crews_pressed(); });
}

void ColonyPicker::refresh(const Text& colony) {
    std::vector<MenuItem> waiting, busy;
    for (Text key : ColonyLogic::keys()) {
        const bool waits = ColonyLogic::can_begin(key, ColonyLogic::advised_step(key));
        (waits ? waiting : busy).push_back({.text = ColonyLogic::get_colony(key).text("name", key), .value = key, .dress = [waits](Button& row) {
            row.icon_room(MARK).add<NeonIcon>(waits ? "build" : "check", MARK).pin({0, 0.5f}, {EDGE, 0});
        }});
    }
    crews_->visible(!waiting.empty());
    waiting.insert(waiting.end(), busy.begin(), busy.end());
    visible(waiting.size() > 1);
    list_->items(std::move(waiting));
    list_->value(colony);
    if (shown_.anew(colony)) show_world(colony);
}

void ColonyPicker::show_world(const Text& colony) {
    const Record place = ColonyLogic::get_colony(colony), home = SystemGen::ensure(place.whole("system"));
    globe_->show_world(home.list("bodies"), place.whole("body"), SystemGen::display_star(home, place.whole("system")));
}
