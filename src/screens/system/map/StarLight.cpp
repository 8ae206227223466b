/*
 * Lights the system map with up to three stars and draws the marks around them. Once a frame,
 * follow() works out the size of the first star, stores it in the scene, sets the shaders and
 * places each star either as a live rectangle or as a kept picture that is repainted at intervals.
 * The collectors' arc reads the stored size, so it belongs after follow(). The record describes
 * just the first star; companions take colour, warmth and size from a fixed table.
 */
#include "screens/system/map/StarLight.h"

#include "base/numbers.h"
#include "base/palette.h"
#include "base/random.h"
#include "kit/Motion.h"
#include "kit/Shapes.h"
#include "platform/tree/Stage.h"
#include "platform/widgets/Picture.h"
#include "rules/mega/NexusLogic.h"

namespace {

constexpr double SHADER_TIME = 900;                    // its movements join after this
constexpr float DWARF = 0.4f, SUPERGIANT = 0.62f, BROWN = 0.26f, DEAD = 0.1f;   // how large they seem: shares of the innermost orbit
constexpr float ONE_OF_MANY = 0.21f;
constexpr float SMALLEST_COMPANION = 5;
constexpr float LARGEST_KEPT = 640, STRETCHED = 1.1f;  // pixels; so much larger or smaller than it was painted
constexpr double KEPT_FOR = 1, STRETCHED_FOR = 0.25;   // seconds

using enum StarKind;

// Of double and triple stars. The first is the star that the record describes.
struct Companion {
    Colour colour;
    float kelvin, size;                                // in shares of the first
};
constexpr Companion COMPANIONS[] = {{{}, 0, 1}, {Colour::hex(0xffb257), 4600, 0.68f}, {Colour::hex(0xff8046), 3300, 0.48f}};

StarKind kind_of(const Star& star) { return star.is_neutron() ? Neutron : star.kind(); }

float spikes_of(StarKind kind, double kelvin) {
    if (kind == WhiteDwarf) return 1;
    if (kind == Neutron) return 0.2f;
    if (kind == BrownDwarf || kind == BlackHole) return 0;
    // For the other kinds spikes grow with heat: 0.06 up to 5900 kelvin, 0.5 at 12500 and 1 from
    // 20000.
    return float(clamp((kelvin - 5000) / 15000, 0.06, 1.0));
}

void set_warmth(Material& shader, StarKind kind, const Colour& colour, double kelvin) {
    shader.set("kind", int(kind));
    shader.set("col", colour);
    shader.set("temp", kind == BlackHole ? 0.0f : float(kelvin));
    shader.set("spikes", spikes_of(kind, kelvin));
    // Full up to 4200 kelvin, half at 5700, none from 7200.
    shader.set("spot_amt", float(clamp((7200 - kelvin) / 3000, 0.0, 1.0)));
}

void set_beams(Material& shader, bool beams, double time) {
    shader.set("jets", beams ? 1.0f : 0.0f);
    shader.set("pulse", beams ? float(0.15 + 0.1 * std::sin(0.9 * time)) : 0.0f);
}

float face(const Star& star) {
    switch (kind_of(star)) {
        case Neutron: case WhiteDwarf: return DEAD;
        case BrownDwarf: case BlackHole: return BROWN;
        // A size of 64 or less gives 0.4, one of 85 gives 0.51, and from 106 on it is 0.62.
        default: return DWARF + (SUPERGIANT - DWARF) * clamp((star_size(star) - 64) / 42, 0.0f, 1.0f);
    }
}

float drawn_radius(const MapScene& scene, const std::vector<MapScene::Sun>& suns) {
    if (scene.star.built()) {
        float inner = scene.orbits.innermost();
        return float(NexusLogic::sun_frac()) * (inner > 0 ? inner : 200) * scene.camera.zoom();
    }
    float radius = star_size(scene.star) * scene.body_scale(), inner = scene.innermost_orbit();
    // The first star gets at most 0.49 of the distance and the second 0.68 of that, so their radii
    // add up to 0.82 of it and the discs stay apart, as long as the least size of companions
    // doesn't take over.
    if (suns.size() > 1) return std::min(std::max(0.35f * radius, ONE_OF_MANY * inner), 0.49f * suns[0].at.distance(suns[1].at));
    return inner > 0 ? clamp(radius, face(scene.star) * inner, SUPERGIANT * inner) : radius;
}

}


void set_star(Material& shader, const Star& star, double time, bool full_quality) {
    const double kelvin = star.kelvin();
    set_warmth(shader, kind_of(star), star_colour(kelvin), kelvin);
    // kind_of() answers Neutron wherever is_neutron() holds, so this asks the star itself.
    set_beams(shader, star.kind() == Vantor, time);
    shader.set("rad", STAR_DISC);
    shader.set("seed", float(hash_text(star.id()) % 97));
    shader.set("motion_scale", UiKit::reduce_motion() ? 0.0f : 1.0f);
    shader.set("quality", full_quality ? 1 : 0);
    // Wrapped while still a double, since a float grows too coarse for smooth movement as the time
    // gets large.
    shader.set("time", float(std::fmod(time, SHADER_TIME)));
}

StarLight::StarLight() {
    pointer(Pointer::Ignore);
    cover();
}

void StarLight::build() {
    for (size_t i = std::size(COMPANIONS); i-- > 0;) {   // the first star is drawn last
        Sun sun;
        sun.shader = Material::of("system_star");
        sun.shader->set("rad", STAR_DISC);
        sun.painted = &add<ColourRect>().material(sun.shader).pointer(Pointer::Ignore).hide();
        sun.kept = &add<Snapshot>(Vec2{2, 2}).small_copies(false).pointer(Pointer::Ignore).hide();
        // Both nodes share one shader, so follow() sets it once, whichever is shown.
        sun.kept->add<ColourRect>().material(sun.shader).cover();
        // Inserted in front, so that the index matches COMPANIONS though the nodes are added in
        // reverse.
        suns_.insert(suns_.begin(), sun);
    }
}

void StarLight::follow(MapScene& scene) {
    // All are hidden first, so that no star of an earlier frame lingers when fewer are left or the
    // scene isn't shown.
    for (const Sun& sun : suns_) {
        sun.painted->hide();
        sun.kept->hide();
    }
    if (!scene.shown()) return;

    std::vector<MapScene::Sun> suns = scene.stellar_components();
    if (suns.empty()) suns.push_back({{}, scene.camera.star()});
    scene.star_radius = drawn_radius(scene, suns);
    const int64_t seed = hash_text(scene.star.id());
    for (size_t i = 0; i < suns.size() && i < suns_.size(); ++i) {
        Material& shader = *suns_[i].shader;
        set_star(shader, scene.star, scene.time, scene.full_quality);
        // Overrides what set_star() just took from the record, and must therefore come after it.
        if (i > 0) {
            set_warmth(shader, Ordinary, COMPANIONS[i].colour, double(COMPANIONS[i].kelvin));
            set_beams(shader, false, 0);
            shader.set("seed", float((seed + 31 * int64_t(i)) % 97));
        }
        float radius = scene.star_radius * COMPANIONS[i].size;
        place(suns_[i], suns[i].at, i == 0 ? radius : std::max(radius, SMALLEST_COMPANION), scene);
    }
}

void StarLight::place(Sun& sun, Vec2 at, float radius, const MapScene& scene) {
    // STAR_DISC relates the radius to half the side: a radius of 40 needs a half of 200, a square
    // of 400.
    const Vec2 half = Vec2{1, 1} * (radius / STAR_DISC);
    Node& shown = scene.full_quality ? *sun.painted : *sun.kept;
    shown.rect({at - half, half * 2}).show();
    if (!scene.full_quality) keep(sun, 2 * half.x, stage().seconds());
}

void StarLight::keep(Sun& sun, float side, double time) {
    const bool stretched = side > sun.side * STRETCHED || side * STRETCHED < sun.side;
    // A picture made at side 400 serves for a second while the side stays between about 364 and
    // 440, otherwise for a quarter of one. A side of 0 means that none has been painted yet.
    if (sun.side > 0 && time - sun.painted_at < (stretched ? STRETCHED_FOR : KEPT_FOR)) return;

    const float scale = stage().scale() * stage().density();
    // At side 400 and scale 2 the picture would take 800 pixels, so the scale drops to 1.6.
    sun.kept->inner_size({side, side}, std::min(scale, LARGEST_KEPT / side)).render();
    sun.side = side;
    sun.painted_at = time;
}


void draw_barycentre(Canvas& canvas, const MapScene& scene) {
    std::vector<MapScene::Sun> suns = scene.stellar_components();
    if (suns.size() < 2 || suns[0].at.distance(suns[1].at) <= 32) return;
    canvas.line(suns[0].at, suns[1].at, {0.62f, 0.79f, 1, 0.14f});
    canvas.circle(scene.camera.star(), 3, {0.73f, 0.85f, 1, 0.32f});
}

void draw_star_arc(Canvas& canvas, const MapScene& scene, int64_t level) {
    if (level <= 0 || !scene.shown() || scene.star_radius <= 0) return;

    const float lvl = float(std::min<int64_t>(level, 3)), time = float(scene.time), radius = 1.9f * scene.star_radius;
    const Vec2 center = scene.camera.star();
    // Levels 1 to 3 span 100, 140 and 180 degrees; the whole arc turns once in about 126 seconds.
    const float span = (100 + 40 * (lvl - 1)) * float(PI) / 180, from = -0.75f * float(PI) + 0.05f * time - span / 2;
    const float bright = 0.55f + 0.15f * lvl, width = std::max(1.6f, 0.035f * radius) * (0.85f + 0.15f * lvl);
    const Colour colour = palette::ORANGE.mix_rgb(palette::WHITE, 0.15f * (lvl - 1));

    // Wide, faint strokes come first and narrower, brighter ones over them, which builds up a soft
    // glow.
    for (float g = 4; g > 0; --g) canvas.arc(center, radius, from, from + span, colour.with_alpha(0.11f * bright / g), width + 3.2f * g);
    canvas.arc(center, radius, from, from + span, colour.with_alpha(bright), width);
    canvas.arc(center, radius, from, from + span, palette::WHITE.with_alpha(0.45f * bright), std::max(1.0f, 0.35f * width));

    const int ticks = 6 + 3 * int(lvl);
    const float half = std::max(4.0f, 0.09f * radius);
    for (int i = 0; i <= ticks; ++i) {
        Vec2 out = Vec2::from_angle(from + span * float(i) / float(ticks));
        // The lag of 0.9 per tick lets the pulse run from the arc's start to its end.
        float pulse = 0.5f + 0.5f * std::sin(3 * time - 0.9f * float(i));
        canvas.line(center + out * (radius - half), center + out * (radius + half),
                    palette::CYAN.with_alpha((0.35f + 0.5f * pulse) * bright), 1.4f);
    }
    for (float end : {from, from + span}) {
        Vec2 cap = center + Vec2::from_angle(end, radius);
        UiKit::draw_glow_circle(canvas, cap, std::max(2.0f, 0.9f * width), palette::WHITE.with_alpha(bright), 0.8f);
    }
}
