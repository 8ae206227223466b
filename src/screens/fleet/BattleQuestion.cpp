#include "screens/fleet/BattleQuestion.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/tree/Stage.h"
#include "screens/fleet/ExpeditionCard.h"

namespace {

constexpr double GOOD_CHANCE = 0.6;

Text comparison(const Record& forecast) {
    if (forecast.has("power_me") && forecast.has("power_foe"))
        return fill(tr("battle.confirm.power"), {{"own", nearest_whole(forecast.real("power_me"))}, {"enemy", nearest_whole(forecast.real("power_foe"))}});
    return forecast.has("rough") ? tr("recon.rough." + forecast.text("rough")) : Text();
}

}


Text BattleQuestion::text(const Sortie& sortie) {
    List parts;
    for (const Text& part : {comparison(sortie.forecast), tr("battle.confirm.fleet") + "\n" + ExpeditionCard::group_text(sortie.ships), sortie.note})
        if (!part.empty()) parts.append(part);
    return text::join(parts, "\n\n");
}

void BattleQuestion::ask(Node& from, const Sortie& sortie, std::function<void()> go) {
    NeonDialog::Options options;
    options.title = tr("battle.confirm.title");
    options.text = text(sortie);
    options.icon = "sword";
    options.ok = tr("battle.confirm.go");
    options.cancel = tr("battle.confirm.cancel");
    options.danger = sortie.forecast.has("rough") ? sortie.forecast.text("rough") == "stronger" : sortie.forecast.real("win_chance", 1) < GOOD_CHANCE;
    NeonDialog::ask(stage().root(), options, [life = Handle<Node>(&from), go = std::move(go)](bool yes) {
        if (yes && life && life->in_tree()) go();
    });
}
