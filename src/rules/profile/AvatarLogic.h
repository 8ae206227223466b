// The fifty portraits: which one the player wears, which one captains and rivals do.
#pragma once
#include "base/values.h"

namespace AvatarLogic {

List ids(const Text& gender = {});         // "f01" to "f25", "m01" to "m25", in the order of the sheet
Text light(const Text& id);                // the colour it was painted in; "" when there is no such portrait

Text current();                            // "" when none is chosen
bool set_avatar(const Text& id);
bool adopt_legacy_avatar();                // older games kept it in the game itself

Text rival_avatar(const Text& rival_id);

}
