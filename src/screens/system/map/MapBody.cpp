#include "screens/system/map/MapBody.h"

#include "base/numbers.h"
#include "rules/body/looks.h"
#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/system/PlanetRenewLogic.h"
#include "rules/system/SystemLogic.h"

#include <algorithm>

namespace {

constexpr double SIZE_POWER = 0.95, GIANT_FROM = 2.5, GIANT_POWER = 0.9;   // giants grow more slowly
constexpr double SMALL_BODY = 1.6;
constexpr float RING_SHARE = 0.9f, LONGEST_TAIL = 2;

struct Warmth {
    double kelvin;
    Colour colour;
};
constexpr Warmth WARMTHS[] = {{2500, {1, 0.35f, 0.25f}},  {3500, {1, 0.52f, 0.28f}}, {4500, {1, 0.7f, 0.4f}},     {5500, {1, 0.82f, 0.38f}},
                              {6500, {1, 0.93f, 0.68f}}, {8000, {0.88f, 0.92f, 1}},  {15000, {0.65f, 0.78f, 1}}, {40000, {0.55f, 0.7f, 1}}};

float size_of(const Body& body) {
    double radius = std::max(body.radius(), 0.05), grown = EARTH_SIZE * std::pow(radius, SIZE_POWER);
    if (body.is_moon()) return float(clamp(grown, 1.3, 0.42 * EARTH_SIZE));

    const Family kind = Data::get_entry(body.id()).family();
    if (kind == Family::SmallBody) return float(SMALL_BODY);
    if (kind == Family::Dwarf) return float(clamp(grown, SMALL_BODY, 2.0));
    if (radius > GIANT_FROM) grown = EARTH_SIZE * std::pow(GIANT_FROM, SIZE_POWER) * std::pow(radius / GIANT_FROM, GIANT_POWER);
    return float(clamp(grown, 1.9, 60.0));
}

Colour moon_colour(const Text& type) {
    if (type == "volc") return Colour::hex(0xf0b45c);
    if (type == "atm") return Colour::hex(0xe0b050);
    if (type == "rock") return Colour::hex(0xc9b08a);
    if (type == "cap") return Colour::hex(0x9aa3ad);
    return Colour::hex(0xa8d8ff);
}

// The colour that sets the world apart: of its air, its seas, its clouds or its ground, at full brightness.
Colour glow_of(const Record& shader, bool gas) {
    const char* source = gas ? "band_a" : shader.real("lava") > 0 ? "lava_col" : shader.real("atm") > 0.3 ? "atm_col" : "col_mid";
    Colour colour = colour_of(shader.list(source));
    const float brightest = std::max(colour.value(), 0.05f);
    return {colour.r / brightest, colour.g / brightest, colour.b / brightest};
}

void heat(Record shader) {
    shader.set("emit", 0.85);
    shader.set("lava", 1.0);
    shader.set("atm_col", List::of(1.0, 0.5, 0.2));
}

// Nothing circles a moon.
int64_t host_of(const Body& body, const Bodies& bodies) {
    int64_t parent = body.parent();
    const Body host = bodies.at(parent);
    return host.missing() || host.parent() >= 0 ? -1 : parent;
}

// Moons without a distance of their own are spread by their rank.
double separation_of(const Body& body, const std::vector<MapBody>& before) {
    if (body.has("moon_a")) return body.moon_orbit();
    int64_t parent = body.parent();
    auto sisters = std::count_if(before.begin(), before.end(), [=](const MapBody& other) { return other.parent == parent; });
    return 3 * std::pow(1.5, double(sisters));
}

}


BodyLook look_of(const Body& body, int64_t index) {
    BodyLook look{PlanetStyle::style_for(PlanetRenewLogic::visual_id(body), SystemLogic::body_seed(body, index))};
    if (look.ring) {
        look.room = float(look.ring.outer);
        look.rings = RING_SHARE * look.room;
    }
    if (look.tail) look.room = std::max(look.room, std::min(look.extent, LONGEST_TAIL));
    if (PlanetRenewLogic::renew_of(body).is_hot()) heat(look.shader);
    look.glow = glow_of(look.shader, look.gas);
    return look;
}

std::vector<MapBody> map_bodies(const Bodies& bodies) {
    std::vector<MapBody> all;
    for (Body record : bodies) {
        MapBody body;
        body.record = record;
        body.known = record.scanned();
        body.look = look_of(record, int64_t(all.size()));
        body.parent = host_of(record, bodies);
        body.moon = record.is_moon() && body.parent >= 0;
        body.belt = record.is_belt() || body.look.belt;
        body.outer_belt = record.id() == "s_kuiper";
        body.shares_orbit = record.flag("co_orbit");
        body.au = record.orbit_au();
        body.phase = body.dot_angle = record.phase();
        body.size = size_of(record);
        if (body.parent >= 0) body.separation = separation_of(record, all);
        if (body.moon) {
            body.moon_class = SystemGen::moon_class(record);
            body.moon_colour = moon_colour(record.text("moon_type"));
        }
        all.push_back(std::move(body));
    }
    return all;
}


Colour star_colour(double kelvin) {
    if (kelvin <= WARMTHS[0].kelvin) return WARMTHS[0].colour;
    for (size_t i = 1; i < std::size(WARMTHS); ++i) {
        const Warmth &below = WARMTHS[i - 1], &above = WARMTHS[i];
        if (kelvin <= above.kelvin) return below.colour.mix(above.colour, float(inverse_lerp(below.kelvin, above.kelvin, kelvin)));
    }
    return std::end(WARMTHS)[-1].colour;
}

Colour star_colour(const Star& star) { return star_colour(star.kelvin()); }

float star_size(const Star& star) {
    const StarKind kind = star.kind();
    if (kind == StarKind::BlackHole) return 27.6f;
    if (star.is_neutron()) return 6.9f;
    if (kind == StarKind::WhiteDwarf) return EARTH_SIZE;
    if (kind == StarKind::BrownDwarf) return 3.2f * EARTH_SIZE;
    return float(clamp(100 * std::pow(std::max(star.radius(), 0.05), 0.3), 63.94, 105.8));
}
