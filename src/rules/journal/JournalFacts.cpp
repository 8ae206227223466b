#include "rules/journal/JournalFacts.h"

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

Text radius_of_star(const Record& star, const Text& kind, Random& random) {
    double mass = star.real("mass");
    if (kind == "hole") return with_unit(HORIZON_KM * std::max(mass, 1e-9), "km");
    if (kind == "neutron" || kind == "vantor") return with_unit(random.real(10, 13), "km");
    if (kind == "wd") return with_unit(SUN_KM * DWARF_SIZE / std::cbrt(std::max(mass, LEAST_DWARF)), "km");
    return num(star.real("radius", 1)) + " R☉";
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

void add_orbit(Facts& facts, int64_t system, int64_t index, const Record& body) {
    if (body.text("kind") == "moon") {
        Record host = SystemGen::body({system, body.whole("parent", -1)});
        add(facts, "parent", host.text("name", "?"));
        add(facts, "orbit", num(body.real("moon_a")) + " R");
        return;
    }
    add(facts, "orbit", with_unit(body.real("orbit_au"), "au"));
    add(facts, "year", with_unit(OrbitalSurvey::year_days({system, index}), "day"));
}

}


Facts of_star(const Text& id, int64_t system) {
    Record star = JournalSlots::contents(system).record("star");
    Text kind = star.text("kind", word_of(SystemGen::star_kind(id)));
    Random random = JournalSlots::random(fmt("star:%d", system));
    Facts facts;
    if (star.real("mass") > 0) add(facts, "mass", num(star.real("mass")) + " M☉");
    add(facts, "radius", radius_of_star(star, kind, random));
    if (kind != "hole") add(facts, "temp", num(star.real("temp_k")) + " K");
    if (kind == "star" || kind == "giant" || kind == "brown") add(facts, "lum", num(star.real("lum")) + " L☉");
    add_spin(facts, id, random);
    return facts;
}

Facts of_body(int64_t system, int64_t index) {
    Record body = SystemGen::body({system, index});
    Facts facts;
    if (body.empty()) return facts;

    bool solid = body.text("kind") != "belt";
    if (solid) {
        add(facts, "radius", num(OrbitalSurvey::radius_rel({system, index})) + " R⊕");
        add(facts, "mass", num(OrbitalSurvey::mass({system, index})) + " M⊕");
        add(facts, "temp", num(OrbitalSurvey::temperature_k({system, index})) + " K");
    }
    add_orbit(facts, system, index, body);
    if (solid) {
        List gases = OrbitalSurvey::atmosphere({system, index}).gases;
        add(facts, "comp", gases.empty() ? tr("journal.fact.noatm") : text::join(gases, ", "));
    }
    return facts;
}

void add_world(Facts& facts, int64_t system, int64_t index, const Text& kind) {
    add(facts, "gravity", num(OrbitalSurvey::gravity({system, index})) + " g");
    int64_t moons = 0;
    for (Record body : JournalSlots::contents(system).list("bodies"))
        if (body.text("kind") == "moon" && body.whole("parent", -1) == index) ++moons;
    if (moons > 0) add(facts, "moons", fmt("%d", moons));
    if (kind == "p_eccentric_jupiter") add(facts, "ecc", num(JournalSlots::random(fmt("ecc:%d:%d", system, index)).real(0.35, 0.8)));
}

void add_company(Facts& facts, int64_t system) {
    int64_t planets = 0, moons = 0;
    for (Record body : JournalSlots::contents(system).list("bodies")) ++(body.text("kind") == "moon" ? moons : planets);
    add(facts, "bodies", fmt("%d", planets));
    if (moons > 0) add(facts, "moons", fmt("%d", moons));
}

void add_distance(Facts& facts, int64_t system) {
    List systems = GalaxyGen::ensure();
    Record first = systems.at(0), there = systems.at(system);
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
