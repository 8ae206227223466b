// Something that the player is about to order in a colony: to build, to raise or to take down. It knows what to say about
// itself, whether it may happen, and how to make it happen.
#pragma once
#include "rules/colony/ColonyLogic.h"
#include "screens/colony/build/BuildConfirm.h"

struct BuildOrder {
    using Kind = BuildRequest::Kind;

    Kind kind = Kind::Build;
    Place colony;
    Text building;
    Cell at;
    bool turned = false;

    Text check() const;                                // "" or the code of the refusal
    Text refusal(const Text& code) const;              // in words
    BuildRequest request() const;
    Text carry_out() const;                            // a notice of what was begun; "" when it was refused
};
