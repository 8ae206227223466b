// The screens of the game by name.
#pragma once
#include "platform/tree/Node.h"

namespace Screens {

inline constexpr const char* PLACEHOLDER = "Placeholder";
Owned<Node> make(const Text& name);                    // a placeholder, which says that it is still being built, where there is none
const List& order();                                   // as the number keys go
const List& stations();                                // as the bar goes, from the left
Text station_of(const Text& screen);                   // "body" belongs to "system"
const Record& parents();

}
