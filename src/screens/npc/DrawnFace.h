// The face of somebody whose picture nobody has painted: a bust by race, with a few traits of its own.
#pragma once
#include "platform/canvas/Canvas.h"

struct DrawnFace {
    Text id, race;                                     // the same id gives the same face
    Text initial;                                      // "" for none
    Colour accent;

    void draw(Canvas& canvas, const Rect& frame) const;
};
