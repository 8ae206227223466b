// The physics of a body as a report gives it: worked out from its orbit, its size and its star.
#include "rules/system/OrbitalSurvey.h"

#include "rules/core/Data.h"
#include "rules/core/Sim.h"
#include "rules/fleet/FleetLogic.h"
#include "rules/galaxy/SystemGen.h"

#include "base/numbers.h"
#include "base/random.h"
#include "base/text.h"

#include <algorithm>
#include <map>

namespace OrbitalSurvey {

namespace {

constexpr double ANY_HEAT = 100000;
constexpr double EARTH_K = 278.6;                      // of a dark ball on the Earth's orbit
constexpr double LOCKED_WITHIN_AU = 0.06;

const std::map<Text, Atmosphere>& air_of_worlds() {
    static const std::map<Text, Atmosphere> ALL{
        {"b_iron", {"none", {}}},
        {"b_machine", {"none", {}}},
        {"b_chthonian", {"none", {}}},
        {"b_diamond", {"none", {}}},
        {"c_vantor_planet", {"none", {}}},
        {"c_wd_planet", {"none", {}}},
        {"b_carbon", {"thin", List::of("CO", "CH₄")}},
        {"b_silicate", {"thin", List::of("CO₂", "N₂")}},
        {"b_lava", {"thin", List::of("SiO", "Na", "O₂")}},
        {"b_desert", {"thin", List::of("CO₂", "N₂", "Ar")}},
        {"b_ocean", {"thick", List::of("N₂", "H₂O", "CO₂")}},
        {"b_ice", {"trace", List::of("N₂", "CH₄")}},
        {"b_snowball", {"thin", List::of("N₂", "CO₂")}},
        {"b_eyeball", {"normal", List::of("N₂", "CO₂", "H₂O")}},
        {"b_super_earth", {"thick", List::of("N₂", "CO₂", "H₂")}},
        {"b_sub_earth", {"thin", List::of("CO₂", "N₂")}},
        {"b_rogue", {"thick", List::of("H₂", "He")}},
        {"b_earthlike", {"normal", List::of("N₂", "O₂", "Ar", "H₂O")}},
        {"b_venus", {"crushing", List::of("CO₂", "N₂", "SO₂")}},
        {"b_mars", {"thin", List::of("CO₂", "N₂", "Ar")}},
        {"c_circumbinary", {"normal", List::of("N₂", "CO₂")}},
        {"b_hot_jupiter", {"envelope", List::of("H₂", "He", "Na", "K")}},
        {"b_puffy", {"envelope", List::of("H₂", "He")}},
        {"b_cold_jovian", {"envelope", List::of("H₂", "He", "NH₃")}},
        {"b_ice_giant", {"envelope", List::of("H₂", "He", "CH₄")}},
        {"b_mini_neptune", {"envelope", List::of("H₂", "He", "H₂O")}},
        {"b_helium", {"envelope", List::of("He", "H₂")}},
        {"m_icy_ocean", {"trace", List::of("O₂")}},
        {"m_volcanic", {"thin", List::of("SO₂")}},
        {"m_captured", {"trace", List::of("N₂", "CH₄")}},
        {"m_titan_like", {"thick", List::of("N₂", "CH₄")}},
        {"m_exomoon", {"normal", List::of("N₂", "CO₂")}},
        {"d_dwarf_planet", {"trace", List::of("N₂", "CH₄", "CO")}}};
    return ALL;
}

Atmosphere air_of(Family family) {
    if (family == Family::GasGiant) return {"envelope", List::of("H₂", "He")};
    if (family == Family::SmallBody || family == Family::Structure) return {"none", {}};
    return {"thin", List::of("CO₂")};
}

Data::Entry entry_of(Place at) { return Data::get_entry(SystemGen::body(at).id()); }

Star star_of(int64_t system) { return SystemGen::ensure(system).star(); }

}


double radius_rel(Place at) { return std::max(SystemGen::body(at).radius(), 0.01); }

double mass(Place at) { return FleetLogic::body_mass(SystemGen::body(at)); }

double gravity(Place at) {
    double radius = radius_rel(at);
    return mass(at) / (radius * radius);
}

double temperature_k(Place at) {
    List range = entry_of(at).kelvins();
    double low = range.size() < 2 ? 0 : range.at(0).real(), high = range.size() < 2 ? ANY_HEAT : range.at(1).real();
    double light = star_of(at.system).light(), au = std::max(SystemGen::body(at).orbit_au(), 0.01);
    double heat = light <= 0 || high >= ANY_HEAT ? std::sqrt(std::max(low, 1.0) * std::max(high, 1.0))
                                                 : EARTH_K * std::sqrt(std::sqrt(light)) / std::sqrt(au);
    return nearest(clamp(heat, low, high));
}

double year_days(Place at) {
    double au = std::max(SystemGen::body(at).orbit_au(), 0.01), star = star_of(at.system).mass();
    return std::sqrt(au * au * au / (star > 0 ? star : 1)) * 365.25;
}

bool tidally_locked(Place at) {
    Body body = SystemGen::body(at);
    return body.is_moon() || body.orbit_au() < LOCKED_WITHIN_AU || entry_of(at).hazards().has("tidal_locking");
}

double day_hours(Place at) {
    if (tidally_locked(at)) return year_days(at) * 24;

    double u = Random(fmt("orbsurvey:day:%d:%d:%d", Sim::seed(), at.system, at.body)).real();
    const Family type = entry_of(at).family();
    if (type == Family::GasGiant) return snapped(8 + 12 * u, 0.1);
    return snapped(type == Family::Dwarf || type == Family::SmallBody ? 3 + 11 * u : 14 + 46 * u, 0.1);
}

Atmosphere atmosphere(Place at) {
    const Data::Entry entry = entry_of(at);
    auto known = air_of_worlds().find(entry.id());
    return known != air_of_worlds().end() ? known->second : air_of(entry.family());
}

bool has_atmosphere(Place at) { return atmosphere(at).pressure != "none"; }

}
