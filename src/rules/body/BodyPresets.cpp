#include "rules/body/BodyPresets.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/steady.h"
#include "rules/body/looks.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"

#include <algorithm>

namespace BodyPresets {

namespace {

constexpr double STAR_K = 10000;                       // of a star whose temperature nobody knows
constexpr size_t MOST_MOONS = 12;
constexpr double NEAREST_ORBIT = 2.5, USUAL_ORBIT = 3; // of moons
constexpr double FRAME = 1.2;                          // how much of the farthest moon's distance the camera keeps free

constexpr Colour SUNSET = {1, 0.45f, 0.2f};

Record looks() {
    static Catalogue file("data/body_presets.json");
    return file();
}

bool applies(const Record& condition, double t_k) {
    return t_k < condition.real("below", INFINITY) && t_k > condition.real("above", -INFINITY);
}

// What a preset is like, then what sets it apart, then what its temperature adds.
void apply(Record look, const Text& preset, double t_k) {
    Record own = looks().record("presets").record(preset);
    if (Text other = own.text("like"); !other.empty()) apply(look, other, t_k);
    lay_over(look, own);
    for (Record addition : own.list("when"))
        if (applies(addition, t_k)) lay_over(look, addition);
    for (const char* grammar : {"like", "when", "below", "above"}) look.erase(grammar);
}

BodyPreset::Moon read_moon(const Record& moon) {
    return {moon.real("dist"), moon.real("size"), moon.real("speed"), moon.real("phase"), moon.real("incl"),
            colour_of(moon.list("col")), moon.record("surface")};
}

BodyPreset::Air read_air(const Record& air) {
    return {colour_of(air.list("col")), air.has("sunset") ? colour_of(air.list("sunset")) : SUNSET, float(air.real("strength")),
            float(air.real("height")), float(air.real("falloff", 2.5)), float(air.real("night_floor"))};
}

Rings read_rings(const Record& rings) {
    return {rings.real("r_in"), rings.real("r_out"), colour_of(rings.list("col_a")), colour_of(rings.list("col_b")), 0.85};
}

BodyPreset read(const Record& look) {
    const Record tail = look.record("tail");
    BodyPreset preset{.kind = named(look.text("kind"), BodyPreset::Kind::Rocky), .spin = look.real("spin"), .tilt = look.real("tilt"),
                      .forward = look.real("tilt_x"), .view_radius = look.real("view_radius"), .light = look.real("light_energy"),
                      .ambient = look.real("ambient"), .second_host_k = look.real("host2_temp"), .map_glow = look.real("tex_emit"),
                      .surface = look.record("surface"), .clouds = look.record("clouds"), .star = look.record("star"),
                      .hole = look.record("bh"), .air = read_air(look.record("atmo")), .rings = read_rings(look.record("rings")),
                      .tail = {colour_of(tail.list("ion")), colour_of(tail.list("dust")), float(tail.real("len"))}};
    for (Record moon : look.list("moons")) preset.moons.push_back(read_moon(moon));
    return preset;
}

void add_rings(BodyPreset& preset) {
    preset.rings = PlanetStyle::ring_spec(preset.id);
    if (!preset.rings) return;

    preset.rings.opacity = std::max(preset.rings.opacity, 0.55);
    preset.forward = 22.0 + double(to_whole(preset.seed * 100) % 7);
    preset.tilt = -5;
    double free = preset.rings.outer + 0.3;            // moons keep outside
    for (BodyPreset::Moon& moon : preset.moons) {
        moon.distance = std::max(moon.distance, free);
        free += 0.4;
    }
    preset.view_radius = std::max(preset.rings.outer * 0.86, free / FRAME);
}

double fraction(double v) { return v - std::floor(v); }

double orbit_of(const Body& moon) { return std::max(moon.real("moon_a", USUAL_ORBIT), NEAREST_ORBIT); }

std::vector<Body> inner_moons(const Bodies& bodies) {
    std::vector<Body> moons;
    for (Body moon : bodies) moons.push_back(moon);
    std::stable_sort(moons.begin(), moons.end(), [](const Body& a, const Body& b) { return orbit_of(a) < orbit_of(b); });
    if (moons.size() > MOST_MOONS) moons.resize(MOST_MOONS);
    return moons;
}

BodyPreset::Moon display_moon(const Body& moon, double distance) {
    const Record shapes = looks().record("moon_looks"), own = shapes.record(moon.text("moon_type"));
    const Record look = own.missing() ? shapes.record("cap") : own;
    const double phase = moon.phase();
    return {distance, looks().list("moon_sizes").at(SystemGen::moon_class(moon)).real(),
            0.42 / (distance * std::sqrt(distance)) * (0.85 + 0.3 * fraction(phase * 3.1)), phase, 2 + 9 * fraction(phase * 5.7),
            colour_of(look.list("col")), look.record("surface")};
}

}


Text preset_name(const Record& entry) {
    Text by_class = looks().record("by_class").text(entry.text("class"), is_stellar(entry) ? "star" : "barren");
    return looks().record("by_id").text(entry.text("id"), by_class);
}

BodyPreset preset_for(const Record& entry) {
    const Text name = preset_name(entry), id = entry.text("id");
    Record look;
    apply(look, name, entry_temperature(entry, STAR_K));
    BodyPreset preset = read(look);
    preset.name = name;
    preset.id = id;
    preset.seed = double(hash_text(id) % 997) * 0.037;
    preset.host_k = looks().record("host_k").real(id, SUN_K);
    if (preset.kind == BodyPreset::Kind::Star && !preset.star.has("temp")) preset.star.set("temp", entry_temperature(entry, STAR_K));
    if (preset.solid()) preset.surface.set("seed", preset.seed);
    if (preset.solid() && !preset.rings) add_rings(preset);
    return preset;
}

// Distances keep the order of the orbits, and half of their proportions.
void attach_moons(BodyPreset& preset, const Bodies& bodies) {
    const std::vector<Body> moons = inner_moons(bodies);
    if (moons.empty()) return;

    const double nearest_free = std::max(preset.rings ? preset.rings.outer + 0.12 : 0, 1.75), span = 0.25 + 0.035 * double(moons.size());
    const double inner = orbit_of(moons.front()), outer = std::max(orbit_of(moons.back()), inner * 1.01);
    double farthest = 0;
    preset.moons.clear();
    for (size_t i = 0; i < moons.size(); ++i) {
        const double rank = double(i) / double(std::max<size_t>(moons.size() - 1, 1));
        const double orbit = steady::ln(orbit_of(moons[i]) / inner) / steady::ln(outer / inner);
        farthest = nearest_free + span * (rank + orbit) / 2;
        preset.moons.push_back(display_moon(moons[i], farthest));
    }
    if (preset.forward == 0) preset.forward = 20;
    preset.view_radius = std::max(preset.view_radius, (farthest + 0.1) / FRAME);
}

Bodies preview_moons(const BodyPreset& preset) {
    Body host{{"id", preset.id}, {"name", ""}};
    const PlanetClass kind = SystemGen::moon_planet_class(host);
    if (kind != PlanetClass::GasGiant && kind != PlanetClass::IceGiant) return {};

    host.set("radius_rel", kind == PlanetClass::GasGiant ? 9.5 : 4.2);
    return SystemGen::generate_moons(host, SystemGen::moon_rng(to_whole(preset.seed * 1000), {0, 0}));
}


// The usual fit to the colour of a glowing body, with its brightest channel at 1.
Colour blackbody(double t_k) {
    double t = clamp(t_k, 1000.0, 40000.0) / 100, red = 255, green = 0, blue = 255;
    if (t <= 66) {
        green = 99.4708025861 * steady::ln(t) - 161.1195681661;
        blue = t <= 19 ? 0 : 138.5177312231 * steady::ln(t - 10) - 305.0447927307;
    } else {
        red = 329.698727446 * steady::pow(t - 60, -0.1332047592);
        green = 288.1221695283 * steady::pow(t - 60, -0.0755148492);
    }
    for (double* channel : {&red, &green, &blue}) *channel = clamp(*channel, 0.0, 255.0);
    double most = std::max({red, green, blue});
    return {float(red / most), float(green / most), float(blue / most)};
}

Colour star_display_color(double t_k) {
    Colour glow = blackbody(t_k);
    double saturation = std::min(steady::pow(glow.saturation(), 0.7) * 1.35 + 0.04, 1.0);
    return Colour::hsv(glow.hue(), float(saturation), 1);
}

double entry_temperature(const Record& entry, double fallback) {
    Value given = entry.get("temperature_k");
    List range = given.list();
    if (range.missing()) return given.real(fallback);
    return range.size() >= 2 && range.at(0).real() > 0 ? std::sqrt(range.at(0).real() * range.at(1).real()) : fallback;
}

bool is_stellar(const Record& entry) {
    for (const List& list : {Data::stars(), Data::phenomena()})
        for (Record other : list)
            if (other.text("id") == entry.text("id")) return true;
    return false;
}

}
