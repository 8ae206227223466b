// The painted hulls of the Vessa and her sisters: sixteen cells of one picture. They face right.
#pragma once
#include "platform/canvas/Canvas.h"
#include "platform/textures/Image.h"

namespace VessaHullArt {

Text visual_id(const Text& type);                      // of a mothership type, also of an older save; "" for others
Texture for_skin(const Text& skin);                    // empty when there is no painting of it
Texture for_type(const Text& type);
Image small_pixels_of(const Text& skin);               // the same painting at 128 by 128, to work with

// A spark that leaves the engines now and then, for a hull drawn in that rectangle.
void draw_wake(Canvas& canvas, const Rect& rect, double time, const Colour& tint, float opacity = 1);

}
