// The doors of the lobby: each leads to a window that stands over it. A view offers itself in its own source file:
//
//     static LobbyDoors::Offer offer("rating", "trophy", [] { return Owned<Node>(new BoardsSheet); });
//
// The door says tr("lobby.w.rating"), and what a fourth argument has to tell: the player's place, for example. The window
// goes away by itself; see kit/widgets/Sheet.h.
#pragma once
#include "platform/tree/Node.h"

#include <vector>

namespace LobbyDoors {

using Maker = Owned<Node> (*)();
using Teller = Text (*)();
struct Offer { Offer(const char* id, const char* icon, Maker maker, Teller teller = nullptr); };

struct Door {
    Text id, icon;
    Maker open;
    Teller note;                                       // null: it has nothing to tell
};
std::vector<Door> all();                               // from the left

}
