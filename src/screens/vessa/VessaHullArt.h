// The painted hulls of the Vessa in her coats, and of her sisters. They face right.
#pragma once
#include "platform/textures/Image.h"
#include "platform/tree/Node.h"
#include "rules/vessa/VessaFleetLogic.h"

namespace VessaHullArt {

Texture in_coat(const Text& skin);                     // the Vessa herself
Texture of(const VessaFleetLogic::Vessa& vessa);                     // her as she is dressed, or a sister
void ride(Node& picture, double time);                 // sways and breathes with the seconds

Texture for_type(const Text& type);                    // a sister; empty for an unknown type
Image outline();                                       // the Vessa at 128 by 128, to work with: no coat changes her shape

// A spark that leaves the engines now and then, for a hull drawn in that rectangle.
void draw_wake(Canvas& canvas, const Rect& rect, double time, const Colour& tint, float opacity = 1);

}
