// What a star is like: heat, mass, size, light, and where water stays liquid around it.
#include "rules/galaxy/SystemGen.h"

#include "rules/core/Data.h"

#include "base/numbers.h"
#include "base/steady.h"

#include <map>

namespace SystemGen {

namespace {

constexpr double SUN_K = 5778, UNKNOWN_K = 5200;

double within(const List& range, double u, double otherwise) {
    return range.size() < 2 ? otherwise : lerp(range.at(0).real(), range.at(1).real(), u);
}

double mass_within(const List& range, double u) {
    double low = range.at(0).real(), high = range.at(1).real();
    if (low <= 0 || high <= 0) return within(range, u, 1);
    return steady::exp(lerp(steady::ln(low), steady::ln(high), u));
}

double radius_of(const Text& id, double mass, double u) {
    const Family type = Data::get_entry(id).family();
    if (type == Family::MainSequence || type == Family::Multiple || type == Family::Forming || type == Family::Hypothetical)
        return clamp(steady::pow(mass, 0.8), 0.1, 12.0);
    if (type == Family::Evolved) return id == "supergiant_red" || id == "hypergiant" ? 200 + 300 * u : 15 + 45 * u;
    if (type == Family::BrownDwarf) return 0.1;
    if (type == Family::Compact) return 0.01;
    return type == Family::BlackHole || type == Family::ActiveGalaxy ? 0 : 1;
}

}


// One draw places both heat and mass, so that the hot ends of their ranges are the heavy ones.
Star make_star(const Text& id, Random& rng) {
    Data::Entry entry = Data::get_entry(id);
    double u = rng.real();
    double heat = within(entry.kelvins(), u, UNKNOWN_K), mass = mass_within(entry.list("mass_solar"), u);
    double radius = radius_of(id, mass, u), relative = heat / SUN_K;
    double light = clamp(relative * relative * relative * relative * radius * radius, 1e-6, 1e7);
    return {{"id", id},
            {"kind", word_of(star_kind(id))},
            {"temp_k", snapped(heat, 1)},
            {"radius", snapped(radius, 0.001)},
            {"mass", snapped(mass, 0.001)},
            {"lum", snapped(light, 1e-6)}};
}

StarKind star_kind(const Text& id) {
    const Family type = Data::get_entry(id).family();
    if (type == Family::BlackHole || type == Family::ActiveGalaxy) return StarKind::BlackHole;
    if (id == "vantor" || id == "millisecond_vantor") return StarKind::Vantor;
    if (id == "neutron_star" || id == "magnetar" || id == "quark_star") return StarKind::Neutron;
    if (id == "white_dwarf") return StarKind::WhiteDwarf;
    if (type == Family::BrownDwarf) return StarKind::BrownDwarf;
    return type == Family::Evolved ? StarKind::Giant : StarKind::Ordinary;
}

HabitableZone hz_of(const Star& star) {
    static const std::map<Text, HabitableZone> WITHOUT_LIGHT{
        {"star_m", {0.1, 0.2}}, {"star_k", {0.4, 0.8}}, {"star_g", {0.9, 1.5}}, {"star_f", {1.5, 2.5}}};
    auto usual = WITHOUT_LIGHT.find(star.id());
    if (usual == WITHOUT_LIGHT.end()) return {};

    double light = star.real("lum");
    return light > 0 ? HabitableZone{std::sqrt(light / 1.1), std::sqrt(light / 0.53)} : usual->second;
}

}
