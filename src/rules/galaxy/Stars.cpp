// What a star is like: heat, mass, size, light, and where water stays liquid around it.
#include "rules/galaxy/SystemGen.h"

#include "rules/core/Data.h"

#include "base/numbers.h"
#include "base/steady.h"

#include <map>

namespace SystemGen {

namespace {

constexpr double SUN_K = 5778, UNKNOWN_K = 5200;

Text class_of(const Text& id) { return Data::get_entry(id).text("class"); }

double within(const List& range, double u, double otherwise) {
    return range.size() < 2 ? otherwise : lerp(range.at(0).real(), range.at(1).real(), u);
}

double mass_within(const List& range, double u) {
    double low = range.at(0).real(), high = range.at(1).real();
    if (low <= 0 || high <= 0) return within(range, u, 1);
    return steady::exp(lerp(steady::ln(low), steady::ln(high), u));
}

double radius_of(const Text& id, double mass, double u) {
    Text type = class_of(id);
    if (type == "main_sequence" || type == "multiple" || type == "forming" || type == "hypothetical")
        return clamp(steady::pow(mass, 0.8), 0.1, 12.0);
    if (type == "evolved") return id == "supergiant_red" || id == "hypergiant" ? 200 + 300 * u : 15 + 45 * u;
    if (type == "brown_dwarf") return 0.1;
    if (type == "compact") return 0.01;
    return type == "black_hole" || type == "active_galaxy" ? 0 : 1;
}

}


// One draw places both heat and mass, so that the hot ends of their ranges are the heavy ones.
Record make_star(const Text& id, Random& rng) {
    Record entry = Data::get_entry(id);
    double u = rng.real();
    double heat = within(entry.list("temperature_k"), u, UNKNOWN_K), mass = mass_within(entry.list("mass_solar"), u);
    double radius = radius_of(id, mass, u), relative = heat / SUN_K;
    double light = clamp(relative * relative * relative * relative * radius * radius, 1e-6, 1e7);
    return {{"id", id},
            {"kind", star_kind(id)},
            {"temp_k", snapped(heat, 1)},
            {"radius", snapped(radius, 0.001)},
            {"mass", snapped(mass, 0.001)},
            {"lum", snapped(light, 1e-6)}};
}

Text star_kind(const Text& id) {
    Text type = class_of(id);
    if (type == "black_hole" || type == "active_galaxy") return "hole";
    if (id == "vantor" || id == "millisecond_vantor") return "vantor";
    if (id == "neutron_star" || id == "magnetar" || id == "quark_star") return "neutron";
    if (id == "white_dwarf") return "wd";
    if (type == "brown_dwarf") return "brown";
    return type == "evolved" ? "giant" : "star";
}

HabitableZone hz_of(const Record& star) {
    static const std::map<Text, HabitableZone> WITHOUT_LIGHT{
        {"star_m", {0.1, 0.2}}, {"star_k", {0.4, 0.8}}, {"star_g", {0.9, 1.5}}, {"star_f", {1.5, 2.5}}};
    auto usual = WITHOUT_LIGHT.find(star.text("id"));
    if (usual == WITHOUT_LIGHT.end()) return {};

    double light = star.real("lum");
    return light > 0 ? HabitableZone{std::sqrt(light / 1.1), std::sqrt(light / 0.53)} : usual->second;
}

}
