// Asks before ships leave for a battle: who flies, and how both sides compare as far as anybody knows.
#pragma once
#include "platform/tree/Node.h"
#include "rules/battle/BattleTerms.h"

namespace BattleQuestion {

struct Sortie {
    Record ships;
    Battle::Forecast forecast;                         // may be a guess
    Text note = {};                                    // what else should be known, such as how long it takes
};

Text text(const Sortie& sortie);
void ask(Node& from, const Sortie& sortie, std::function<void()> go);   // not called when `from` is gone by then

}
