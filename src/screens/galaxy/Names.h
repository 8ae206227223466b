// The names on the galaxy map. Those that would cover each other, a marker or the route step aside.
#pragma once
#include "screens/galaxy/Chart.h"

void draw_names(Canvas& canvas, const Chart& chart);
