// A fleet on its way from home to what it attacks, and the fire of its guns once it is there.
#pragma once
#include "base/values.h"
#include "platform/canvas/Canvas.h"
#include "screens/system/MapHits.h"

struct MapAssault {
    Record group;
    Vec2 home;
    MapSpot target;
    double gone = 0;                                   // share of the way; from 1 on they fight
    float time = 0;

    void draw(Canvas& canvas) const;
};
