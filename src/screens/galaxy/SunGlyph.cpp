#include "screens/galaxy/SunGlyph.h"

#include "base/palette.h"
#include "kit/Shapes.h"
#include "rules/core/Data.h"

#include <map>

using namespace palette;
using namespace SunMarks;

namespace {

constexpr float TURN = float(TAU);
constexpr Colour COMPANION = Colour::hex(0xffc890), BLACK = {0, 0, 0, 1};

const std::map<Text, uint32_t> TINTS = {
    {"giant_red", 0xff7a4e},    {"supergiant_red", 0xff5a48}, {"hypergiant", 0xffe3a8},
    {"giant_blue", 0x7fa6ff},   {"wolf_rayet", 0x6fd8ff},     {"white_dwarf", 0xdde8ff},
    {"neutron_star", 0x7fe8ff}, {"vantor", 0x8ff0ff},         {"millisecond_vantor", 0x8ff0ff},
    {"magnetar", 0xc78bff},     {"bd_l", 0xc0506a},           {"bd_t", 0x8a46a0},
    {"bd_y", 0x5a4a80},         {"protostar", 0xff9a5a},      {"t_tauri", 0xffcf80},
    {"blue_straggler", 0xbfd2ff}, {"pop3_star", 0xb6d0ff},    {"black_dwarf", 0x6a6a7e},
    {"cataclysmic_variable", 0x9ec0ff}};

Colour of_heat(double kelvin) {
    if (kelvin > 25000) return Colour::hex(0x8fb0ff);
    if (kelvin > 10000) return Colour::hex(0xb4c8ff);
    if (kelvin >= 7300) return Colour::hex(0xe4eaff);
    if (kelvin >= 6000) return Colour::hex(0xfff4e2);
    if (kelvin >= 5300) return Colour::hex(0xffe39a);
    if (kelvin >= 3900) return Colour::hex(0xffb86b);
    return Colour::hex(kelvin >= 2300 ? 0xff8355 : 0xff5a72);
}

Colour colour_of(const Text& star, const Data::Entry& entry) {
    if (entry.family() == Family::ActiveGalaxy) return MAGENTA;
    if (auto tint = TINTS.find(star); tint != TINTS.end()) return Colour::hex(tint->second);
    List kelvin = entry.kelvins();
    if (kelvin.size() < 2) return Colour::hex(0xe6ecff);
    return of_heat((kelvin.at(0).real() + kelvin.at(1).real()) / 2);
}

SunGlyph::Kind kind_of(const Text& star, Family family) {
    if (family == Family::BlackHole) return SunGlyph::Hole;
    if (star == "vantor" || star == "millisecond_vantor" || star == "magnetar") return SunGlyph::Vantor;
    if (family == Family::Multiple) return SunGlyph::Binary;
    return family == Family::ActiveGalaxy ? SunGlyph::Quasar : SunGlyph::Star;
}

float radius_of(const Text& star, Family family) {
    if (family == Family::Evolved) return star == "supergiant_red" || star == "hypergiant" ? 6.2f : 5.2f;
    if (family == Family::MainSequence) {
        if (star == "star_o" || star == "star_b") return 4.2f;
        return star == "star_k" || star == "star_m" ? 3 : 3.5f;
    }
    if (family == Family::BlackHole) return star == "bh_supermassive" ? 4.6f : 3.8f;
    static const std::map<Family, float> OTHERS = {
        {Family::Compact, 2.4f}, {Family::BrownDwarf, 2.2f}, {Family::ActiveGalaxy, 4.2f}, {Family::Forming, 3}};
    auto other = OTHERS.find(family);
    return other == OTHERS.end() ? 3.2f : other->second;
}

// From 0 to 1 and back.
float wave(float angle) { return 0.5f + 0.5f * std::sin(angle); }

Vec2 on(Vec2 center, float angle, float radius) { return center + Vec2::from_angle(angle, radius); }

void draw_star(Canvas& canvas, Vec2 at, float r, const Colour& colour, float twinkle, float dim) {
    halo(canvas, at, 4.9f * r, colour.with_alpha((0.07f + 0.04f * twinkle) * dim));
    halo(canvas, at, 3.1f * r, colour.with_alpha((0.16f + 0.06f * twinkle) * dim));
    float body = (0.92f + 0.08f * twinkle) * r;
    glow_spot(canvas, at, body, colour.with_alpha(0.92f * dim), (0.75f + 0.45f * twinkle) * (r / 3.5f) * dim);
    canvas.disc(at, 0.45f * r, WHITE.mix(colour, 0.3f).with_alpha(0.9f * dim));
    if (r <= 5) return;

    Colour ray = colour.with_alpha((0.25f + 0.2f * twinkle) * dim);
    float length = 2.6f * r;
    canvas.line(at - Vec2{length, 0}, at + Vec2{length, 0}, ray);
    canvas.line(at - Vec2{0, length}, at + Vec2{0, length}, ray);
}

void draw_quasar(Canvas& canvas, Vec2 at, float r, float phase, float time, float dim) {
    Vec2 jet = Vec2::from_angle(phase, r * (4 + wave(1.4f * time + phase)));
    UiKit::draw_glow_line(canvas, at - jet, at + jet, LILAC.with_alpha(0.45f * dim), 1, 0.6f * dim);
    glow_spot(canvas, at, r, MAGENTA.with_alpha(0.9f * dim), 1.2f * dim);
    canvas.disc(at, 0.45f * r, WHITE.with_alpha(0.9f * dim));
}

void draw_hole(Canvas& canvas, Vec2 at, float r, float time, float dim) {
    for (int k = 0; k < 6; ++k) {
        Colour gas = ORANGE.mix(COSMIC, float(k) / 5);
        canvas.circle(at, r * (1.5f + 0.42f * float(k)), gas.with_alpha(0.12f * (1 - float(k) / 6) * dim), 0.5f * r);
    }
    canvas.disc(at, 1.15f * r, GRAPHITE);
    glow_arc(canvas, at, 1.25f * r, ORANGE.mix(WHITE, 0.25f).with_alpha(0.95f * dim), 1.2f, 0.9f * dim);
    canvas.arc(at, 1.25f * r, 0.9f * time, 0.9f * time + 1.1f, WHITE.with_alpha(0.75f * dim), 1.6f);
    canvas.disc(at, 0.95f * r, BLACK);
}

void draw_vantor(Canvas& canvas, Vec2 at, float r, float phase, float time, float dim) {
    for (int k = 0; k < 2; ++k) {
        float far = float(posmod(0.7 * double(time) + double(phase) / TAU + 0.5 * k, 1.0));
        canvas.circle(at, r * (1.4f + 5 * far), CYAN.with_alpha((1 - far) * (1 - far) * 0.7f * dim), 1.3f);
    }
    float beat = std::pow(std::max(0.0f, std::sin(6 * time + phase)), 4.0f);
    glow_spot(canvas, at, r * (0.9f + 0.25f * beat), CYAN.mix(WHITE, 0.35f).with_alpha(dim), (0.8f + 0.8f * beat) * dim);
    Vec2 beam = Vec2::from_angle(phase, 3.6f * r);
    canvas.line(at - beam, at + beam, CYAN.with_alpha((0.15f + 0.45f * beat) * dim));
}

}

SunGlyph SunGlyph::of(const Text& star, int64_t index) {
    Data::Entry entry = Data::get_entry(star);
    const Family family = entry.family();
    SunGlyph glyph;
    glyph.kind = kind_of(star, family);
    glyph.colour = colour_of(star, entry);
    glyph.radius = radius_of(star, family);
    glyph.phase = float(std::fmod(double(posmod(index * 2654435761, 1000)) * 0.0137, TAU));
    glyph.rhythm = int(posmod(index, 5));
    return glyph;
}

void SunGlyph::draw(Canvas& canvas, Vec2 at, float r, float time, float dim) const {
    float pace = 1.1f + 0.23f * float(rhythm);
    if (kind == Quasar) return draw_quasar(canvas, at, r, phase, time, dim);
    if (kind == Hole) return draw_hole(canvas, at, r, time, dim);
    if (kind == Vantor) return draw_vantor(canvas, at, r, phase, time, dim);
    if (kind == Star) return draw_star(canvas, at, r, colour, wave(time * pace + phase), dim);

    canvas.circle(at, 0.9f * r, MUTED.with_alpha(0.18f * dim));
    Vec2 apart = Vec2::from_angle(0.6f * time + phase, 0.9f * r);
    draw_star(canvas, at + apart, 0.8f * r, colour, wave(time * pace + phase), dim);
    draw_star(canvas, at - apart, 0.6f * r, COMPANION, wave((time + 1.3f) * pace + phase), dim);
}


namespace SunMarks {

void halo(Canvas& canvas, Vec2 at, float radius, const Colour& colour) { canvas.disc(at, radius, colour, colour.with_alpha(0)); }

void glow_arc(Canvas& canvas, Vec2 at, float radius, const Colour& colour, float width, float glow, float from, float to) {
    Glow strokes = {{width}, {1}};
    for (int i = 1; i < 4; ++i) {
        strokes.width[i] = width + 2.4f * glow * float(i);
        strokes.alpha[i] = 0.18f * glow / float(i);
    }
    canvas.glow_arc(at, radius, from, to, colour, strokes);
}

// The light falls off from the body's rim.
void glow_spot(Canvas& canvas, Vec2 at, float radius, const Colour& colour, float glow) {
    float far = radius + 11 * glow, at_rim = 0.21f * glow;
    if (glow > 0) halo(canvas, at, far, colour.with_alpha(std::min(1.0f, at_rim * far / (far - radius))));
    canvas.disc(at, radius, colour);
}

void known(Canvas& canvas, Vec2 at, float radius, bool visited, bool ringed) {
    radius += 6;
    if (visited) canvas.disc(at - Vec2{0, radius}, 1.9f, CYAN.mix(WHITE, 0.4f).with_alpha(0.95f));
    if (ringed) return;
    if (visited) return canvas.circle(at, radius, CYAN.with_alpha(0.7f), 1.3f);
    for (int k = 0; k < 16; k += 2) {
        canvas.arc(at, radius, TURN * float(k) / 16, TURN * float(k + 1) / 16, MUTED.with_alpha(0.6f));
    }
}

void settled(Canvas& canvas, Vec2 at, float radius, int colonies) {
    constexpr float STEP = 0.42f;
    const int lamps = std::min(colonies, 7);
    const float from = TURN / 4 - STEP * float(lamps - 1) / 2;
    for (int i = 0; i < lamps; ++i) glow_spot(canvas, at + Vec2::from_angle(from + STEP * float(i), radius + 11), 2.4f, LIME, 0.9f);
}

void current(Canvas& canvas, Vec2 at, float radius, float time) {
    float breath = 0.75f + 0.25f * std::sin(2 * time);
    glow_arc(canvas, at, radius + 7, COSMIC.mix(WHITE, 0.15f), 1.8f, breath);
    glow_arc(canvas, at, radius + 12, COSMIC.with_alpha(0.55f), 1, 0.6f * breath);
}

void selected(Canvas& canvas, Vec2 at, float radius, float time) {
    halo(canvas, at, radius + 28, NEON_BLUE.with_alpha(0.4f));
    glow_arc(canvas, at, radius + 10, CYAN.with_alpha(0.9f), 1.2f, 0.9f);
    for (int k = 0; k < 4; ++k) {
        float angle = 0.9f * time + TURN * (float(k) / 4 + 0.125f);
        UiKit::draw_glow_line(canvas, on(at, angle - 0.36f, radius + 17), on(at, angle + 0.36f, radius + 17), CYAN, 1.6f, 0.8f);
        canvas.line(on(at, angle, radius + 20), on(at, angle, radius + 25), WHITE.with_alpha(0.8f), 1.4f);
    }
}

void landmark(Canvas& canvas, Vec2 at, float dim) {
    const Vec2 corners[] = {at + Vec2{0, -3.6f}, at + Vec2{3.6f, 0}, at + Vec2{0, 3.6f}, at + Vec2{-3.6f, 0}};
    canvas.polygon(corners, WHITE.with_alpha(0.5f + 0.5f * dim));
    canvas.polyline(corners, WHITE.with_alpha(0.25f), 3, true);
}

}
