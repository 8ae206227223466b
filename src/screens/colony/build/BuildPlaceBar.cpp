#include "screens/colony/build/BuildPlaceBar.h"

#include "base/translate.h"
#include "kit/widgets/Pieces.h"
#include "screens/colony/ColonyTexts.h"
#include "screens/colony/art/BuildingIcon.h"
#include "screens/colony/art/ConstructionArt.h"

using namespace Pieces;
using UiKit::Role;


BuildPlaceBar::BuildPlaceBar(const Placing& placing) : Fluent(palette::NEON_BLUE), placing_(placing) {
    cut(10).glow(0.4f).white_tick(false).padding(12).fill_alpha(0.96f);
}

void BuildPlaceBar::build_panel() {
    list_ = &add<Column>(8);
    fill();
}

void BuildPlaceBar::show_place(const Placing& placing) {
    if (placing == placing_) return;
    placing_ = placing;
    if (list_) fill();
}

void BuildPlaceBar::fill() {
    list_->free_children();
    auto& head = list_->add<Row>(10);
    head.add<BuildingIcon>(placing_.id, 60.0f).before(ConstructionArt::of_placing()).align_y(Align::Begin);
    auto& about = head.add<Column>(3).expand_x().center_y();
    line(about, ::fill(tr("b156.place.title"), {{"name", ColonyTexts::building(placing_.id)}}), Role::Title);
    line(about, placing_.hint, Role::Body, placing_.fits ? palette::CYAN : palette::ORANGE);

    auto& buttons = list_->add<Row>(8);
    auto& here = button(buttons, tr("b156.place.here"), "pin", NeonButton::Primary, palette::NEON_BLUE);
    here.name("here").expand_x();
    here.enabled(placing_.fits);
    here.pressed.connect(this, [this] { here_pressed(); });
    UiKit::set_cta(&here);
    if (placing_.can_turn)
        button(buttons, tr("build.rotate"), "orbit").name("turn").expand_x().pressed.connect(this, [this] { turn_pressed(); });
    auto& cancel = button(buttons, tr("build.cancel"), "cross", NeonButton::Ghost, palette::MUTED);
    cancel.name("cancel placing").expand_x();
    cancel.pressed.connect(this, [this] { cancel_pressed(); });
}
