#include "screens/system/MegaMarker.h"

Record MegaMarker::current_object() const { return {}; }
MapSpot MegaMarker::mega_screen() const { return {}; }
bool MegaMarker::paint(Canvas&) { return false; }
