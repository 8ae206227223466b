#include "screens/colony/cards/ColonyPicker.h"

#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "kit/widgets/Menus.h"
#include "kit/widgets/NeonIcon.h"
#include "rules/colony/ColonyLogic.h"
#include "rules/galaxy/SystemGen.h"
#include "screens/body/BodyGlobe.h"

namespace {

constexpr float HEIGHT = 48, GLOBE = 36, MARK = 20, EDGE = 10;

void add_sign(Button& row) { row.icon_room(MARK).add<NeonIcon>("base", MARK).pin({0, 0.5f}, {EDGE, 0}); }

}

void ColonyPicker::build() {
    Choice::build();
    const StyleBox box = UiKit::bevel_style(palette::GRAPHITE_2.with_alpha(0.9f), palette::NEON_BLUE.with_alpha(0.6f)).all_margins(EDGE);
    menu_style(UiKit::menu_style());
    colours(State::Normal, box, palette::WHITE).colours(State::Hover, box, palette::CYAN);
    focus_box(UiKit::bevel_style({0, 0, 0, 0}, palette::WHITE, 6, 2));
    text_style({UiKit::FONT_DISPLAY, UiKit::font_size(UiKit::Role::Title)}).text_align(Align::Begin).shorten();
    icon_room(UiKit::touchable(GLOBE)).min_height(UiKit::touchable(HEIGHT)).expand_x();
    globe_ = &add<BodyGlobe>().min_size(UiKit::touchable(GLOBE), UiKit::touchable(GLOBE));
    globe_->pin({0, 0.5f}, {EDGE, 0});
}

void ColonyPicker::refresh(Place at) {
    std::vector<MenuItem> all;
    for (Place world : ColonyLogic::keys())
        all.push_back({.text = ColonyLogic::colony(world).name, .value = world.key(), .dress = add_sign});
    visible(all.size() > 1);
    items(std::move(all));
    value(at.key());
    if (!shown_.anew(at.key())) return;

    const StarSystem home = SystemGen::ensure(at.system);
    globe_->show_world(home.bodies(), at.body, SystemGen::display_star(home, at.system));
}
