// The mothership's screen: how she looks from outside, and the materials in her hold with the workshop beside them.
#pragma once
#include "platform/layout/Containers.h"

class ShipScreen : public Fluent<ShipScreen> {
protected:
    void build() override;
    void resized() override;

private:
    Handle<Box> page_;
    Handle<Node> picture_;
};
