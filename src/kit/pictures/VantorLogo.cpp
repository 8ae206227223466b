#include "kit/pictures/VantorLogo.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/Motion.h"
#include "kit/PhoneSizes.h"
#include "kit/Shapes.h"
#include "kit/Type.h"
#include "platform/tree/Stage.h"

namespace {

constexpr float SHADE = 1.9f;                         // how far the night behind the emblem reaches, in its radii
constexpr Colour LOGO_LIME = Colour::hex(0xc6ff3a);
constexpr double FRAME = 1.0 / 24, BREATH = 3.5;
constexpr float GAP = 0.42f, SPACING = 0.08f, WORD_GLOW = 0.2f, HALF_TURN = float(PI), OPENING = 0.2f;

}

// Everything in the emblem stands on one axis, which sways a little.
struct VantorLogo::Axis {
    Vec2 center, along, across;
    float angle, radius, emblem, breath, time;
};

VantorLogo::VantorLogo(float emblem, float wordmark) : emblem_(emblem), wordmark_(wordmark) {
    pointer(Pointer::Ignore);
    brand_ = Texture::load("assets/brand/logo.webp");
}

float VantorLogo::words_width(float size) {
    float spacing = SPACING * size;
    return UiKit::spaced_width(UiKit::FONT_LOGO, "VANTOR", size, spacing) + UiKit::spaced_width(UiKit::FONT_LOGO, "VESSA", size, spacing) +
        GAP * size;
}

float VantorLogo::content_width() { return std::max(emblem_ * 1.2f, wordmark_ * 6.5f); }

float VantorLogo::content_height(float) { return emblem_ * 1.15f + (wordmark_ > 0 ? wordmark_ * 1.9f + 14 : 0); }

void VantorLogo::step(double dt) {
    if (UiKit::reduce_motion()) return;

    time_ += dt;
    waited_ += dt;
    if (waited_ < FRAME || !stage().awake() || !visible_in_tree()) return;
    waited_ = 0;
    redraw();
}

void VantorLogo::draw(Canvas& canvas) {
    Vec2 center = {width() / 2, emblem_ * 0.575f};
    if (brand_) {
        float wave = float(std::sin(TAU * time_ / BREATH)), side = emblem_ * 1.08f * (1 + 0.03f * wave);
        canvas.texture(brand_, {center - Vec2{side, side} / 2, {side, side}}, {1, 1, 1, 0.92f + 0.08f * wave});
    } else {
        draw_emblem(canvas, center);
    }
    if (wordmark_ > 0) draw_words(canvas);
}

void VantorLogo::draw_emblem(Canvas& canvas, Vec2 center) {
    float time = float(time_), angle = -0.42f + 0.06f * std::sin(0.25f * time), radius = 0.34f * emblem_;
    Vec2 along = {std::sin(angle), -std::cos(angle)};
    Axis axis = {center, along, {-along.y, along.x}, angle, radius, emblem_, 1 + 0.05f * float(std::sin(TAU * time_ / BREATH)), time};
    canvas.disc(center, SHADE * radius, palette::GRAPHITE.with_alpha(0.62f), palette::GRAPHITE.with_alpha(0));
    draw_beams(canvas, axis);
    draw_rings(canvas, axis);
    draw_orbit(canvas, axis);
}

void VantorLogo::draw_beams(Canvas& canvas, const Axis& axis) {
    for (float side : {1.0f, -1.0f}) {
        Vec2 way = axis.along * side, base = axis.center + way * (0.15f * axis.radius), tip = axis.center + way * (0.55f * axis.emblem);
        auto beam = [&](float at_base, float at_tip, const Colour& colour) {
            const Vec2 quad[] = {base - axis.across * at_base, base + axis.across * at_base, tip + axis.across * at_tip,
                                 tip - axis.across * at_tip};
            const Colour gone = colour.with_alpha(0), colours[] = {colour, colour, gone, gone};
            canvas.polygon(quad, colours);
        };
        for (int i = 3; i > 0; --i) {
            float wide = (4 + 6 * float(i)) * axis.breath;
            beam(0.35f * wide, wide, palette::LIME.with_alpha(0.16f / float(i)));
        }
        beam(2.4f, 0.8f, palette::LIME.with_alpha(0.95f));
        canvas.line(base, axis.center + way * (0.75f * 0.55f * axis.emblem), {1, 1, 1, 0.8f}, 1.2f);
    }
}

void VantorLogo::draw_rings(Canvas& canvas, const Axis& axis) {
    float outer = 1.42f * axis.radius;
    canvas.circle(axis.center, outer, palette::LINE.with_alpha(0.9f));
    for (int i = 0; i < 24; ++i) {
        float angle = float(TAU) * float(i) / 24 + 0.05f * axis.time;
        bool main = i % 6 == 0;
        Colour colour = main ? palette::CYAN.with_alpha(0.7f) : palette::MUTED.with_alpha(0.45f);
        canvas.line(axis.center + Vec2::from_angle(angle, outer - (main ? 6 : 3)), axis.center + Vec2::from_angle(angle, outer + 1), colour,
                    1.5f);
    }

    // Two halves that change colour along their way, open where the beams pass.
    for (float half : {-0.5f, 0.5f}) {
        float start = axis.angle + half * HALF_TURN + OPENING, span = HALF_TURN - 2 * OPENING;
        std::vector<Vec2> points;
        std::vector<Colour> colours;
        for (int i = 0; i <= 36; ++i) {
            float t = float(i) / 36;
            points.push_back(axis.center + Vec2::from_angle(start + span * t, axis.radius));
            colours.push_back(palette::CYAN.mix(palette::LILAC, half < 0 ? t : 1 - t));
        }
        for (int layer = 4; layer >= 0; --layer) {
            std::vector<Colour> shown = colours;
            for (Colour& colour : shown) colour.a = layer > 0 ? 0.16f / float(layer) * axis.breath : 1;
            canvas.polyline(points, shown, 4.6f + 4 * float(layer));
        }
        canvas.disc(points.front(), 2.2f, {1, 1, 1, 1});
        canvas.disc(points.back(), 2.2f, {1, 1, 1, 1});
    }

    for (int i = 5; i > 0; --i) canvas.disc(axis.center, 3 + 3 * float(i) * axis.breath, palette::CYAN.with_alpha(0.08f / float(i)));
    canvas.disc(axis.center, 5.5f, {1, 1, 1, 1});
    Vec2 wide = axis.across * (14 * axis.breath), high = axis.along * (8.4f * axis.breath);
    canvas.line(axis.center - wide, axis.center + wide, {1, 1, 1, 0.55f});
    canvas.line(axis.center - high, axis.center + high, {1, 1, 1, 0.35f});
}

void VantorLogo::draw_orbit(Canvas& canvas, const Axis& axis) {
    float turn = axis.angle + HALF_TURN / 2;
    auto place = [&](float angle) {
        Vec2 flat = {std::cos(angle) * 1.18f * axis.radius, std::sin(angle) * 0.42f * axis.radius};
        return axis.center + flat.rotated(turn);
    };
    std::vector<Vec2> orbit;
    for (int i = 0; i < 64; ++i) orbit.push_back(place(float(TAU) * float(i) / 64));
    canvas.polyline(orbit, Colour{1, 1, 1, 0.28f}, 1, true);
    UiKit::draw_glow_circle(canvas, place(0.5f * axis.time), 3.2f, palette::ORANGE);
}

void VantorLogo::draw_words(Canvas& canvas) {
    float size = wordmark_, spacing = SPACING * size, whole = words_width(size);
    float left = (width() - whole) / 2, baseline = emblem_ * 1.15f + 0.95f * size;
    struct Word {
        const char* text;
        Colour colour, glow;
    };
    const Word words[] = {{"VANTOR", palette::WHITE, palette::CYAN.with_alpha(0.45f)}, {"VESSA", LOGO_LIME, LOGO_LIME.with_alpha(0.6f)}};
    float x = left;
    for (const Word& word : words) {
        float at = x;
        for (const char* letter = word.text; *letter; ++letter) {
            canvas.text_glow(UiKit::FONT_LOGO, {at, baseline}, {letter, 1}, size, WORD_GLOW * size, word.glow);
            at += UiKit::FONT_LOGO.width({letter, 1}, size) + spacing;
        }
        x += UiKit::draw_spaced(canvas, UiKit::FONT_LOGO, {x, baseline}, word.text, size, word.colour, spacing) + GAP * size;
    }

    float right = left + whole, line = baseline + 0.32f * size;
    UiKit::draw_glow_line(canvas, {left + 6, line}, {right - 6, line}, palette::CYAN.with_alpha(0.7f), 1.2f, 0.6f);
    canvas.line({left, line - 6}, {left + 6, line}, {1, 1, 1, 1}, 1.5f);
    canvas.line({right - 6, line}, {right, line + 6}, {1, 1, 1, 1}, 1.5f);

    float small = UiKit::readable(std::trunc(0.34f * size));
    Text subtitle = capitals(tr("ui.app.name"));
    canvas.text(UiKit::FONT_MONO, {left, line + small + 10}, subtitle, small, palette::CYAN.with_alpha(0.85f), Align::Center, whole);
}
