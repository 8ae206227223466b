// The doors of the lobby: each leads to a window that stands over it. A view offers itself in its own source file:
//
//     static LobbyDoors::Offer offer("rating", "trophy", [] { return Owned<Node>(new BoardsSheet); });
//
// The door says tr("lobby.w.rating"). The window goes away by itself; see LobbySheet.h.
#pragma once
#include "platform/tree/Node.h"

#include <vector>

namespace LobbyDoors {

using Maker = Owned<Node> (*)();
struct Offer { Offer(const char* id, const char* icon, Maker maker); };

struct Door {
    Text id, icon;
    Maker open;
};
std::vector<Door> all();                               // from the left

}
