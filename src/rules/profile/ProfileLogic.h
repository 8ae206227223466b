// Who the player is, apart from any one game: nick, public id, server, and what other areas keep with them.
#pragma once
#include "base/values.h"

namespace ProfileLogic {

extern bool memory_only;                   // nothing is written, for pictures and tests

void apply_server_slot();                  // points Sim at the saved game of the chosen server
bool adopt_legacy_avatar();                // older games kept the avatar in the game itself

bool registered();
Text nick();
Text public_id();                          // six digits, "" before there is one
Text server_id();
Record section(const Text& name);          // lives with the profile; `save` writes it
void save();

}
