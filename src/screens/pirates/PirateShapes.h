// What pirates look like on maps.
#pragma once
#include "platform/canvas/Canvas.h"
#include "rules/pirates/PirateLogic.h"

namespace PirateShapes {

// A broken ring round a cross and a glowing core, with a dot for each level. A cleared lair is faded and has no core.
void draw_lair(Canvas& canvas, Vec2 at, float radius, float spin, const PirateLogic::Siege& lair);
Texture ship_of(const Text& faction, bool large);
void draw_group(Canvas& canvas, Vec2 at, Vec2 along, const Text& faction, const Colour& light, bool large);   // one of its ships

}
