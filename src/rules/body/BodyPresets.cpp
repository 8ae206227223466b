#include "rules/body/BodyPresets.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/steady.h"
#include "rules/body/PlanetStyle.h"
#include "rules/body/looks.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"

#include <algorithm>

namespace BodyPresets {

namespace {

constexpr double STAR_K = 10000;                       // of a star whose temperature nobody knows
constexpr size_t MOST_MOONS = 12;
constexpr double NEAREST_ORBIT = 2.5, FRAME = 1.2;     // a moon's orbit; how much of its distance the camera keeps free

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

void add_rings(Record look) {
    Record spec = PlanetStyle::ring_spec(look.text("id"));
    if (spec.empty()) return;

    double outer = spec.real("r_out");
    look.set("rings", Record{{"r_in", spec.real("r_in")}, {"r_out", outer}, {"col_a", spec.list("col_a")},
                             {"col_b", spec.list("col_b")}, {"opacity", std::max(spec.real("alpha"), 0.55)}});
    look.set("tilt_x", 22.0 + double(to_whole(look.real("seed") * 100) % 7));
    look.set("tilt", -5.0);

    double free = outer + 0.3;                         // moons keep outside
    for (Record moon : look.list("moons")) {
        moon.set("dist", std::max(moon.real("dist"), free));
        free += 0.4;
    }
    look.set("view_radius", std::max(outer * 0.86, free / FRAME));
}

double fraction(double v) { return v - std::floor(v); }

std::vector<Record> inner_moons(const List& bodies) {
    std::vector<Record> moons;
    for (Record body : bodies)
        if (!body.missing() && body.text("kind", "moon") == "moon") moons.push_back(body);
    std::stable_sort(moons.begin(), moons.end(),
                     [](const Record& a, const Record& b) { return a.real("moon_a", 3) < b.real("moon_a", 3); });
    if (moons.size() > MOST_MOONS) moons.resize(MOST_MOONS);
    return moons;
}

Record display_moon(const Body& moon, double dist, double phase) {
    int64_t size = moon.has("radius_rel") ? clamp<int64_t>(SystemGen::moon_class(moon), 1, 5) : 2;
    Record shapes = looks().record("moon_looks"), look = shapes.record(moon.text("moon_type"));
    Record shown = (look.missing() ? shapes.record("cap") : look).copy();
    shown.set("dist", dist);
    shown.set("size", looks().list("moon_sizes").at(size).real());
    shown.set("speed", 0.42 / (dist * std::sqrt(dist)) * (0.85 + 0.3 * fraction(phase * 3.1)));
    shown.set("phase", phase);
    shown.set("incl", 2 + 9 * fraction(phase * 5.7));
    return shown;
}

}


Text preset_name(const Record& entry) {
    Text by_class = looks().record("by_class").text(entry.text("class"), is_stellar(entry) ? "star" : "barren");
    return looks().record("by_id").text(entry.text("id"), by_class);
}

Record preset_for(const Record& entry) {
    Text name = preset_name(entry), id = entry.text("id");
    double seed = double(hash_text(id) % 997) * 0.037;
    Record look;
    apply(look, name, entry_temperature(entry, STAR_K));
    look.set("preset", name);
    look.set("id", id);
    look.set("seed", seed);
    look.set("host_temp", looks().record("host_k").real(id, SUN_K));

    Text kind = look.text("kind");
    if (kind == KIND_STAR && !look.record("star").has("temp"))
        look.record("star").set("temp", entry_temperature(entry, STAR_K));
    if (kind == KIND_ROCKY || kind == KIND_GAS) {
        look.record("surface").set("seed", seed);
        if (look.record("rings").empty()) add_rings(look);
    }
    return look;
}

// Distances keep the order of the orbits, and half of their proportions.
void attach_moons(Record preset, const List& bodies) {
    std::vector<Record> moons = inner_moons(bodies);
    if (moons.empty()) return;

    Record rings = preset.record("rings");
    double nearest_free = std::max(rings.empty() ? 0 : rings.real("r_out") + 0.12, 1.75),
           span = 0.25 + 0.035 * double(moons.size());
    double inner = std::max(moons.front().real("moon_a", 3), NEAREST_ORBIT);
    double outer = std::max(moons.back().real("moon_a", 3), inner * 1.01);
    List shown;
    double farthest = 0;
    for (size_t i = 0; i < moons.size(); ++i) {
        double rank = double(i) / double(std::max<size_t>(moons.size() - 1, 1));
        double orbit =
            steady::ln(std::max(moons[i].real("moon_a", 3), NEAREST_ORBIT) / inner) / steady::ln(outer / inner);
        farthest = nearest_free + span * (rank + orbit) / 2;
        shown.append(display_moon(moons[i], farthest, moons[i].real("phase", double(i))));
    }
    preset.set("moons", shown);
    if (!preset.has("tilt_x")) preset.set("tilt_x", 20.0);
    preset.set("view_radius", std::max(preset.real("view_radius"), (farthest + 0.1) / FRAME));
}

List preview_moons(const Record& preset) {
    Body host{{"id", preset.text("id")}, {"name", ""}};
    const Text host_class = SystemGen::moon_planet_class(host);
    if (host_class != "gas_giant" && host_class != "ice_giant") return {};

    host.set("radius_rel", host_class == "gas_giant" ? 9.5 : 4.2);
    return SystemGen::generate_moons(host, SystemGen::moon_rng(to_whole(preset.real("seed") * 1000), {0, 0}));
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
