#include "rules/system/SurveyBenefit.h"

#include "rules/galaxy/SystemGen.h"
#include "rules/system/OrbitalSurvey.h"

namespace SurveyBenefit {

Kind kind(Place at) {
    const Body body = SystemGen::body(at);
    if (body.empty()) return Kind::None;
    if (body.is_moon()) return Kind::Moon;

    const PlanetClass planet = SystemGen::moon_planet_class(body);
    if (planet == PlanetClass::GasGiant || planet == PlanetClass::HotJupiter) return Kind::Gas;
    if (planet == PlanetClass::IceGiant || planet == PlanetClass::MiniNeptune) return Kind::Ice;
    return body.is_planet() ? Kind::Planet : Kind::None;
}

double factor(Place at, Kind expected) { return OrbitalSurvey::has_report(at) && kind(at) == expected ? 0.9 : 1; }

}
