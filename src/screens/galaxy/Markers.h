// The great structures, the Nexus and its fortresses on the galaxy map.
#pragma once
#include "screens/galaxy/Chart.h"

namespace Markers {

std::map<int64_t, Marker> known();                     // by system; a site hides a structure of the same system
float radius(const Chart& chart, const Marker& marker, float sun_radius);
float reach(const Chart& chart, const Marker& marker, float sun_radius);   // with all that turns around it
Text label(const Marker& marker);
Colour label_colour(const Marker& marker);
void draw(Canvas& canvas, const Chart& chart, const Marker& marker, Vec2 at, float sun_radius);

}
