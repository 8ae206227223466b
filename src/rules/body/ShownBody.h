// How the body that the player looks at is drawn: as its kind, in its own colours, with its own rings, moons and maps.
#pragma once
#include "base/values.h"

namespace ShownBody {

Record preset(const Text& id);                         // for a kind of the catalogue, the body of `body` when it is one
Record maps(const Record& preset);                     // the painted set that it wears now; empty: none
void repair(const Text& id);                           // old saves name the body but not its seed

}
