// The clan that captains have founded among themselves: how its story stands, and who sits there.
#pragma once
#include "kit/widgets/NeonPanel.h"

class NeighboursPanel : public Fluent<NeighboursPanel, NeonPanel> {
public:
    static void add_to(Node& in);                      // nothing before their story has begun

    NeighboursPanel();

protected:
    void build_panel() override;
};
