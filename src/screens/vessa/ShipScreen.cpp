#include "screens/vessa/ShipScreen.h"

#include "kit/NeonPanel.h"
#include "platform/layout/Scroll.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Data.h"
#include "screens/economy/MaterialsTable.h"
#include "screens/main/Screens.h"

namespace {

constexpr float GAP = 8, RADIUS = 12, PHONE_PICTURE = 150;
constexpr const char* ART = "assets/art/orbit/vessa.webp";

}

static Screens::Offer offer("ship", [] { return Owned<Node>(new ShipScreen); });

void ShipScreen::build() {
    page_ = &add<Box>(false, GAP).cover();
    auto& frame = page_->add<Margin>().expand().clip(true, RADIUS);
    frame.add<TextureRect>(Texture::load(ART), PictureFit::Cover).expand();
    picture_ = &frame;
    auto& list = page_->add<Scroll>().expand().add<Column>(GAP);
    list.add<NeonPanel>(palette::NEON_BLUE).white_tick(false).expand_x().add<MaterialsTable>();
    resized();
}

void ShipScreen::resized() {
    if (!page_) return;
    bool phone = Data::is_phone();
    page_->upright(phone);
    picture_->expand_y(phone ? 0 : 1).min_height(phone ? float(Data::px(PHONE_PICTURE)) : 0);
}
