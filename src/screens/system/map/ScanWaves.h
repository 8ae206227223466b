// A scan of the system as it is seen: waves from the mothership that light up each world they pass, and the moment when
// a world shows its face.
#pragma once
#include "platform/canvas/Canvas.h"
#include "screens/system/map/MapScene.h"

void draw_scan_waves(Canvas& canvas, const MapScene& scene, Vec2 from);
void draw_unveiled(Canvas& canvas, const MapScene& scene);
