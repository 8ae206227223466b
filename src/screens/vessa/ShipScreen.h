// The mothership's screen: how she looks from outside, and beside it all that is done aboard: her next level, the deck, the
// materials in her hold with the workshop, and the districts.
#pragma once
#include "platform/layout/Containers.h"

class Label;

class ShipScreen : public Fluent<ShipScreen> {
protected:
    void build() override;
    void resized() override;
    void translated() override;
    void shown() override;

private:
    void add_picture();
    void name_ship();

    Handle<Box> page_;
    Handle<Node> picture_;
    Handle<Label> name_, type_;
};
