// The marker of the megastructure that stands in the system, in the colour of its owner.
#pragma once
#include "rules/mega/MegaLogic.h"
#include "screens/system/map/MapOverlay.h"

class MegaMarker : public MapOverlay {
public:
    using MapOverlay::MapOverlay;

    MapSpot mega_screen() const;
    const Rect& mark() const { return mark_; }         // with its name; empty for none

protected:
    bool paint(Canvas& canvas) override;

private:
    MegaLogic::Structure current_object() const { return MegaLogic::known_at(scene().system); }
    MapSpot place_of(const Text& id) const;

    Rect mark_;
};
