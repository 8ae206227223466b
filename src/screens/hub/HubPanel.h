// The sections of the headquarters. A panel offers itself under its section's name in its own source file:
//
//     static HubSections::Offer offer("shop", [] { return Owned<Node>(new ShopPanel); });
//
// A section without a panel has no place in the navigation. Panels have no title: they stand below a header that names them.
#pragma once
#include "platform/tree/Node.h"

// What a panel hears from the headquarters.
class HubPanel {
public:
    virtual ~HubPanel() = default;

    virtual void set_system(int64_t) {}                // where the player is
    virtual void show_boosters() {}
    virtual void mark_dirty() {}                       // something in the game has changed
    virtual void tick() {}                             // each second while the headquarters is seen
};

namespace HubSections {

using Maker = Owned<Node> (*)();
struct Offer { Offer(const char* section, Maker maker); };

bool exists(const Text& section);
Owned<Node> make(const Text& section);

}
