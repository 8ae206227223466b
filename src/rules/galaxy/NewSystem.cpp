// One system from its seed: the star first, then the orbits and their worlds, then what each world is like.
#include "rules/galaxy/SystemGen.h"

#include "rules/core/Data.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/Orbits.h"

#include "base/numbers.h"
#include "base/text.h"

#include <algorithm>
#include <map>

namespace SystemGen {

namespace {

constexpr std::string_view LETTERS = "bcdefghijklm";

struct Span { double low, high; };

const std::map<Text, Span> RADII{
    {"b_super_earth", {1.4, 2.2}},   {"b_sub_earth", {0.3, 0.6}},  {"b_chthonian", {0.4, 0.8}},
    {"b_hot_jupiter", {9, 12}},      {"b_puffy", {10, 14}},        {"b_cold_jovian", {8, 11}},
    {"b_ice_giant", {3.5, 5}},       {"b_mini_neptune", {2, 3.5}}, {"b_helium", {8, 10}},
    {"c_vantor_planet", {0.3, 0.9}}, {"c_wd_planet", {0.4, 1}},    {"b_rogue", {1, 6}}};

const std::map<Family, Span> USUAL_RADII{
    {Family::GasGiant, {3, 10}},      {Family::Moon, {0.15, 0.45}},     {Family::Dwarf, {0.15, 0.3}},
    {Family::SmallBody, {0.05, 0.2}}, {Family::FreeFloating, {1, 6}}};

Span radius_span(const Text& id) {
    if (auto own = RADII.find(id); own != RADII.end()) return own->second;
    auto usual = USUAL_RADII.find(Data::get_entry(id).family());
    return usual != USUAL_RADII.end() ? usual->second : Span{0.5, 1.4};
}


BodyKind usual_kind(const Text& id) { return is_belt(id) ? BodyKind::Belt : BodyKind::Planet; }

List draw_planets(const Star& star, const Text& system, Random& rng) {
    List planets;
    for (const Orbit& orbit : draw_orbits(star, rng))
        planets.append(new_body({orbit.body, planet_name(system, planets.size()), orbit.au, radius_for(rng, orbit.body),
                                 any_phase(rng), usual_kind(orbit.body)}));
    return planets;
}


double landmark_orbit(const Record& entry, const Star& star) {
    HabitableZone zone = hz_of(star);
    double au = entry.flag("hz") && zone.outer > 0 ? (zone.inner + zone.outer) / 2 : entry.real("orbit_au", 1);
    return clamp(au, 0.01, A_MAX);
}

// Made by hand, and always the same but for where each body stands today.
List landmark_bodies(const List& entries, const Star& star, const Text& system, Random& rng) {
    List bodies;
    for (Body entry : entries) {
        if (int64_t(bodies.size()) == MAX_BODIES) break;
        const Text name = entry.text("name", planet_name(system, bodies.size()));
        Body body = new_body({entry.id(), name, landmark_orbit(entry, star), entry.radius(), any_phase(rng),
                              named(entry.text("kind"), usual_kind(entry.id())), entry.parent()});
        if (entry.flag("name_belt")) body.set("name_base", entry.name());
        for (const char* optional : {"name_key", "special", "texture_id"})
            if (entry.has(optional)) body.set(optional, entry.get(optional));
        bodies.append(body);
    }
    return bodies;
}

}


Body new_body(const NewBody& made) {
    return {{"id", made.id},
            {"name", made.name},
            {"orbit_au", made.orbit_au},
            {"radius_rel", made.radius},
            {"scanned", false},
            {"phase", made.phase},
            {"kind", word_of(made.kind)},
            {"parent", made.parent}};
}

double any_phase(Random& rng) { return snapped(TAU * rng.real(), 0.001); }

Text planet_name(const Text& system, size_t orbit) {
    return fmt("%s %s", system, LETTERS.substr(std::min(orbit, LETTERS.size() - 1), 1));
}

bool is_belt(const Text& id) { return id == "s_belt_c" || id == "s_kuiper"; }

double radius_for(Random& rng, const Text& id) {
    if (is_belt(id)) return 1;
    Span span = radius_span(id);
    return snapped(rng.real(span.low, span.high), 0.01);
}

Random system_rng(int64_t seed, int64_t index, int64_t salt) {
    uint64_t mixed = uint64_t(seed) * 1000003 + uint64_t(index) * 7919 + 40503 + uint64_t(salt);
    return Random(int64_t(mixed & 2147483647));
}


// The star is always the first draw, so that it can be made again alone.
StarSystem generate(int64_t seed, int64_t index, const Text& star_id, const Text& name, const Text& landmark_id) {
    Random rng = system_rng(seed, index);
    Star star = make_star(star_id, rng);
    const GalaxyGen::Landmark& by_hand = GalaxyGen::landmark(landmark_id);
    Record system{{"name", name}, {"star_id", star_id}, {"star", star}};
    if (by_hand.id.empty()) {
        system.set("bodies", with_moons(draw_planets(star, name, rng), seed, index));
        system.set("gen_v", GEN_V);
    } else {
        system.set("bodies", landmark_bodies(by_hand.bodies, star, name, rng));
        system.set("landmark", landmark_id);
    }
    system.set("scanned", false);
    system.set("moons_v", MOONS_V);
    system.set("giant_moons_v", GIANT_MOONS_V);
    return system;
}

}
