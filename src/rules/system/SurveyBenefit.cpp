#include "rules/system/SurveyBenefit.h"

#include "rules/colony/ColonyLogic.h"
#include "rules/core/Sim.h"
#include "rules/galaxy/SystemGen.h"

namespace SurveyBenefit {

Text kind(int64_t system, int64_t index) {
    Record body = system < 0 || index < 0 ? Record() : SystemGen::body({system, index});
    if (body.empty()) return {};

    Text type = body.text("kind", "planet");
    if (type == "moon") return "moon";
    Text planet_class = SystemGen::moon_planet_class(body.text("id"), type);
    if (planet_class == "gas_giant" || planet_class == "hot_jupiter") return "gas";
    if (planet_class == "ice_giant" || planet_class == "mini_neptune") return "ice";
    return type == "planet" ? "planet" : "";
}

double factor(int64_t system, int64_t body, const Text& expected) {
    Record report = Sim::state().record("orbital_surveys").record(Place{system, body}.key());
    return report.whole("level") > 0 && kind(system, body) == expected ? 0.9 : 1;
}

}
