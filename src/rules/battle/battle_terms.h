// From the records of a battle to its armies and terms.
#pragma once
#include "rules/battle/Battle.h"

namespace BattleLogic {

Battle::Armies muster_both(const Record& attacker, const Record& defender, const Record& opts);   // only the player's is modified
Battle::Terms terms_of(const Text& kind, const Record& opts);

}
