#include "screens/vessa/ShipScreen.h"

#include "base/translate.h"
#include "kit/NeonPanel.h"
#include "kit/Type.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "screens/economy/MaterialsTable.h"
#include "screens/main/Screens.h"
#include "screens/vessa/DeckPanel.h"
#include "screens/vessa/DistrictList.h"
#include "screens/vessa/ShipBox.h"
#include "screens/vessa/SisterList.h"

namespace {

constexpr float GAP = 8, RADIUS = 12, PHONE_PICTURE = 150, PADDING = 14;
constexpr float PICTURE_SHARE = 0.9f;                  // of the room that the panels have
constexpr const char *ART = "assets/art/orbit/vessa.webp", *FIRST_NAME = "Весса";

template <class Content> void add_panel(Node& list) {
    list.add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING).expand_x().add<Content>();
}

// The lower half sinks into the dark, so that the name can be read.
void draw_shade(Canvas& canvas, Vec2 size) {
    const Vec2 corners[] = {{0, 0.6f * size.y}, {size.x, 0.6f * size.y}, size, {0, size.y}};
    const Colour night = palette::GRAPHITE.with_alpha(0.92f), clear = night.with_alpha(0), colours[] = {clear, clear, night, night};
    canvas.polygon(corners, colours);
}

}

static Screens::Offer offer("ship", [] { return Owned<Node>(new ShipScreen); });

void ShipScreen::build() {
    page_ = &add<Box>(false, GAP).cover();
    add_picture();
    auto& list = page_->add<Scroll>().expand().add<Column>(GAP);
    add_panel<ShipBox>(list);
    add_panel<DeckPanel>(list);
    add_panel<SisterList>(list);
    add_panel<MaterialsTable>(list);
    add_panel<DistrictList>(list);
    resized();
    name_ship();
}

void ShipScreen::add_picture() {
    auto& frame = page_->add<Margin>().expand().clip(true, RADIUS);
    picture_ = &frame;
    frame.add<TextureRect>(Texture::load(ART), PictureFit::Cover).expand();
    frame.add<Drawing>(draw_shade).pointer(Pointer::Ignore);
    auto& words = frame.add<Margin>(18, 14).add<Column>(2).align_y(Align::End);
    name_ = &UiKit::glow_text(UiKit::style_label(words.add<Label>().shorten(), UiKit::Role::H1), palette::CYAN, 0.6f);
    type_ = &UiKit::style_label(words.add<Label>().shorten(), UiKit::Role::Body, palette::MUTED.lightened(0.3f));
}

// A name that nobody changed is told in the player's language.
void ShipScreen::name_ship() {
    if (!name_ || !Sim::started()) return;
    const Text name = Sim::state().record("ship").text("name"), type = VessaFleetLogic::main().text("type");
    name_->text(name == FIRST_NAME ? tr("ui.ship.default_name") : name);
    type_->text(type.empty() ? Text() : tr("lobby.vessa.flagship") + " · " + tr("vessa.type." + type));
}

void ShipScreen::shown() { name_ship(); }

void ShipScreen::translated() { name_ship(); }

void ShipScreen::resized() {
    if (!page_) return;
    bool phone = Data::is_phone();
    page_->upright(phone);
    picture_->expand_x(phone ? 1 : PICTURE_SHARE).expand_y(phone ? 0 : 1);
    picture_->min_height(phone ? float(Data::px(PHONE_PICTURE)) : 0);
}
