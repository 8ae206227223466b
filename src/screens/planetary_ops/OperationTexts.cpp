#include "screens/planetary_ops/OperationTexts.h"

#include "base/numbers.h"
#include "base/text.h"
#include "base/translate.h"
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/research/ColonialArmy.h"

namespace OperationTexts {

namespace {

constexpr int64_t LAST_CHAPTER = 5;

Text objective_of(const Record& sortie) { return sortie.record("options").text("objective"); }

}

int64_t chapter_of(const Record& dossier, const Record& sortie) {
    const Text objective = objective_of(sortie);
    for (int64_t chapter = 0; chapter <= LAST_CHAPTER; ++chapter)
        if (objective == Deployment::mission_of(chapter)) return chapter;
    return clamp(dossier.whole("chapter"), int64_t(0), LAST_CHAPTER);
}

Text map_title(const Record& dossier, const Record& sortie) {
    if (!sortie.empty()) return tr("surface.ui.active");
    if (dossier.flag("won")) return tr("surface.ui.complete");
    const Text outcome = dossier.record("last_report").text("outcome");
    if (outcome == "evacuated" || outcome == "defeat") return tr("surface.ui." + outcome);
    return {};                                         // nobody has landed yet
}

Text goal_summary(const Record& dossier, const Record& sortie) {
    if (objective_of(sortie) == "supply") return tr(dossier.list("supply_paths").empty() ? "surface.ui.supply_goal" : "surface.ui.supply_known");

    const Text mission = Deployment::mission_of(chapter_of(dossier, sortie));
    const FieldSim::Goal& goal = FieldSim::goal_of(mission);
    auto done = [&](const char* name, int most) { return clamp(sortie.whole(name), int64_t(0), int64_t(most)); };
    const int64_t held = done("captured", goal.seconds), loads = done("unloads", goal.loads), built = done("structures", goal.structures);
    if (mission == "convoy") return fmt(tr("surface.ui.convoy_goal"), loads, goal.loads);
    if (mission == "relief") return fmt(tr("surface.ui.relief_goal"), loads, goal.loads, built, goal.structures);
    if (mission == "siege") return tr("surface.ui.siege_goal");
    if (mission == "accord") return fmt(tr("surface.ui.accord_goal"), held, goal.seconds, loads, goal.loads);
    return fmt(tr("surface.ui.relay_goal"), held, goal.seconds);
}

Text design(const Text& vehicle) { return fmt("%s (%s)", tr("surface.item." + vehicle), tr("tech." + ColonialArmy::tech_of(vehicle) + ".name")); }

Text reward_summary(const Record& dossier) {
    if (dossier.flag("won")) return tr("surface.ui.replay");

    List parts;
    for (auto [id, amount] : dossier.record("preview_rewards")) parts.append(fmt("%s +%d", tr("res." + id), amount.whole()));
    if (int64_t intel = dossier.whole("preview_intel"); intel > 0) parts.append(fmt("%s +%d", tr("surface.ui.intel"), intel));
    const Text trophy = dossier.text("preview_trophy"), blueprint = dossier.text("preview_blueprint");
    if (!trophy.empty() && !dossier.list("trophies").has(trophy)) parts.append(tr("surface.ui.trophy." + trophy));
    if (!blueprint.empty()) parts.append(tr("ui.ship.blueprint") + " · " + design(blueprint));
    return tr("surface.ui.first_win") + " · " + text::join(parts, " · ");
}

}
