// Who sits in a clan, who stands above whom, and whom of them the game plays.
#pragma once
#include "rules/social/People.h"

namespace Ranks {

int64_t of(const Text& role);                          // 0 leads; a role that there isn't is the lowest
bool may(const Text& role, const Text& right);
Record member(const Text& nick);                       // as saved; missing for strangers
Captain captain_called(const Text& nick);              // of a clan of this game; empty for the player and for strangers

}
