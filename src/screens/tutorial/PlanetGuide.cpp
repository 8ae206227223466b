#include "screens/tutorial/PlanetGuide.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "kit/hub/HubWidgets.h"
#include "platform/textures/TexturePart.h"
#include "platform/tree/Stage.h"
#include "rules/tutorial/TipLogic.h"

using namespace palette;
using HubKit::u;

namespace {

constexpr float WIDEST = 860, SWIPE = 48, WIDE = 1.2f, TEXT = 190;

struct Card {
    const char* id;
    const char* scene;
    const char* icon;
    Colour accent;
};
constexpr Card CARDS[] = {
    {"earthlike", "land_14", "earth", LIME}, {"metal", "land_19", "metal", CYAN},  {"carbon", "land_08", "diamond", LILAC},
    {"gas", "land_09", "ring", ORANGE},      {"water", "land_04", "water", CYAN},  {"venus", "land_12", "fire", Colour::hex(0xffc857)},
    {"other", "land_01", "planet", MAGENTA},
};
constexpr int COUNT = int(std::size(CARDS));

Texture scene_of(int card) { return Texture::load(fmt("scenes/%s.webp", CARDS[posmod(card, COUNT)].scene)); }

}

PlanetGuide& PlanetGuide::open(Node& in, bool in_lobby) {
    if (!in_lobby) TipLogic::mark_types_seen();
    return in.add<PlanetGuide>();
}

PlanetGuide::PlanetGuide() : Fluent("tips.types.open", "planet", WIDEST) { name("PlanetGuide"); }

void PlanetGuide::turn(int by) {
    shown_ = int(posmod(shown_ + by, COUNT));
    refill();
}

void PlanetGuide::fill() {
    const Card& shown = CARDS[shown_];
    const Colour accent = shown.accent;
    const Vec2 window = stage().size();
    const bool wide = window.x > WIDE * window.y;
    auto& row = content->add<Box>(!wide, u(16));
    StyleBox frame;
    frame.fill = GRAPHITE;
    frame.border = accent.with_alpha(0.8f);
    frame.all_borders(1).all_radii(u(8)).all_margins(1);
    Vec2 size = wide ? Vec2{clamp(0.4f * window.x, 200.0f, 400.0f), clamp(0.5f * window.y, 130.0f, 280.0f)}
                     : Vec2{0, clamp(0.3f * window.y, 120.0f, 420.0f)};
    auto& picture = row.add<Panel>(frame).min_size(size.x, size.y).clip(true, u(8)).pointer(Pointer::Ignore);   // swiped, too
    picture.add<TextureRect>(scene_of(shown_), PictureFit::Cover);
    texture_part::is_read(scene_of(shown_ + 1));       // a browser needs a moment for it

    auto& words = row.add<Column>(u(8)).expand_x().min_height(wide ? 0 : u(TEXT));      // so that the buttons rest
    auto& head = words.add<Row>(u(10));
    head.add<NeonIcon>(shown.icon, u(34)).animated().center_y();
    auto& title = HubKit::label(head, tr(fmt("tips.types.%s.name", shown.id)), 20, accent.lightened(0.3f));
    title.font(UiKit::FONT_DISPLAY).wrap().expand_x().center_y();
    auto& about = HubKit::label(words, tr(fmt("tips.types.%s.text", shown.id)), 16, WHITE.with_alpha(0.92f));
    about.font(UiKit::FONT_REGULAR).wrap().line_spacing(4);

    auto& buttons = foot->add<Row>(u(10));
    HubWidgets::btn(buttons, "‹").name("Prev").accessible(tr("tips.ui.prev")).pressed.connect(this, [this] { turn(-1); });
    auto& place = buttons.add<Column>(u(2)).expand_x().center_y();
    HubKit::label(place, fmt(tr("tips.tour.counter"), shown_ + 1, COUNT), 14).font(UiKit::FONT_MONO).text_align(Align::Center);
    HubKit::label(place, tr("tips.types.hint"), 12, MUTED).text_align(Align::Center);
    HubWidgets::btn(buttons, "›").name("Next").accessible(tr("tips.ui.next")).pressed.connect(this, [this] { turn(1); });
}

bool PlanetGuide::input(const Event& event) {
    if (event.primary()) pressed_at_ = event.window.x;
    float moved = event.window.x - pressed_at_;
    if (event.primary_release() && !event.cancelled && std::fabs(moved) > SWIPE) turn(moved > 0 ? -1 : 1);
    return Sheet::input(event);
}

bool PlanetGuide::input_last(const Event& event) {
    if (event.pressed(Keys::Left)) turn(-1);
    else if (event.pressed(Keys::Right)) turn(1);
    else return Sheet::input_last(event);
    return true;
}
