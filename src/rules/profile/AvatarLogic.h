// The player's picture, and those of rivals.
#pragma once
#include "base/values.h"

namespace AvatarLogic {

void ensure_translations();
Text current();                            // "f07", or "" when none is chosen
bool set_gender(const Text& gender);
bool set_avatar(const Text& id);
Text rival_avatar(const Text& rival_id);

}
