// Buildings of a colony on the canvas: drawn in code, moving a little, at any size and level.
#pragma once
#include "base/values.h"
#include "platform/canvas/Canvas.h"

namespace BuildingArt {

enum class State : unsigned char { Built, Rising, Preview, Selected };

// `centre` is where its tile has its middle, `tile` how wide that is. Give each place its own time, or all blink in step.
void draw(Canvas& canvas, Vec2 centre, float tile, const Text& id, int64_t level, double time,
          State state = State::Built, double progress = 1);

float height(const Text& id, int64_t level, float tile);      // of all that is solid, above the centre
void forget();

}
