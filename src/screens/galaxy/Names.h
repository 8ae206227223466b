// The names on the galaxy map. Those that would cover each other, a marker or the route step aside; where there is no
// room at all they wait until the player comes closer.
#pragma once
#include "screens/galaxy/Chart.h"

void draw_names(Canvas& canvas, const Chart& chart);
int64_t name_at(const Chart& chart, Vec2 point);       // the system it is written for; -1: none there
