#include "screens/vessa/ShipBox.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Visible.h"
#include "kit/hub/HubWidgets.h"
#include "kit/widgets/Pieces.h"
#include "platform/widgets/Range.h"
#include "rules/core/Clock.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/GalaxyLogic.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaLogic.h"

using namespace Pieces;

namespace {

constexpr float TILE = 150, GAP = 8, MOST_SPEED = 0.99f;

}


ShipBox::ShipBox() : Fluent(8) { expand_x(); }

void ShipBox::build() {
    auto& dress = add<Row>(GAP);
    coat_ = &line(dress, {}, UiKit::Role::Body, palette::WHITE).expand_x().center_y().pointer(Pointer::Pass);
    wardrobe_ = &for_touch(button(dress, {}, "crown")).name("Wardrobe");
    wardrobe_->pressed.connect(this, [this] { wardrobe_asked(); });
    tiles_ = &add<Grid>(4, GAP);
    speed_row_ = &add<Column>(4);
    speed_ = &speed_row_->add<Slider>(0.0f, MOST_SPEED, 0.01f).min_height(UiKit::touchable(28)).name("Speed");
    const StyleBox filled = UiKit::bevel_style(palette::NEON_BLUE.with_alpha(0.5f), palette::NEON_BLUE);
    speed_->look(UiKit::bevel_style(palette::GRAPHITE, palette::LINE), filled, palette::WHITE);
    speed_->changed.connect(this, [this](float speed) {
        if (!syncing_) Sim::set_velocity(speed);
    });
    dilation_ = &line(*speed_row_, {}, UiKit::Role::Caption, palette::MUTED);
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text&) { later_once("refresh", [this] { refresh(); }); });
    UiKit::on_visible(*this, Sim::resources_changed, [this](const Record&) { later_once("refresh", [this] { refresh(); }); });
    refresh();
}

void ShipBox::resized() {
    if (tiles_) tiles_->columns(width() < 4 * (UiKit::touchable(TILE) + GAP) ? 2 : 4);
}

void ShipBox::translated() {
    shown_ = {};
    if (tiles_) refresh();
}

void ShipBox::refresh() {
    if (!Sim::started()) return;

    name_coat();
    fill_tiles();
    show_speed();
}

void ShipBox::name_coat() {
    const Text worn = SkinLogic::current("vessa"), race = SkinLogic::item("vessa", worn).race;
    coat_->text(tr("skin." + worn) + " · " + tr("race." + race)).tooltip(tr("skin." + worn + ".desc"));
    wardrobe_->text(tr("skins.open"));
}

// She can only be hurried or held back while she travels; at rest every speed falls to nothing.
void ShipBox::show_speed() {
    const double speed = VessaLogic::flagship().velocity;
    speed_row_->visible(GalaxyLogic::is_traveling());
    speed_->accessible(tr("ui.ship.speed"));
    dilation_->text(fmt(tr("ui.ship.dilation"), text::fixed(Clock::gamma_for(speed), 2)));
    syncing_ = true;
    speed_->value(float(speed));
    syncing_ = false;
}

void ShipBox::fill_tiles() {
    const auto [name, population, speed] = VessaLogic::flagship();
    const int64_t level = VessaLogic::vessa_level();
    if (!shown_.anew(population, speed, level)) return;

    tiles_->free_children();
    HubWidgets::stat(*tiles_, "crown", fmt("%d", level), tr("vessa.v5.vessa_level"), -1, true).expand_x();
    HubWidgets::stat(*tiles_, "users", fmt_num(double(population)), tr("ui.ship.population")).expand_x();
    HubWidgets::stat(*tiles_, "rocket", fmt("%.2fc", speed), tr("ui.ship.speed")).dim(speed <= 0).expand_x();
    HubWidgets::stat(*tiles_, "hourglass", fmt("%.2f", Clock::gamma_for(speed)), "γ").tooltip(tr("ui.ship.gamma")).expand_x();
}
