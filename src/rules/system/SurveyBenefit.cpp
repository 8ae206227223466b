#include "rules/system/SurveyBenefit.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"

namespace SurveyBenefit {

Text kind(Place at) {
    const Body body = SystemGen::body(at);
    if (body.empty()) return {};

    if (body.is_moon()) return "moon";
    const Text planet_class = SystemGen::moon_planet_class(body);
    if (planet_class == "gas_giant" || planet_class == "hot_jupiter") return "gas";
    if (planet_class == "ice_giant" || planet_class == "mini_neptune") return "ice";
    return body.is_planet() ? "planet" : "";
}

double factor(Place at, const Text& expected) {
    Record report = Sim::state().record("orbital_surveys").record(at.key());
    return report.whole("level") > 0 && kind(at) == expected ? 0.9 : 1;
}

}
