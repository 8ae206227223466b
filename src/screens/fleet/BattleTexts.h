// A battle in words: who fought in it and what it brought.
#pragma once
#include "rules/battle/BattleReport.h"

namespace BattleTexts {

Text ship_name(const Text& key);                       // also of garrisons, raiders and pirates
Text goods(const Record& amounts, double least = 1);   // "Metal 300, Titanium 12"

}
