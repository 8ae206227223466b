// What goes on at the worlds of the system map, to be read without a press: who lives there, what is being built or
// studied, and who is about to attack. Homes have lamps and traffic.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/map/MapScene.h"

void look_for_life(MapScene& scene);                   // asks the rules; now and then is enough
void draw_life(Canvas& canvas, const MapScene& scene, MapSpot vessa);
