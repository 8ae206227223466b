#include "rules/journal/JournalFacts.h"

#include "base/short_texts.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/galaxy/GalaxyGen.h"
#include "rules/galaxy/SystemGen.h"
#include "rules/journal/JournalSlots.h"
#include "rules/system/OrbitalSurvey.h"

#include <cmath>

using JournalLogic::num;

namespace JournalFacts {

namespace {

constexpr double HORIZON_KM = 2.953;                   // of a black hole, for each solar mass
constexpr double SUN_KM = 696340, DWARF_SIZE = 0.0126, LEAST_DWARF = 0.3;
constexpr double NEAR_LY = 0.05;                       // nothing is told of less
constexpr const char* UNITS[] = {"ly", "au", "km", "day", "ms", "s", "gauss", "year"};

struct Span { double from = 0, to = 0; };
struct Spin { const char* star; Span period, field; };  // seconds, gauss
constexpr Spin SPINS[] = {{"vantor", {0.033, 2}, {1e11, 1e13}},
                          {"millisecond_vantor", {0.0014, 0.01}, {1e8, 1e9}},
                          {"magnetar", {2, 12}, {1e14, 1e15}},
                          {"neutron_star", {0.5, 20}, {1e11, 1e12}},
                          {"white_dwarf", {}, {1e3, 1e9}}};

void add(Facts& facts, const char* name, const Text& value) { facts.push_back({fmt("journal.fact.%s", name), value}); }

Text with_unit(double value, const char* unit) { return num(value) + " " + tr(fmt("journal.unit.%s", unit)); }

double draw(Random& random, Span span) { return std::exp(random.real(std::log(span.from), std::log(span.to))); }

Text radius_of_star(const Star& star, StarKind kind, Random& random) {
    const double mass = star.mass();
    if (kind == StarKind::BlackHole) return with_unit(HORIZON_KM * std::max(mass, 1e-9), "km");
    if (kind == StarKind::Neutron || kind == StarKind::Vantor) return with_unit(random.real(10, 13), "km");
    if (kind == StarKind::WhiteDwarf) return with_unit(SUN_KM * DWARF_SIZE / std::cbrt(std::max(mass, LEAST_DWARF)), "km");
    return num(star.radius()) + " R☉";
}

void add_spin(Facts& facts, const Text& star, Random& random) {
    for (const Spin& spin : SPINS) {
        if (star != spin.star) continue;

        if (spin.period.to > 0) {
            double period = draw(random, spin.period);
            add(facts, "period", period < 0.1 ? with_unit(period * 1000, "ms") : with_unit(period, "s"));
        }
        add(facts, "field", with_unit(draw(random, spin.field), "gauss"));
    }
}

void add_orbit(Facts& facts, Place at, const Body& body) {
    if (body.is_moon()) {
        add(facts, "parent", SystemGen::body({at.system, body.parent()}).name());
        add(facts, "orbit", num(body.moon_orbit()) + " R");
        return;
    }
    add(facts, "orbit", with_unit(body.orbit_au(), "au"));
    add(facts, "year", with_unit(OrbitalSurvey::year_days(at), "day"));
}

}


Facts of_star(const Text& id, int64_t system) {
    const Star star = JournalSlots::contents(system).star();
    const StarKind kind = star.has("kind") ? star.kind() : SystemGen::star_kind(id);
    Random random = JournalSlots::random(fmt("star:%d", system));
    Facts facts;
    if (star.mass() > 0) add(facts, "mass", num(star.mass()) + " M☉");
    add(facts, "radius", radius_of_star(star, kind, random));
    if (kind != StarKind::BlackHole) add(facts, "temp", num(star.kelvin()) + " K");
    if (kind == StarKind::Ordinary || kind == StarKind::Giant || kind == StarKind::BrownDwarf) add(facts, "lum", num(star.light()) + " L☉");
    add_spin(facts, id, random);
    return facts;
}

Facts of_body(Place at) {
    const Body body = SystemGen::body(at);
    Facts facts;
    if (body.empty()) return facts;

    if (!body.is_belt()) {
        add(facts, "radius", num(OrbitalSurvey::radius_rel(at)) + " R⊕");
        add(facts, "mass", num(OrbitalSurvey::mass(at)) + " M⊕");
        add(facts, "temp", num(OrbitalSurvey::temperature_k(at)) + " K");
    }
    add_orbit(facts, at, body);
    if (!body.is_belt()) {
        const List gases = OrbitalSurvey::atmosphere(at).gases;
        add(facts, "comp", gases.empty() ? tr("journal.fact.noatm") : listed(gases));
    }
    return facts;
}

void add_world(Facts& facts, Place at, const Text& kind) {
    add(facts, "gravity", num(OrbitalSurvey::gravity(at)) + " g");
    int64_t moons = 0;
    for (Body body : JournalSlots::contents(at.system).bodies()) moons += body.is_moon() && body.parent() == at.body;
    if (moons > 0) add(facts, "moons", fmt("%d", moons));
    if (kind == "p_eccentric_jupiter") add(facts, "ecc", num(JournalSlots::random("ecc:" + at.key()).real(0.35, 0.8)));
}

void add_company(Facts& facts, int64_t system) {
    int64_t planets = 0, moons = 0;
    for (Body body : JournalSlots::contents(system).bodies()) ++(body.is_moon() ? moons : planets);
    add(facts, "bodies", fmt("%d", planets));
    if (moons > 0) add(facts, "moons", fmt("%d", moons));
}

void add_distance(Facts& facts, int64_t system) {
    const SystemEntries systems = GalaxyGen::ensure();
    const SystemEntry first = systems.at(0), there = systems.at(system);
    if (system <= 0 || there.empty() || GalaxyGen::galaxy_of(there) != GalaxyGen::galaxy_of(first)) return;

    double distance = GalaxyGen::distance_ly(first, there);
    if (distance >= NEAR_LY) add(facts, "dist", with_unit(distance, "ly"));
}

Facts of_extra(const List& facts) {
    Record units;
    for (const char* unit : UNITS) units.set(unit, tr(fmt("journal.unit.%s", unit)));
    Facts told;
    for (Record fact : facts) told.push_back({fact.text("key"), fill(fact.text("value"), units)});
    return told;
}

}
