#include "rules/research/ColonialArmy.h"

#include "rules/core/Sim.h"
#include "rules/research/ResearchLogic.h"

#include "base/text.h"

namespace ColonialArmy {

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
    Record bonuses = {{"cycle", 1 - ResearchLogic::effect("army_cycle")}};
    for (const char* id : {"sight", "drive", "hull", "harvest", "assembly"})
        bonuses.set(id, 1 + ResearchLogic::effect(Text("army_") + id));
    return bonuses;
}

}
