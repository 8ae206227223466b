// What can be done with a star system through space itself: a jump through a wormhole, a look through the lens, and
// holding a wormhole open. Card and wheel offer the same list.
#pragma once
#include "kit/widgets/NeonButton.h"
#include "platform/layout/Containers.h"

struct SpaceAction {
    Text id, icon, text;
    Colour accent;
    bool enabled = false;
    std::function<void()> run;
};

std::vector<SpaceAction> space_actions(int64_t system, Node& host);     // questions open over the host

class SpaceActions : public Fluent<SpaceActions, Flow> {
public:
    SpaceActions() : Fluent(8) {}
    void show_system(int64_t system);
};
