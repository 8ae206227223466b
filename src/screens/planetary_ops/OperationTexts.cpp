#include "screens/planetary_ops/OperationTexts.h"

#include "base/short_texts.h"
#include "base/translate.h"
#include "rules/planetary_ops/Deployment.h"
#include "rules/planetary_ops/FieldSim.h"
#include "rules/research/ColonialArmy.h"

#include <algorithm>

namespace OperationTexts {

using namespace Landing;

int chapter_of(const Dossier& dossier, const Sortie::Standing& sortie) {
    return sortie.mission && sortie.mission != Mission::Supply ? int(*sortie.mission) : dossier.chapter;
}

Text map_title(const Dossier& dossier, const Sortie::Standing& sortie) {
    if (sortie.underway) return tr("surface.ui.active");
    if (dossier.won) return tr("surface.ui.complete");
    if (dossier.last_report && !dossier.last_report->won()) return tr("surface.ui." + word_of(dossier.last_report->outcome));
    return {};                                         // nobody has landed yet
}

Text goal_summary(const Dossier& dossier, const Sortie::Standing& sortie) {
    if (sortie.mission == Mission::Supply) return tr(dossier.supply_paths.empty() ? "surface.ui.supply_goal" : "surface.ui.supply_known");

    const Mission mission = Deployment::mission_of(chapter_of(dossier, sortie));
    const FieldSim::Goal& goal = FieldSim::goal_of(mission);
    const int held = std::min(sortie.held, goal.seconds), loads = std::min(sortie.loads, goal.loads);
    const int built = std::min(sortie.structures, goal.structures);
    if (mission == Mission::Convoy) return fmt(tr("surface.ui.convoy_goal"), loads, goal.loads);
    if (mission == Mission::Relief) return fmt(tr("surface.ui.relief_goal"), loads, goal.loads, built, goal.structures);
    if (mission == Mission::Siege) return tr("surface.ui.siege_goal");
    if (mission == Mission::Accord) return fmt(tr("surface.ui.accord_goal"), held, goal.seconds, loads, goal.loads);
    return fmt(tr("surface.ui.relay_goal"), held, goal.seconds);
}

Text design(const Text& vehicle) {
    return bracketed(tr("surface.item." + vehicle), tr("tech." + ColonialArmy::tech_of(vehicle) + ".name"));
}

Text reward_summary(const Dossier& dossier) {
    if (dossier.won) return tr("surface.ui.replay");

    List parts;
    for (auto [id, amount] : dossier.preview_rewards) parts.append(fmt("%s +%d", tr("res." + id), amount.whole()));
    if (dossier.preview_intel > 0) parts.append(fmt("%s +%d", tr("surface.ui.intel"), dossier.preview_intel));
    if (!dossier.trophy_held) parts.append(tr("surface.ui.trophy." + dossier.preview_trophy));
    if (!dossier.preview_blueprint.empty()) parts.append(tr("ui.ship.blueprint") + " · " + design(dossier.preview_blueprint));
    return tr("surface.ui.first_win") + " · " + text::join(parts, " · ");
}

}
