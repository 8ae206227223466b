// Wormholes on the galaxy map: a dashed arc between turning mouths. Those that may still close are fainter.
#pragma once
#include "screens/galaxy/Chart.h"

void draw_wormholes(Canvas& canvas, const Chart& chart);
