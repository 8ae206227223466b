// How far the colony has come: the stage of its command centre, what the next one asks for, and the crews at work.
#pragma once
#include "rules/core/places.h"
#include "screens/colony/cards/ColonyCard.h"

class BuildNext : public Fluent<BuildNext, ColonyCard> {
public:
    BuildNext() : Fluent(8.0f) { accent(palette::NEON_BLUE.with_alpha(0.8f)); }
    void refresh(Place colony);

    Signal<> menu_pressed;

private:
    void fill_stage(Node& column);
    void fill_crews(Node& column);

    Place colony_;
};
