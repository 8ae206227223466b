#include "rules/galaxy/NexusGen.h"

#include "rules/galaxy/SystemGen.h"
#include "rules/mega/NexusLogic.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"

#include <algorithm>
#include <array>

namespace NexusGen {

namespace {

constexpr std::array ROMAN{"I", "II", "III", "IV"};
const char* const MACHINE_WORLD = "b_machine";

// The last one of a list stands for all that follow.
Value nth(const List& list, int64_t i, const Value& otherwise) {
    return list.empty() ? otherwise : list.at(std::min(i, int64_t(list.size()) - 1));
}

Record contents(const Text& name, const Text& star_id, const Record& star, const List& planets, const Text& site) {
    return {{"name", name},     {"star_id", star_id}, {"star", star},
            {"bodies", planets}, {"scanned", false},   {"moons_v", SystemGen::MOONS_V},
            {"gen_v", SystemGen::GEN_V}, {"nx_site", site}};
}


// Machine worlds share one orbit around a sun that somebody has built.
Record nexus(int64_t seed, const Text& name) {
    Record cfg = NexusLogic::cfg("nexus"), sun = cfg.record("sun"), settings = cfg.record("planets");
    List phases = NexusLogic::planet_phases(NexusLogic::base_phase(seed), settings.whole("count", 3));
    List textures = settings.list("textures"), planets;
    for (int64_t i = 0; i < int64_t(phases.size()); ++i) {
        const Text number = ROMAN[size_t(std::min<int64_t>(i, ROMAN.size() - 1))];
        Record planet{{"id", nth(settings.list("ids"), i, MACHINE_WORLD)},
                      {"name", fmt("%s %s", tr("nexus.planet"), number)},
                      {"name_key", "nexus.planet"},
                      {"name_no", number},
                      {"orbit_au", settings.real("orbit_au", 1)},
                      {"radius_rel", nth(settings.list("radius_rel"), i, 1.0)},
                      {"scanned", false},
                      {"phase", phases.at(i)},
                      {"kind", "planet"},
                      {"parent", -1},
                      {"co_orbit", true},
                      {"nexus_bastion", i}};
        if (i < int64_t(textures.size())) planet.set("texture_id", textures.at(i));
        planets.append(planet);
    }
    Record star{{"id", "artificial_sun"}, {"kind", "star"}, {"artificial", true}, {"temp_k", sun.real("temp_k", 6400)},
                {"radius", sun.real("radius", 1)}, {"mass", 1.0}, {"lum", 1.0}};
    return contents(name, "star_f", star, planets, NexusLogic::SITE_NEXUS);
}

Record fortress(int64_t seed, int64_t index, const Text& site, const Text& name, const Text& star_id) {
    Record cfg = NexusLogic::cfg("fortress");
    List orbits = cfg.list("orbits_au").empty() ? List::of(0.5, 1.0, 2.0) : cfg.list("orbits_au"), planets;
    const int64_t count = clamp<int64_t>(cfg.whole("planets", 5), 0, int64_t(orbits.size()));
    Random rng = SystemGen::system_rng(seed, index, NexusLogic::FORT_SALT);
    Record star = SystemGen::make_star(star_id, rng);
    double phase = TAU * rng.real();
    for (int64_t i = 0; i < count; ++i) {
        const double radius = snapped(rng.real(0.8, 1.4), 0.001);
        Body planet = SystemGen::new_body({nth(cfg.list("planet_ids"), i, MACHINE_WORLD), SystemGen::planet_name(name, size_t(i)),
                                           orbits.at(i).real(), radius, phase + TAU * double(i) / double(count)});
        planet.set("nexus_planet", i);
        planets.append(planet);
    }
    return contents(name, star_id, star, planets, site);
}

}


Record generate(int64_t seed, int64_t index, const Text& site, const Text& name, const Text& star_id) {
    return site == NexusLogic::SITE_NEXUS ? nexus(seed, name) : fortress(seed, index, site, name, star_id);
}

}
