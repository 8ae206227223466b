#include "screens/colony/founding/LandingSplash.h"

#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/Type.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "platform/layout/Containers.h"
#include "platform/textures/TexturePart.h"
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/art/ColonyGround.h"
#include "screens/colony/art/LandingBoat.h"

namespace {

constexpr double HOLD = 4, FADE_IN = 0.45, FADE_OUT = 0.3;
constexpr float NEAR = 1.06f;
constexpr const char* PAINTING = "assets/art/landing.webp";
constexpr int ABOVE_ALL = 50;
constexpr float FROM_TOP = 0.08f;                      // the ship hangs high in its picture

// Where there is life the whole moment has been painted, ship and all.
Texture painting(const ColonyLogic::Colony& colony) {
    return ColonyGround::terrain_of(colony.body_id, colony.habitable) == ColonyGround::Terrain::Green
        ? Texture::load(PAINTING) : Texture();
}

}


void LandingSplash::read_ahead() { texture_part::is_read(Texture::load(PAINTING)); }

// Its moment is short, so it takes what is there already: pictures may still be on their way to a browser.
LandingSplash* LandingSplash::show_on(Node& host, Place at) {
    const ColonyLogic::Colony colony = ColonyLogic::colony(at);
    const Texture scene = painting(colony), view = ColonyGround::view_of(colony), land = ColonyGround::land_of(colony);
    for (const Texture& picture : {scene, view, land})
        if (picture && texture_part::is_read(picture)) return &host.add<LandingSplash>(colony.name, picture, picture != scene);
    return land ? &host.add<LandingSplash>(colony.name, land, true) : nullptr;
}

LandingSplash::LandingSplash(const Text& name, const Texture& picture, bool boat) : name_(name), picture_(picture), boat_(boat) {
    cover().order(ABOVE_ALL).clip(true).pointer(Pointer::Stop);
}

void LandingSplash::build() {
    add<ColourRect>(palette::GRAPHITE).cover().pointer(Pointer::Ignore);
    auto& picture = add<Drawing>([this](Canvas& canvas, Vec2 size) {
        SpaceBuilderArt::cover(canvas, picture_, {Vec2(), size}, {1, 1, 1, 1}, boat_ ? 0.5f : FROM_TOP);
    }).cover().pointer(Pointer::Ignore);
    if (boat_) add<LandingBoat>().cover();
    add<Drawing>([](Canvas& canvas, Vec2 size) {       // so that the words can be read on any land
        const Vec2 foot[] = {{0, 0.6f * size.y}, {size.x, 0.6f * size.y}, size, {0, size.y}};
        const Colour dusk = {0.01f, 0.02f, 0.05f, 0.85f}, clear = dusk.with_alpha(0);
        const Colour shades[] = {clear, clear, dusk, dusk};
        canvas.polygon(foot, shades);
    }).cover().pointer(Pointer::Ignore);
    auto& texts = add<Column>(6).anchors({0, 1, 1, 0}, 0, -150, 0, -40).pointer(Pointer::Ignore);
    auto say = [&](const Text& text, UiKit::Role role, const Colour& colour) {
        UiKit::style_label(texts.add<Label>(text).wrap().text_align(Align::Center), role, colour).font(UiKit::FONT_DISPLAY);
    };
    say(capitals(tr("landing.title")), UiKit::Role::H1, palette::CYAN);
    say(fill(tr("landing.sub"), {{"name", name_}}), UiKit::Role::Title, palette::WHITE);
    say(tr("landing.tap"), UiKit::Role::Caption, palette::WHITE.with_alpha(0.7f));

    after(HOLD, [this] { close(); });
    if (UiKit::reduce_motion()) return;
    UiKit::fade(*this, 0, 1, FADE_IN);
    UiKit::roll(picture, [&picture](float scale) { picture.scale(scale); }, NEAR, 1, HOLD);
}

bool LandingSplash::input(const Event& event) {
    if (event.primary() && !event.doubled) close();
    return event.pointer();
}

void LandingSplash::close() {
    if (std::exchange(closing_, true)) return;

    if (UiKit::reduce_motion()) free();
    else UiKit::fade(*this, opacity(), 0, FADE_OUT, [this] { free(); });
}
