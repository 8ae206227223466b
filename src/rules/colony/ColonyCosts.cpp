#include "rules/colony/ColonyLogic.h"

#include "rules/control/ControlLogic.h"
#include "rules/core/Clock.h"
#include "rules/fuel/FuelLogic.h"
#include "rules/power/PowerLogic.h"
#include "rules/research/BiocodeLogic.h"
#include "rules/research/ResearchLogic.h"
#include "rules/shop/ShopLogic.h"
#include "rules/star/StarInfluence.h"
#include "rules/vessa/VessaLogic.h"

#include "base/numbers.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace ColonyLogic {

namespace {

constexpr double COST_GROWTH = 1.8;
constexpr double TIME_GROWTH = 2.5;
constexpr std::array<double, MAX_CC> TIME_FLOOR = {0, 0, 300, 1800, 7200};
constexpr double TIME_CEIL = 72 * 3600;
constexpr double EFF_STEP = 0.75, USE_STEP = 0.5, WORK_STEP = 0.25, UNIQUE_STEP = 0.05;
constexpr double MIN_RESEARCH_FACTOR = 0.5, MIN_SHOP_FACTOR = 0.7, MIN_VESSA_FACTOR = 0.5;

// High levels also want rarer materials, as a share of their metal.
struct Surcharge {
    int64_t level;
    const char* material;
    double share;
};
constexpr Surcharge SURCHARGES[] = {{3, "titanium", 0.02},
                                    {4, "titanium", 0.02},
                                    {4, "composite", 0.005},
                                    {5, "tungsten", 0.02},
                                    {5, "composite", 0.01}};

int64_t within_levels(int64_t level) { return clamp<int64_t>(level, 1, MAX_CC); }

Record center_row(int64_t level) { return building(CC_ID).list("levels").at(level - 1).record(); }

double round_to_5(double amount) { return amount < 25 ? nearest(amount) : nearest(amount / 5) * 5; }

Record with_research_discount(const Record& cost) {
    double factor = std::max(1 + ResearchLogic::effect("build_cost"), MIN_RESEARCH_FACTOR);
    if (factor >= 1) return cost;

    Record price;
    for (auto [id, amount] : cost)
        price.set(id, amount.real() > 0 ? Value(std::max(std::ceil(amount.real() * factor - 0.0001), 1.0)) : amount);
    return price;
}

Record grown_cost(const Record& base, int64_t level) {
    Record cost;
    for (auto [id, amount] : base)
        if (amount.real() > 0) cost.set(id, round_to_5(amount.real() * std::pow(COST_GROWTH, double(level - 1))));

    double metal = cost.real("metal");
    for (const Surcharge& extra : SURCHARGES)
        if (extra.level == level && metal > 0)
            cost.add(extra.material, std::max(std::ceil(metal * extra.share - 0.000001), 1.0));
    return cost;
}

Record times(const Record& amounts, double factor) {
    Record grown;
    for (auto [id, amount] : amounts) grown.set(id, amount.real() * factor);
    return grown;
}

// One key of an effect, `steps` levels above the first.
Value grown_effect(const Text& name, const Value& base, double steps, bool unique) {
    double output = 1 + EFF_STEP * steps;
    if (name == "produces" || name == "mat_produces") return times(base.record(), output);
    if (name == "energy_gen" || name == "pop_cap" || name == "life_cap" || name == "defense" || name == "growth")
        return base.real() * output;
    if (name == "storage") return base.real() * std::pow(COST_GROWTH, steps);
    if (name == "energy_use") return base.real() * (1 + USE_STEP * steps);
    if (name == "workers") return nearest(base.real() * (1 + WORK_STEP * steps));
    if (name == "ship_discount") return base.real() * (1 + steps);
    if (unique && (name == "extract_mult" || name == "science_mult"))
        return base.real() * (1 + UNIQUE_STEP * std::min(steps, 2.0));
    return base;
}

Record center_effect(int64_t level) {
    Record row = center_row(level);
    return {{"storage", row.real("storage")},
            {"energy_gen", row.real("energy_gen")},
            {"pop_cap", row.real("pop_cap")},
            {"life_cap", row.real("life_cap")},
            {"produces", Record{{"metal", row.real("metal")}}}};
}

double vessa_build_mult(int64_t system) {
    if (system < 0) return 1;

    double bonus = ControlLogic::system_bonus(system, "build_time") + ControlLogic::passive_sum("build_time");
    return clamp(VessaLogic::colony_build_mult(system) * (1 + bonus), MIN_VESSA_FACTOR, 1.0);
}

}


Record cost_at(const Text& id, int64_t level) {
    level = within_levels(level);
    if (id == CC_ID) return level == 1 ? Record() : center_row(level).record("cost").copy();

    Record base = building(id).record("cost");
    if (level == 1) return FuelLogic::building_price(building_step(id), with_research_discount(base));
    return with_research_discount(grown_cost(base, level));
}

Record build_cost(const Text& id) { return id == CC_ID ? building(id).record("cost") : cost_at(id, 1); }

double time_at(const Text& id, int64_t level) {
    level = within_levels(level);
    if (id == CC_ID) return level == 1 ? 0 : center_row(level).real("time");

    Record entry = building(id);
    double first = entry.has("time") ? entry.real("time") : Clock::tier_duration(entry.whole("build_tier", 1));
    if (level == 1) return first;
    return std::min(std::max(first * std::pow(TIME_GROWTH, double(level - 1)), TIME_FLOOR[size_t(level - 1)]),
                    TIME_CEIL);
}

double build_seconds(const Text& id, const Text& key, int64_t level) {
    Record colony = get_colony(key);
    double seconds = time_at(id, level) * PowerLogic::mult("build");
    if (!colony.empty()) seconds *= StarInfluence::colony_mult(colony.whole("system"), "build", key);
    seconds *= 1 - clamp(BiocodeLogic::bonus("build_speed"), 0.0, 0.5);
    seconds *= std::max(1 + ResearchLogic::effect("build_time"), MIN_RESEARCH_FACTOR);
    if (!colony.empty()) seconds *= vessa_build_mult(colony.whole("system"));
    return seconds * std::max(MIN_SHOP_FACTOR, ShopLogic::speed_factor("colony_build"));
}

Record effect_at(const Text& id, int64_t level) {
    level = within_levels(level);
    if (id == CC_ID) return center_effect(level);

    Record entry = building(id), base = entry.record("effect");
    if (level == 1) return base;

    Record grown;
    for (auto [name, value] : base) grown.set(name, grown_effect(name, value, double(level - 1), entry.flag("unique")));
    return grown;
}

Text tech_of(const Text& id) { return building(id).text("tech"); }

bool building_unlocked(const Text& id) { return tech_of(id).empty() || ResearchLogic::unlocked_building(id); }

}
