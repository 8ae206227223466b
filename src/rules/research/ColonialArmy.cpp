#include "rules/research/ColonialArmy.h"

#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"

#include "base/numbers.h"
#include "base/text.h"

namespace ColonialArmy {

namespace {

struct Bonus {
    const char *id, *effect;
    double lowest, highest, sign;
};
constexpr Bonus FIELD_BONUSES[] = {{"sight", "army_sight", 1, 1.12, 1},     {"drive", "army_drive", 1, 1.09, 1},
                                   {"cycle", "army_cycle", 0.91, 1, -1},    {"hull", "army_hull", 1, 1.15, 1},
                                   {"harvest", "army_harvest", 1, 1.12, 1}, {"assembly", "army_assembly", 1, 1.12, 1}};

}


bool has_blueprint(const Text& id) { return Sim::state().record("surface_campaign").list("blueprints").has(id); }

Text tech_of(const Text& role) { return role == "standard" ? Text("army_escort") : "army_" + role; }

List researched_units() {
    const bool knows_all = !Sim::state().has("colonial_science_v");    // games from before this research
    List roles;
    for (Text role : {"scout", "standard", "support"})
        if (knows_all || ResearchLogic::is_done(tech_of(role))) roles.append(role);
    for (Text role : {"veil", "quorum", "foundry"})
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
