#include "screens/fleet/BattleQuestion.h"

#include "base/numbers.h"
#include "base/translate.h"
#include "kit/widgets/NeonDialog.h"
#include "platform/tree/Stage.h"
#include "screens/fleet/ExpeditionCard.h"

namespace {

constexpr double GOOD_CHANCE = 0.6;

Text comparison(const Battle::Forecast& forecast) {
    if (forecast.guess != Battle::Guess::None) return tr("recon.rough." + word_of(forecast.guess));
    if (forecast.empty()) return {};
    return fill(tr("battle.confirm.power"), {{"own", nearest_whole(forecast.power_me)}, {"enemy", nearest_whole(forecast.power_foe)}});
}

}


Text BattleQuestion::text(const Sortie& sortie) {
    List parts;
    const Text ships = tr("battle.confirm.fleet") + "\n" + ExpeditionCard::group_text(sortie.ships);
    for (const Text& part : {comparison(sortie.forecast), ships, sortie.note})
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
    const Battle::Forecast& odds = sortie.forecast;
    options.danger = odds.guess == Battle::Guess::Stronger || (odds.win >= 0 && odds.win < GOOD_CHANCE);
    NeonDialog::ask(stage().root(), options, [life = Handle<Node>(&from), go = std::move(go)](bool yes) {
        if (yes && life && life->in_tree()) go();
    });
}
