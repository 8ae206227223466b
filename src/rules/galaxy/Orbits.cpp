#include "rules/galaxy/Orbits.h"

#include "rules/core/Data.h"
#include "rules/galaxy/SystemGen.h"

#include "base/numbers.h"
#include "base/steady.h"
#include "base/terms.h"

#include <algorithm>
#include <map>

namespace SystemGen {

namespace {

struct OrbitZone { double bound; std::vector<Weight> worlds; };     // up to this orbit / √luminosity

const std::vector<OrbitZone> ZONES{
    {0.45,
     {{"b_lava", 3}, {"b_hot_jupiter", 2}, {"b_chthonian", 5}, {"b_iron", 2}, {"b_carbon", 2}, {"b_puffy", 1},
      {"b_venus", 1.5}, {"b_desert", 1}, {"b_sub_earth", 0.5}, {"b_mini_neptune", 0.8}, {"b_ice_giant", 0.4}}},
    {0.8,
     {{"b_venus", 2}, {"b_desert", 2.5}, {"b_lava", 1}, {"b_silicate", 1.5}, {"b_super_earth", 1}, {"b_mars", 0.5},
      {"b_iron", 0.5}, {"b_hot_jupiter", 0.5}, {"b_eyeball", 1}, {"b_mini_neptune", 0.4}}},
    {1.8,
     {{"b_earthlike", 3}, {"b_ocean", 3}, {"b_delta_ocean", 1}, {"b_silicate", 1.5}, {"b_desert", 1},
      {"b_super_earth", 1}, {"b_mars", 1}, {"b_eyeball", 1}, {"b_venus", 0.4}, {"b_mini_neptune", 0.3}}},
    {4.5,
     {{"b_mars", 1.5}, {"b_ice", 1.5}, {"b_iron_frost", 1}, {"b_snowball", 2}, {"b_silicate", 0.5},
      {"b_super_earth", 0.5}, {"b_cold_jovian", 1.5}, {"b_ice_giant", 1}, {"b_mini_neptune", 1},
      {"d_dwarf_planet", 1}, {"b_sub_earth", 1}}},
    {1000000000,
     {{"b_ice", 1}, {"b_ice_giant", 2}, {"b_cold_jovian", 2}, {"b_snowball", 1}, {"b_sub_earth", 1},
      {"d_dwarf_planet", 2}, {"b_mini_neptune", 1}}}};

}


const std::vector<Weight>& worlds_at(double scaled_orbit) {
    return std::find_if(ZONES.begin(), ZONES.end() - 1, [=](const OrbitZone& zone) { return zone.bound > scaled_orbit; })->worlds;
}

Text draw_world(double scaled_orbit, Random& rng, const std::function<double(const Text&)>& favour) {
    std::vector<Weight> pool;
    for (const auto& [id, weight] : worlds_at(scaled_orbit))
        pool.push_back({id, Data::get_entry(id).rarity() * weight * favour(id)});
    Text drawn = weighted(pool, rng);
    return drawn.empty() ? Text("b_silicate") : drawn;
}

}


namespace {

using SystemGen::A_MAX, SystemGen::A_MIN, SystemGen::MAX_PLANETS;

constexpr double CROWDING = 1.35;                      // least step from one orbit to the next
constexpr double BELT_FROM = 1.5, KUIPER_FROM = 4;     // orbits / √luminosity

using Distances = std::vector<double>;
using Ids = std::vector<Text>;

double root_light(const Star& star) { return std::sqrt(star.light()); }


Distances spread(int64_t count, double from, double to, Random& rng) {
    to = std::max(to, 1.6 * from);
    int64_t room = to_whole(steady::ln(to / from) / steady::ln(1.25)) + 1;
    Distances orbits(size_t(clamp<int64_t>(std::min(count, room), 2, MAX_PLANETS)));
    for (double& orbit : orbits) orbit = rng.real();
    std::sort(orbits.begin(), orbits.end());

    for (size_t i = 0; i < orbits.size(); ++i) {
        orbits[i] = from * steady::pow(to / from, orbits[i]);
        if (i > 0) orbits[i] = std::max(orbits[i], CROWDING * orbits[i - 1]);
    }
    if (double last = orbits.back(); last > to) {
        double squeeze = steady::ln(to / from) / steady::ln(last / from);
        for (double& orbit : orbits) orbit = from * steady::pow(orbit / from, squeeze);
    }
    for (double& orbit : orbits) orbit = clamp(snapped(orbit, 0.001), A_MIN, A_MAX);
    return orbits;
}

// By how common each is.
Text pick_among(const Ids& ids, Random& rng) {
    std::vector<Weight> pool;
    for (const Text& id : ids) pool.push_back({id, Data::get_entry(id).rarity()});
    Text picked = weighted(pool, rng);
    return picked.empty() ? Text("b_iron") : picked;
}

std::vector<Orbit> around_hole(Random& rng) {
    Distances orbits = spread(rng.chance(0.35) ? 3 : 2, 0.5, 40, rng);
    Ids bodies{"s_belt_c", Ids{"s_comet", "s_asteroid_s", "s_kuiper"}[size_t(rng.whole(0, 2))], "b_rogue"};
    std::vector<Orbit> all;
    for (size_t i = 0; i < orbits.size(); ++i) all.push_back({orbits[i], bodies[i]});
    return all;
}

// What is left of a star has few worlds: perhaps one or two of its own kind, and rubble.
struct Remnant {
    int64_t fewest, most;
    double from, to;
    const char* own;
    double first, second;                              // chances of its own kind on the first two orbits
    Ids rubble;
};

const Remnant& remnant(StarKind kind) {
    static const Ids RUBBLE{"b_iron", "b_chthonian", "s_asteroid_m", "s_belt_c", "b_sub_earth", "s_asteroid_s"};
    static const std::map<StarKind, Remnant> ALL{
        {StarKind::Vantor, {3, 5, 0.15, 2.5, "c_vantor_planet", 0.8, 0.35, RUBBLE}},
        {StarKind::Neutron, {3, 4, 0.15, 6, "c_vantor_planet", 0.25, 0, RUBBLE}},
        {StarKind::WhiteDwarf, {3, 6, 0.05, 12, "c_wd_planet", 0.7, 0.25,
                                {"s_belt_c", "b_iron", "b_chthonian", "s_asteroid_m", "s_asteroid_s", "b_sub_earth", "b_ice"}}}};
    return ALL.at(kind);
}

std::vector<Orbit> around_remnant(const Remnant& star, Random& rng) {
    std::vector<Orbit> all;
    for (double au : spread(rng.whole(star.fewest, star.most), star.from, star.to, rng)) {
        double own = all.empty() ? star.first : all.size() == 1 ? star.second : 0;
        bool is_own = own > 0 && rng.chance(own);
        all.push_back({au, is_own ? Text(star.own) : pick_among(star.rubble, rng)});
    }
    return all;
}


Distances around_star(const Star& star, Random& rng) {
    const Text id = star.id();
    const StarKind kind = star.kind();
    double root = root_light(star);
    if (kind == StarKind::BrownDwarf) return spread(rng.whole(3, 5), 0.05, 1.5, rng);
    if (kind == StarKind::Giant) return spread(rng.whole(4, 9), clamp(0.3 * root, 0.5, 12.0), A_MAX, rng);

    double from = clamp(0.12 * root, 0.05, 12.0);
    if (id == "star_m") {
        double to = rng.chance(0.25) ? 25 : 3;
        return spread(rng.whole(4, 8), from, to, rng);
    }
    return spread(rng.whole(id == "star_g" || id == "star_f" ? 6 : 4, 9), from, A_MAX, rng);
}

// How the light of a star favours a kind of world.
double favour(const Star& star, const Text& body) {
    Text id = star.id();
    if (id == "star_m" || star.kind() == StarKind::BrownDwarf)
        return body == "b_eyeball" ? 4 : Data::get_entry(body).family() == Family::GasGiant ? 0.5 : 1;

    bool fierce = is_one_of(id, {"star_o", "star_b", "star_a", "giant_blue", "cataclysmic_variable", "wolf_rayet"});
    return fierce && is_one_of(body, {"b_desert", "b_lava"}) ? 4 : 1;
}

template <class Wanted> void turn_one(std::vector<Orbit>& orbits, const Text& into, Random& rng, Wanted wanted) {
    std::vector<Orbit*> candidates;
    for (Orbit& orbit : orbits)
        if (wanted(orbit)) candidates.push_back(&orbit);
    if (!candidates.empty()) candidates[size_t(rng.whole(0, int64_t(candidates.size()) - 1))]->body = into;
}

void place_special(std::vector<Orbit>& orbits, const Star& star, Random& rng) {
    double root = root_light(star);
    if (rng.chance(0.55))
        turn_one(orbits, "s_belt_c", rng, [&](const Orbit& orbit) { return orbit.au / root >= BELT_FROM; });

    Orbit& outermost = orbits.back();
    if (orbits.size() >= 4 && rng.chance(0.3) && outermost.au / root >= KUIPER_FROM &&
        !SystemGen::is_belt(outermost.body))
        outermost.body = "s_kuiper";

    if (Data::get_entry(star.id()).family() == Family::Multiple && rng.chance(0.35))
        turn_one(orbits, "c_circumbinary", rng, [](const Orbit& orbit) { return !SystemGen::is_belt(orbit.body); });
}

}


std::vector<Orbit> draw_orbits(const Star& star, Random& rng) {
    StarKind kind = star.kind();
    if (kind == StarKind::BlackHole) return around_hole(rng);
    if (star.is_neutron() || kind == StarKind::WhiteDwarf) return around_remnant(remnant(kind), rng);

    std::vector<Orbit> orbits;
    const double root = std::sqrt(std::max(star.light(), 0.0001));
    for (double au : around_star(star, rng))
        orbits.push_back({au, SystemGen::draw_world(au / root, rng, [&](const Text& body) { return favour(star, body); })});
    place_special(orbits, star, rng);
    return orbits;
}
