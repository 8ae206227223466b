#include "screens/vessa/ShipScreen.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/PhoneSizes.h"
#include "kit/Type.h"
#include "kit/Visible.h"
#include "kit/resources/ReqLink.h"
#include "kit/widgets/NeonPanel.h"
#include "kit/widgets/RadialMenu.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/core/Sim.h"
#include "rules/vessa/SkinLogic.h"
#include "rules/vessa/VessaFleetLogic.h"
#include "rules/vessa/VessaLogic.h"
#include "screens/economy/MaterialsTable.h"
#include "screens/vessa/DeckPanel.h"
#include "screens/vessa/DistrictList.h"
#include "screens/vessa/ShipBox.h"
#include "screens/vessa/SisterList.h"
#include "screens/vessa/SkinStore.h"
#include "screens/vessa/VessaHullArt.h"

namespace {

constexpr float GAP = 8, RADIUS = 12, PADDING = 14;
constexpr float PHONE_SHAPE = 1.5f;                    // shows all of her
constexpr float PICTURE_SHARE = 0.9f;                  // of the room that the panels have
constexpr float MENU_RADIUS = 96, MENU_EDGE = 148;
constexpr double SCROLL_SECONDS = 0.3;
constexpr float SPARE = 1.035f;                        // so that no corner shows while the picture sways
constexpr const char *ART = "assets/art/orbit/vessa.webp", *FIRST_NAME = "Весса";

template <class Content> Content& add_panel(Node& list) {
    return list.add<NeonPanel>(palette::NEON_BLUE).white_tick(false).padding(PADDING).expand_x().add<Content>();
}

// In the coat that she wears.
Texture portrait() {
    const Text worn = fmt("assets/art/vessa/%s.webp", Sim::started() ? SkinLogic::current("vessa") : Text());
    return Texture::load(Texture::exists(worn) ? worn : Text(ART));
}

// The lower half sinks into the dark, so that the name can be read.
void draw_shade(Canvas& canvas, Vec2 size) {
    const Vec2 corners[] = {{0, 0.6f * size.y}, {size.x, 0.6f * size.y}, size, {0, size.y}};
    const Colour night = palette::GRAPHITE.with_alpha(0.92f), clear = night.with_alpha(0), colours[] = {clear, clear, night, night};
    canvas.polygon(corners, colours);
}

}

void ShipScreen::build() {
    page_ = &add<Row>(GAP).cover();
    add_picture();
    scroll_ = &page_->add<Scroll>().expand();
    auto& list = scroll_->add<Column>(GAP);
    list_ = &list;
    add_panel<ShipBox>(list).wardrobe_asked.connect(this, [this] { open_wardrobe("vessa"); });
    sisters_ = &add_panel<SisterList>(list);
    deck_ = &add_panel<DeckPanel>(list);
    materials_ = &add_panel<MaterialsTable>(list);
    districts_ = &add_panel<DistrictList>(list);
    resized();
    name_ship();
    UiKit::on_visible(*this, Sim::state_changed, [this](const Text& section) {
        if (section == "ship") painting_->texture(portrait());
    });
}

void ShipScreen::add_picture() {
    auto& frame = page_->add<Margin>().expand().clip(true, RADIUS);
    picture_ = &frame;
    painting_ = &frame.add<TextureRect>(portrait(), PictureFit::Cover).expand();
    painting_->scale(SPARE);
    frame.add<Drawing>(draw_shade).pointer(Pointer::Ignore);
    hint_ = &UiKit::style_label(frame.add<Margin>(18, 12).add<Label>(), UiKit::Role::Caption, palette::CYAN);
    hint_->align(Align::End, Align::Begin);
    auto& words = frame.add<Margin>(18, 14).add<Column>(2).align_y(Align::End);
    name_ = &UiKit::glow_text(UiKit::style_label(words.add<Label>().shorten(), UiKit::Role::H1), palette::CYAN, 0.6f);
    type_ = &UiKit::style_label(words.add<Label>().shorten(), UiKit::Role::Body, palette::MUTED.lightened(0.3f));
    ReqLink::tap(frame.name("Hull").cursor(Cursor::Hand), [this] { open_menu(); });
}

// She sways, with all that is round her.
void ShipScreen::step(double dt) {
    if (wardrobe_ || !time_.passes(*this, dt)) return;
    VessaHullArt::ride(*painting_, time_);
    painting_->scale(painting_->scale() * SPARE);
}

// A name that nobody changed is told in the player's language.
void ShipScreen::name_ship() {
    if (!name_ || !Sim::started()) return;
    hint_->text(tr("vessa.v5.tap_hint"));
    const Text name = VessaLogic::flagship().name, type = VessaFleetLogic::main().type;
    name_->text(name == FIRST_NAME ? tr("ui.ship.default_name") : name);
    type_->text(type.empty() ? Text() : tr("lobby.vessa.flagship") + " · " + tr("vessa.type." + type));
}

// The ways that lead on from her, round the place that was pressed.
void ShipScreen::open_menu() {
    const Vec2 centre = RadialMenu::inside(*this, stage().pointer() - window_rect().position(), {MENU_EDGE, MENU_EDGE});
    std::vector<RadialMenu::Item> ways = {{"deck", "build", tr("vessa.v5.radial.deck"), palette::NEON_BLUE},
                                          {"skins", "crown", tr("skins.open"), palette::CYAN},
                                          {"fleet", "ship", tr("vessa.v5.radial.sisters"), palette::NEON_BLUE},
                                          {"deploy", "rocket", tr("vessa.v5.radial.deploy"), palette::CYAN}};
    RadialMenu::open(*this, std::move(ways), centre, [this](const Text& way) {
        if (way == "deck") scroll_to(*deck_);
        else if (way == "skins") open_wardrobe("vessa");
        else if (way == "fleet" || !Navigator::go({"system"})) scroll_to(*sisters_);
    }, MENU_RADIUS);
}

void ShipScreen::open_wardrobe(const Text& tab) {
    if (!wardrobe_) wardrobe_ = &add<SkinStore>(tab);
}

void ShipScreen::scroll_to(const Node& panel) {
    const Vec2 top = {0, panel.rect_in(*scroll_).y + scroll_->value().y - PADDING};
    if (UiKit::reduce_motion()) scroll_->value(top);
    else scroll_->glide(top, SCROLL_SECONDS, Ease::CubicOut);
}

bool ShipScreen::open_card(const Text& kind, const Text& id) {
    if (kind == "workshop" && materials_) {
        materials_->open_workshop();
        after_frames(2, [this, id] { scroll_to(materials_->place_of(id)); });
        return true;
    }
    if (kind == "coats") {
        open_wardrobe(id);
        wardrobe_->look_at(id);
        return true;
    }
    if (kind == "part") {
        after_frames(2, [this, id] { scroll_to(id == "deck" ? *deck_ : *districts_); });
        return true;
    }
    if (kind != "vessa" || !sisters_ || !sisters_->show_vessa(id)) return false;
    after_frames(2, [this] { scroll_to(*sisters_); });
    return true;
}

Destination ShipScreen::here() const { return wardrobe_ ? Destination{"ship", "coats", wardrobe_->looked_at()} : Destination(); }

void ShipScreen::shown() {
    name_ship();
    if (painting_) painting_->texture(portrait());
}

void ShipScreen::translated() { name_ship(); }

void ShipScreen::resized() {
    if (!page_) return;
    bool phone = UiKit::is_phone();
    picture_->move_to(phone ? *list_ : static_cast<Node&>(*page_), 0);         // there it makes way for the panels
    picture_->expand_x(phone ? 1 : PICTURE_SHARE).expand_y(phone ? 0 : 1);
    picture_->min_height(phone ? std::round(width() / PHONE_SHAPE) : 0);
}
