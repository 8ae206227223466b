// What a captain offers under a letter, and what follows when the player takes it or not.
#pragma once
#include "base/values.h"

namespace BotActions {

Text perform(const Text& captain, const Record& action);       // "" when it is settled, or a code of `bots.err`
void decline(const Text& captain, const Record& action);

Text button_text(const Record& action);
Text error_text(const Text& code);                     // of `perform`

}
