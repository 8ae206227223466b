// The way of the mothership on the galaxy map: the trip with the ship on it, the way to the selected sun, and how far a
// jump reaches.
#pragma once
#include "screens/galaxy/Chart.h"

void draw_route(Canvas& canvas, const Chart& chart);
void draw_reach(Canvas& canvas, const Chart& chart);

// The ship of the trip on view, for the warp bubble around it.
struct ShipOnMap {
    bool there = false;
    Vec2 at, heading = {1, 0};
    double progress = 0;
    float bubble = 0;
};
ShipOnMap ship_on(const Chart& chart);
