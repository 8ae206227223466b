// A battle in words: what it was about, who fought in it and what it brought.
#pragma once
#include "rules/battle/BattleReport.h"

namespace BattleTexts {

Text ship_name(const Text& key);                       // also of garrisons, raiders and pirates
Text source(const Battle::Report& battle);                     // "Lair, level 3: … · The Yard"; empty when nothing is known
Text goods(const Record& amounts, double least = 1);   // "Metal 300, Titanium 12"

}
