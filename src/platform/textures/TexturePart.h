// A part of a packaged picture as a texture of its own, for what is repeated or wrapped round something.
#pragma once
#include "platform/textures/Texture.h"

namespace texture_part {

// `part`: shares of the picture. `touch_up` gets its pixels, some rows at a time.
Texture load(std::string_view file, const Rect& part, void (*touch_up)(Image& rows));
bool is_read(const Texture& texture);                  // else it is sent for and read from now on, in small steps

}
