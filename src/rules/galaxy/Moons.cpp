// Moons by the kind of their planet, and how rich each one is.
#include "rules/galaxy/SystemGen.h"

#include "rules/core/Data.h"

#include "base/catalogue.h"
#include "base/numbers.h"
#include "base/steady.h"
#include "base/text.h"

#include <algorithm>
#include <array>
#include <map>

namespace SystemGen {

namespace {

constexpr double OCEAN_MIN = 200 / EARTH_KM;           // radius that keeps an ocean under the ice, Earth radii
constexpr double ATMOS_MIN = 2000 / EARTH_KM;
constexpr double MOON_MIN = 0.0008;
constexpr double VOLCANIC_WITHIN = 8;                  // host radii
constexpr double CLOSEST = 2.5;
constexpr std::array ROMAN{"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};

struct Span { double low, high; };

struct MoonRule {
    int64_t fewest;
    List counts;                                       // weight of the fewest moons, of one more, and so on
    Span ratio;                                        // of the moon's radius to its planet's
    Span orbit;                                        // in radii of the planet
    std::vector<Weight> types;
};

const std::map<PlanetClass, MoonRule>& rules() {
    using enum PlanetClass;
    static const std::map<PlanetClass, MoonRule> by_class{
        {Rocky, {1, List::of(60, 28, 9, 3), {0.001, 0.01}, {2.5, 10}, {{"cap", 60}, {"rock", 40}}}},
        {Earthlike, {1, List::of(60, 25, 10, 4, 1), {0.1, 0.3}, {25, 60}, {{"rock", 60}, {"ice", 25}, {"cap", 15}}}},
        {SuperEarth,
         {1, List::of(25, 25, 20, 15, 10, 5), {0.02, 0.15}, {5, 40},
          {{"rock", 40}, {"ocean", 30}, {"ice", 20}, {"cap", 10}}}},
        {MiniNeptune,
         {1, List::of(10, 15, 20, 20, 15, 10, 6, 4), {0.02, 0.1}, {4, 30},
          {{"ice", 50}, {"ocean", 20}, {"rock", 20}, {"cap", 10}}}},
        {IceGiant,
         {4, List::of(2, 3, 3, 2, 2), {0.01, 0.05}, {3, 60}, {{"ice", 60}, {"cap", 20}, {"rock", 15}, {"ocean", 5}}}},
        {GasGiant,
         {8, List::of(3, 3, 4, 3, 2), {0.003, 0.04}, {3, 60},
          {{"ice", 45}, {"cap", 15}, {"rock", 15}, {"volc", 10}, {"ocean", 10}, {"atm", 5}}}},
        {HotJupiter, {1, List::of(60, 25, 10, 5), {0.001, 0.01}, {3, 8}, {{"volc", 40}, {"rock", 40}, {"cap", 20}}}},
        {Dwarf, {1, List::of(60, 25, 10, 5), {0.2, 0.6}, {10, 30}, {{"ice", 80}, {"cap", 20}}}}};
    return by_class;
}

const std::map<Text, Text> BODIES{{"cap", "m_captured"},          {"rock", "m_exomoon"},  {"ice", "m_icy_ocean"},
                                  {"ocean", "m_subsurface_ocean"}, {"volc", "m_volcanic"}, {"atm", "m_titan_like"}};

// Other bodies follow their family in the catalogue.
const std::map<Text, PlanetClass>& planet_classes() {
    using enum PlanetClass;
    static const std::map<Text, PlanetClass> by_id{
        {"b_rogue", None},            {"b_cold_jovian", GasGiant},      {"b_helium", GasGiant},     {"b_hot_jupiter", HotJupiter},
        {"b_puffy", HotJupiter},      {"b_earthlike", Earthlike},       {"b_ocean", Earthlike},     {"b_delta_ocean", Earthlike},
        {"b_eyeball", Earthlike},     {"b_super_earth", SuperEarth},    {"b_ice_giant", IceGiant},  {"b_mini_neptune", MiniNeptune},
        {"d_dwarf_planet", Dwarf}};
    return by_id;
}

bool is_giant(PlanetClass kind) { return kind == PlanetClass::GasGiant || kind == PlanetClass::IceGiant; }


double log_uniform(Span span, Random& rng) {
    if (span.high <= span.low) return span.low;
    return steady::exp(rng.real(steady::ln(span.low), steady::ln(span.high)));
}

std::vector<double> draw_orbits(int64_t count, Span span, Random& rng) {
    std::vector<double> orbits(static_cast<size_t>(count));
    for (double& orbit : orbits) orbit = log_uniform(span, rng);
    std::sort(orbits.begin(), orbits.end());

    double gap = 1.4 - 0.22 * clamp(double(count - 6) / 6, 0.0, 1.0);
    double least = CLOSEST;
    for (double& orbit : orbits) {
        orbit = std::max(orbit, least);
        least = gap * orbit;
    }
    return orbits;
}

Text draw_type(const MoonRule& rule, double orbit, double planet_radius, Random& rng) {
    std::vector<Weight> possible;
    for (const Weight& type : rule.types) {
        bool too_far = type.id == "volc" && orbit >= VOLCANIC_WITHIN;
        bool too_small = type.id == "atm" && planet_radius * rule.ratio.high < ATMOS_MIN;
        if (!too_far && !too_small) possible.push_back(type);
    }
    return weighted(possible, rng);
}

double draw_radius(const Text& type, Span ratio, double planet_radius, Random& rng) {
    if (type == "cap") return rng.real(5, 150) / EARTH_KM;
    if (type == "atm") ratio.low = std::max(ratio.low, ATMOS_MIN / planet_radius);
    return log_uniform(ratio, rng) * planet_radius;
}

Text moon_name(const Body& planet, size_t number) {
    return fmt("%s %s", planet.text("name", "?"), ROMAN[std::min(number, ROMAN.size() - 1)]);
}

}


Random moon_rng(int64_t seed, Place planet) { return Random(fmt("moons:%d:%s", seed, planet.key())); }

PlanetClass moon_planet_class(const Body& body) {
    if (!body.is_planet() || is_belt(body.id())) return PlanetClass::None;

    auto known = planet_classes().find(body.id());
    if (known != planet_classes().end()) return known->second;
    return Data::get_entry(body.id()).family() == Family::Terrestrial ? PlanetClass::Rocky : PlanetClass::None;
}

List generate_moons(const Body& planet, Random rng) {
    const PlanetClass kind = moon_planet_class(planet);
    auto found = rules().find(kind);
    if (found == rules().end()) return {};

    const MoonRule& rule = found->second;
    rng.real();   // the chance of no moons at all, which is none today
    int64_t count = rule.fewest + rng.weighted(rule.counts);
    double planet_radius = std::max(planet.radius(), 0.01);
    List moons;
    for (double orbit : draw_orbits(count, rule.orbit, rng)) {
        Text type = draw_type(rule, orbit, planet_radius, rng);
        double radius = draw_radius(type, rule.ratio, planet_radius, rng);
        if (type == "ocean" && radius < OCEAN_MIN) type = "ice";

        Body moon = new_body({BODIES.at(type), moon_name(planet, moons.size()), planet.orbit_au(),
                              snapped(std::max(radius, MOON_MIN), 0.0001), any_phase(rng), BodyKind::Moon});
        moon.set("moon_a", snapped(orbit, 0.01));
        moon.set("moon_type", type);
        if (type == "ocean") moon.set("ocean", true);
        if (is_giant(kind) && moon_class(moon) <= 2) moon.set("minor", true);
        moons.append(moon);
    }
    return moons;
}

int64_t moon_class(const Body& body) {
    if (!body.is_moon()) return 0;
    double radius = body.real("radius_rel");
    return radius < 0.05 ? 1 : radius < 0.12 ? 2 : radius < 0.22 ? 3 : radius < 0.45 ? 4 : 5;
}


// Captured rocks go first, small before large, from the planet with the most moons.
void trim_moons(std::vector<List>& moons, int64_t existing) {
    auto loss = [](const Body& moon) {
        return moon.real("radius_rel") + (moon.text("moon_type") == "cap" ? 0 : 100);
    };
    for (;;) {
        int64_t total = existing;
        size_t most = 0;
        for (const List& of_planet : moons) {
            total += int64_t(of_planet.size());
            most = std::max(most, of_planet.size());
        }
        if (total <= MAX_MOONS_PER_SYSTEM || most == 0) return;

        List* from = nullptr;
        int64_t least = 0;
        for (List& of_planet : moons) {
            if (of_planet.size() < most) continue;
            for (int64_t i = 0; i < int64_t(of_planet.size()); ++i) {
                if (from && loss(of_planet.at(i)) > loss(from->at(least))) continue;
                from = &of_planet;
                least = i;
            }
        }
        from->erase(least);
    }
}

List with_moons(const List& planets, int64_t seed, int64_t system, int64_t existing) {
    std::vector<List> moons;
    for (Record planet : planets)
        moons.push_back(generate_moons(planet, moon_rng(seed, {system, int64_t(moons.size())})));
    trim_moons(moons, existing);

    List bodies;
    for (int64_t i = 0; i < int64_t(planets.size()); ++i) {
        int64_t host = int64_t(bodies.size());
        bodies.append(planets.at(i));
        for (Record moon : moons[size_t(i)]) {
            moon.set("parent", host);
            bodies.append(moon);
        }
    }
    return bodies;
}


namespace {

// A body of the system that may have moons, and how many it has.
struct Host {
    Body body;
    int64_t index, number;                             // in the list, and among the planets
    int64_t moons = 0;
};

std::vector<Host> hosts_of(const Bodies& bodies) {
    std::vector<Host> hosts;
    for (int64_t i = 0; i < int64_t(bodies.size()); ++i)
        if (!bodies.at(i).is_moon()) hosts.push_back({bodies.at(i), i, int64_t(hosts.size())});
    for (Host& host : hosts)
        for (Body body : bodies) host.moons += body.is_moon() && body.parent() == host.index;
    return hosts;
}

// The moons that a host lacks: its largest ones stand for those that it has.
List missing_moons(const Host& host, int64_t seed, int64_t system) {
    List moons = generate_moons(host.body, moon_rng(seed, {system, host.number})), missing;
    if (host.moons >= MAX_MOONS_PER_PLANET) return missing;
    if (host.moons == 0) return moons;

    moons.sort([](const Body& a, const Body& b) { return a.radius() > b.radius(); });
    for (int64_t i = host.moons; i < int64_t(moons.size()); ++i) missing.append(moons.at(i));
    missing.sort([](const Body& a, const Body& b) { return a.moon_orbit() < b.moon_orbit(); });
    for (int64_t i = 0; i < int64_t(missing.size()); ++i)
        missing.at(i).record().set("name", moon_name(host.body, size_t(host.moons + i)));
    return missing;
}

void add_missing_moons(const StarSystem& system, int64_t seed, int64_t index, bool giants_only, size_t most_bodies) {
    Bodies bodies = system.bodies();
    std::vector<Host> hosts = hosts_of(bodies);
    std::vector<List> moons;
    int64_t existing = 0;
    for (const Host& host : hosts) {
        bool takes_part = !giants_only || is_giant(moon_planet_class(host.body));
        moons.push_back(takes_part ? missing_moons(host, seed, index) : List());
        existing += host.moons;
    }
    trim_moons(moons, existing);

    for (size_t i = 0; i < hosts.size(); ++i) {
        for (Record moon : moons[i]) {
            if (bodies.size() >= most_bodies) return;
            moon.set("parent", hosts[i].index);
            if (giants_only) moon.set("scanned", system.scanned());
            bodies.append(moon);
        }
    }
}

}


// The versions are stamped first, so that a system that gets no moons is not asked again.
void retro_fill_moons(StarSystem system, int64_t seed, int64_t index) {
    system.set("moons_v", MOONS_V);
    if (!system.has("landmark")) add_missing_moons(system, seed, index, false, SIZE_MAX);
}

void top_up_giant_moons(StarSystem system, int64_t seed, int64_t index) {
    system.set("giant_moons_v", GIANT_MOONS_V);
    if (system.has("landmark") || system.has("nx_site") || system.flag("home")) return;
    add_missing_moons(system, seed, index, true, size_t(MAX_BODIES));
}


Record moons_config() {
    static Catalogue file("data/moons_v6.json");
    return file();
}

List rich_tiers() { return moons_config().list("richness"); }

Richness moon_richness(int64_t seed, Place moon) {
    List weights;
    for (Record tier : rich_tiers()) weights.append(tier.real("weight", 1));
    if (weights.empty()) return Richness::Normal;
    return Richness(std::max<int64_t>(Random(fmt("rich:%d:%s", seed, moon.key())).weighted(weights), 0));
}

Text rich_id(Richness richness) { return word_of(richness); }

double rich_mult(Richness richness) { return rich_tiers().at(int64_t(richness)).record().real("mult", 1); }

}
