#include "screens/colony/art/LandingBoat.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "kit/Motion.h"

#include <cmath>

namespace {

constexpr double DOWN = 2.7, FIRST_DUST = 1.5, LAMPS = 3;
constexpr float GROUND = 0.62f;                        // of the picture's height
constexpr Colour HULL = Colour::hex(0xc3ccd9), SHADE = Colour::hex(0x5d6675), DARK = Colour::hex(0x20242c), WARM = Colour::hex(0xffd9a0);
constexpr Colour FIRE = Colour::hex(0x8fdcff);

}


void LandingBoat::step(double dt) {
    time_ += dt;
    redraw();
}

void LandingBoat::draw(Canvas& canvas) {
    const double t = UiKit::reduce_motion() ? LAMPS : time_;
    const float size = 0.13f * std::min(width(), height());
    const Vec2 ground = {width() / 2, GROUND * height()};
    const float high = float(std::pow(1 - clamp(t / DOWN, 0.0, 1.0), 2.2));
    const Vec2 feet = ground - Vec2{0.35f * width() * high, (ground.y + 2 * size) * high};
    const float near = 1 - high;

    canvas.push(ground, 0, {1, 0.3f});
    canvas.disc({}, size * (0.5f + 0.6f * near), {0, 0, 0, 0.6f * near}, {0, 0, 0, 0});
    canvas.pop();
    if (t < DOWN) draw_flame(canvas, feet - Vec2{0, 0.34f * size}, size, 0.6f + 0.4f * near);
    draw_hull(canvas, feet, size, t >= LAMPS);
    if (t > FIRST_DUST) draw_dust(canvas, ground, size);
}

void LandingBoat::draw_flame(Canvas& canvas, Vec2 nozzle, float size, float thrust) const {
    const float flicker = 0.86f + 0.14f * float(std::sin(47 * time_)), length = 1.9f * size * thrust * flicker;
    for (float part : {1.0f, 0.6f}) {
        const float wide = 0.2f * size * part;
        const Colour hot = (part < 1 ? Colour{1, 1, 1, 1} : FIRE).with_alpha(0.85f), gone = FIRE.with_alpha(0);
        const Vec2 cone[] = {nozzle + Vec2{-wide, 0}, nozzle + Vec2{wide, 0}, nozzle + Vec2{0, length * part}};
        const Colour shades[] = {hot, hot, gone};
        canvas.polygon(cone, shades);
    }
    canvas.disc(nozzle, 0.9f * size, FIRE.with_alpha(0.35f * thrust), FIRE.with_alpha(0));
}

// Rolls outward along the ground and settles.
void LandingBoat::draw_dust(Canvas& canvas, Vec2 ground, float size) const {
    const float k = float(clamp((time_ - FIRST_DUST) / 2.3, 0.0, 1.0)), out = 1 - (1 - k) * (1 - k);
    for (int i = 0; i < 12; ++i) {
        const float side = i % 2 == 0 ? -1.0f : 1.0f, place = float(i / 2 + 1) / 6;
        const Vec2 puff = ground + Vec2{side * size * place * (0.5f + 2.2f * out), size * (0.06f * float(i % 3) - 0.16f * out * place)};
        const float radius = size * (0.16f + 0.42f * out * (1.2f - 0.6f * place));
        const Colour dust = Colour{0.78f, 0.74f, 0.68f, 0.34f * (1 - k)};
        canvas.disc(puff, radius, dust, dust.with_alpha(0));
    }
}

void LandingBoat::draw_hull(Canvas& canvas, Vec2 feet, float size, bool lamps) const {
    auto at = [&](float x, float y) { return feet + Vec2{x * size, -y * size}; };
    for (float side : {-1.0f, 1.0f}) {
        canvas.line(at(0.3f * side, 0.42f), at(0.62f * side, 0.02f), SHADE, 0.05f * size);
        canvas.line(at(0.5f * side, 0.02f), at(0.74f * side, 0.02f), SHADE, 0.05f * size);
    }
    const Vec2 nozzle[] = {at(-0.16f, 0.46f), at(0.16f, 0.46f), at(0.22f, 0.3f), at(-0.22f, 0.3f)};
    canvas.polygon(nozzle, DARK);

    const Vec2 hull[] = {at(-0.5f, 0.45f), at(-0.42f, 0.95f), at(-0.16f, 1.3f), at(0.16f, 1.3f), at(0.42f, 0.95f), at(0.5f, 0.45f)};
    const Colour shades[] = {HULL.darkened(0.15f), HULL, HULL.lightened(0.3f), HULL.darkened(0.2f), SHADE, SHADE.darkened(0.3f)};
    canvas.polygon(hull, shades);
    canvas.polyline(hull, palette::CYAN.with_alpha(0.7f), 0.018f * size, true);
    canvas.line(at(-0.44f, 0.86f), at(0.44f, 0.86f), palette::CYAN.with_alpha(0.9f), 0.03f * size);
    for (float x : {-0.2f, 0.0f, 0.2f}) canvas.disc(at(x, 1.04f), 0.055f * size, WARM);

    const float blink = 0.5f + 0.5f * float(std::sin(6 * time_));
    canvas.line(at(0, 1.3f), at(0, 1.52f), SHADE, 0.025f * size);
    canvas.disc(at(0, 1.54f), 0.1f * size, palette::RED.with_alpha(0.7f * blink), palette::RED.with_alpha(0));
    if (!lamps) return;
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 beam[] = {at(0.42f * side, 0.7f), at(2.4f * side, 0.12f), at(2.1f * side, -0.24f)};
        const Colour light[] = {WARM.with_alpha(0.55f), WARM.with_alpha(0), WARM.with_alpha(0)};
        canvas.polygon(beam, light);
    }
    canvas.disc(at(0, 0.7f), 1.8f * size, WARM.with_alpha(0.16f), WARM.with_alpha(0));
}
