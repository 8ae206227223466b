// The screens of the game by name.
#pragma once
#include "platform/tree/Node.h"

namespace Screens {

Owned<Node> make(const Text& name);
const List& order();                                   // as the number keys go
const List& stations();                                // as the bar goes, from the left
Text station_of(const Text& screen);                   // "body" belongs to "system"
const Record& parents();

}
