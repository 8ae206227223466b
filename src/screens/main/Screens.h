// The screens of the game by name. Each registers itself in its own source file:
//
//     static Screens::Offer offer("galaxy", [] { return Owned<Node>(new GalaxyScreen); });
#pragma once
#include "platform/tree/Node.h"

namespace Screens {

using Maker = Owned<Node> (*)();

struct Offer { Offer(const char* name, Maker maker); };

Owned<Node> make(const Text& name);                    // a note that it is still being built, where there is none
bool exists(const Text& name);
const List& order();                                   // as the number keys go
const List& stations();                                // as the bar goes, from the left
Text station_of(const Text& screen);                   // "body" belongs to "system"
const Record& parents();

}
