#include "rules/colony/ColonyLogic.h"

#include "rules/control/ControlLogic.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <cmath>

namespace ColonyLogic {

namespace {

constexpr double REFUND = 0.5, MIN_RESEARCH_FACTOR = 0.5, MIN_SHOP_FACTOR = 0.7, MIN_VESSA_FACTOR = 0.5;

Record with_research_discount(const Record& cost) {
    double factor = std::max(1 + ResearchLogic::effect("build_cost"), MIN_RESEARCH_FACTOR);
    if (factor >= 1) return cost;

    Record price;
    for (auto [id, amount] : cost)
        price.set(id, amount.real() > 0 ? Value(std::max(std::ceil(amount.real() * factor - 0.0001), 1.0)) : amount);
    return price;
}

double vessa_build_mult(int64_t system) {
    double bonus = ControlLogic::system_bonus(system, "build_time") + ControlLogic::passive_sum("build_time");
    return clamp(VessaLogic::colony_build_mult(system) * (1 + bonus), MIN_VESSA_FACTOR, 1.0);
}

}


Record cost_at(const Text& id, int64_t level) {
    const Record cost = building(id).effect_at(level).cost.copy();
    if (id == CC_ID) return level <= 1 ? Record() : cost;
    return level <= 1 ? FuelLogic::building_price(building_step(id), with_research_discount(cost)) : with_research_discount(cost);
}

Record build_cost(const Text& id) { return cost_at(id, 1); }

Record refund_at(const Text& id, int64_t level) {
    Record refund;
    for (auto [resource, amount] : cost_at(id, level)) refund.set(resource, std::floor(amount.real() * REFUND));
    return refund;
}

double build_seconds(const Text& id, Place at, int64_t level) {
    double seconds = building(id).effect_at(level).seconds * PowerLogic::mult(PowerLogic::Build);
    const int64_t system = get_colony(at).system();
    if (system >= 0) seconds *= StarInfluence::colony_mult(system, StarInfluence::Build, at);
    seconds *= 1 - clamp(BiocodeLogic::bonus("build_speed"), 0.0, 0.5);
    seconds *= std::max(1 + ResearchLogic::effect("build_time"), MIN_RESEARCH_FACTOR);
    if (system >= 0) seconds *= vessa_build_mult(system);
    return seconds * std::max(MIN_SHOP_FACTOR, ShopLogic::speed_factor("colony_build"));
}

bool building_unlocked(const Text& id) { return building(id).tech.empty() || ResearchLogic::unlocked_building(id); }

}
