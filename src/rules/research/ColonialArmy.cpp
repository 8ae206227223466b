#include "rules/research/ColonialArmy.h"

#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"

#include "base/numbers.h"
#include "base/text.h"

namespace ColonialArmy {

namespace {

struct Role {
    const char *id, *tech;
};
constexpr Role BASIC_ROLES[] = {{"scout", "army_scout"}, {"standard", "army_escort"}, {"support", "army_support"}};
constexpr const char* HYBRID_ROLES[] = {"veil", "quorum", "foundry"};

struct Bonus {
    const char *id, *effect;
    double lowest, highest, sign;
};
constexpr Bonus FIELD_BONUSES[] = {{"sight", "army_sight", 1, 1.12, 1},     {"drive", "army_drive", 1, 1.09, 1},
                                   {"cycle", "army_cycle", 0.91, 1, -1},    {"hull", "army_hull", 1, 1.15, 1},
                                   {"harvest", "army_harvest", 1, 1.12, 1}, {"assembly", "army_assembly", 1, 1.12, 1}};

}


bool has_blueprint(const Text& id) { return Sim::state().record("surface_campaign").list("blueprints").has(id); }

Text tech_of(const Text& role) {
    for (const Role& basic : BASIC_ROLES) if (role == basic.id) return basic.tech;
    return "army_" + role;
}

List researched_units() {
    bool knows_all = !Sim::state().has("colonial_science_v");   // games from before this research
    List roles;
    for (const Role& role : BASIC_ROLES)
        if (knows_all || ResearchLogic::is_done(role.tech)) roles.append(role.id);
    for (Text role : HYBRID_ROLES)
        if (has_blueprint(role) && ResearchLogic::is_done(tech_of(role))) roles.append(role);
    return roles;
}

Record field_bonuses() {
    Record bonuses;
    for (const Bonus& bonus : FIELD_BONUSES)
        bonuses.set(bonus.id, clamp(1 + bonus.sign * ResearchLogic::effect(bonus.effect), bonus.lowest, bonus.highest));
    return bonuses;
}

}
