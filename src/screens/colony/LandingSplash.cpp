/*
 * Covers its host with a picture and the name of a new colony, then removes itself after a hold or
 * on a tap. Both ways out meet in close(), and with reduced motion the splash appears and goes
 * without fades or zoom.
 */
#include "screens/colony/LandingSplash.h"

#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/Type.h"
#include "platform/layout/Containers.h"
#include "rules/colony/ColonyLogic.h"

namespace {

constexpr double HOLD = 4, FADE_IN = 0.45, FADE_OUT = 0.3;
// The picture shrinks from this scale to 1, never below, so its edges do not come inside the
// splash.
constexpr float NEAR = 1.06f;
constexpr int ABOVE_ALL = 50;

}


LandingSplash* LandingSplash::show_on(Node& host, const Text& colony, const Texture& art) {
    // Without art there is no splash and the caller gets null.
    return art ? &host.add<LandingSplash>(ColonyLogic::get_colony(colony).text("name"), art) : nullptr;
}

LandingSplash::LandingSplash(const Text& name, const Texture& art) : name_(name), art_(art) {
    cover().order(ABOVE_ALL).clip(true).pointer(Pointer::Stop);
}

void LandingSplash::build() {
    // The children ignore the pointer so that a tap anywhere lands in input() of the splash
    // itself.
    add<ColourRect>(palette::GRAPHITE).cover().pointer(Pointer::Ignore);
    auto& picture = add<TextureRect>(art_, PictureFit::Cover).cover().clip().pointer(Pointer::Ignore);
    auto& texts = add<Column>(6).anchors({0, 1, 1, 0}, 0, -150, 0, -40).pointer(Pointer::Ignore);
    auto say = [&](const Text& text, UiKit::Role role, const Colour& colour) {
        UiKit::style_label(texts.add<Label>(text).wrap().text_align(Align::Center), role, colour).font(UiKit::FONT_DISPLAY);
    };
    say(capitals(tr("landing.title")), UiKit::Role::H1, palette::CYAN);
    say(fill(tr("landing.sub"), {{"name", name_}}), UiKit::Role::Title, palette::WHITE);
    say(tr("landing.tap"), UiKit::Role::Caption, palette::WHITE.with_alpha(0.7f));

    // Set before the reduced motion return, so the splash also closes by itself there.
    after(HOLD, [this] { close(); });
    if (UiKit::reduce_motion()) return;
    UiKit::fade(*this, 0, 1, FADE_IN);
    UiKit::roll(picture, [&picture](float scale) { picture.scale(scale); }, NEAR, 1, HOLD);
}

bool LandingSplash::input(const Event& event) {
    if (event.primary()) close();
    return event.pointer();
}

void LandingSplash::close() {
    // A tap just before the hold ends would otherwise start a second fade when the timer fires.
    if (std::exchange(closing_, true)) return;

    if (UiKit::reduce_motion()) free();
    else UiKit::fade(*this, opacity(), 0, FADE_OUT, [this] { free(); });
}
