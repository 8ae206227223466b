#include "screens/colony/build/BuildHero.h"

#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/pictures/SpaceBuilderArt.h"
#include "kit/widgets/Pieces.h"
#include "platform/tree/Stage.h"
#include "screens/colony/art/BuildingArt.h"
#include "screens/colony/art/BuildingPlans.h"

using namespace Pieces;
using UiKit::Role;

namespace {

constexpr float LOWEST = 132, TEXT_SHARE = 0.56f, LINE = 22;
constexpr float SKY = 0.13f;                           // the horizon is high in pictures of land

}


BuildHero::BuildHero(const Content& content) : Fluent(12), content_(content) {
    clip(true, 12).min_size(0, UiKit::touchable(LOWEST)).pointer(Pointer::Ignore);
}

void BuildHero::build() {
    auto& row = add<Row>(8);
    auto& words = row.add<Column>(4).expand_x(TEXT_SHARE).align_y(Align::End);
    line(words, capitals(content_.badge), Role::Caption, content_.accent);
    line(words, content_.name, Role::H2, palette::WHITE);
    row.spacer(1 - TEXT_SHARE);
}

void BuildHero::step(double dt) {
    if (UiKit::reduce_motion()) return;
    time_ += dt;
    if (stage().beats()) redraw();
}

void BuildHero::draw(Canvas& canvas) {
    if (content_.land) SpaceBuilderArt::cover(canvas, content_.land, area(), {0.78f, 0.82f, 0.9f, 1}, SKY);
    else draw_grid(canvas);

    const Colour dusk = {0.01f, 0.02f, 0.05f, 0.86f}, clear = dusk.with_alpha(0);
    const Vec2 shade[] = {{0, 0}, {0.75f * width(), 0}, {0.75f * width(), height()}, {0, height()}};
    const Colour shades[] = {dusk, clear, clear, dusk};
    canvas.polygon(shade, shades);

    // As large as there is room: at the right of a strip, in the middle of a picture that stands upright.
    const bool strip = width() > 1.4f * height();
    const float tall = BuildingArt::height(content_.building, content_.level, 100) / 100;
    const float tile = std::min((strip ? 0.42f : 0.8f) * width(), 0.86f * height() / (tall + 0.25f));
    const Vec2 foot = strip ? Vec2{0.76f * width(), height() * 0.95f - 0.25f * tile} : Vec2{0.5f * width(), 0.7f * height()};
    canvas.push(foot + Vec2{0.08f * tile, 0.04f * tile}, 0, {1, 0.5f});
    canvas.disc({}, 0.62f * tile, {0, 0, 0, 0.6f}, {0, 0, 0, 0});
    canvas.pop();
    BuildingArt::draw(canvas, foot, tile, content_.building, content_.level, time_);

    StyleBox frame;
    frame.border = palette::NEON_BLUE.with_alpha(0.55f);
    canvas.box(frame.all_borders(1).all_radii(12), area());
}

void BuildHero::draw_grid(Canvas& canvas) const {
    canvas.rect(area(), {0.02f, 0.035f, 0.08f, 1});
    for (float x = 0; x < width(); x += LINE) canvas.line({x, 0}, {x, height()}, palette::NEON_BLUE.with_alpha(0.07f));
    for (float y = height(); y > 0; y -= LINE) canvas.line({0, y}, {width(), y}, palette::NEON_BLUE.with_alpha(0.07f));
    const Colour accent = BuildingPlans::accent(content_.building).mix(palette::NEON_BLUE, 0.5f);
    canvas.disc({0.76f * width(), 0.74f * height()}, 0.8f * height(), accent.with_alpha(0.25f), accent.with_alpha(0));
}
