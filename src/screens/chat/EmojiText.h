// Texts of players with the emoji whose codes stand in them.
#pragma once
#include "platform/canvas/Canvas.h"

namespace EmojiText {

Text read(const Text& message);                        // each code as one character, to be measured, broken and cut like others
void draw(Canvas& canvas, const Font& font, Vec2 baseline, const Text& read, float size, const Colour& colour);

}
