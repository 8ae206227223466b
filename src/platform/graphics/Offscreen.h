// Real pixels without a display or a window: for tests, and for programs that paint pictures.
#pragma once

namespace graphics {

bool start_offscreen();                                // true when there is a context, also one that was there before

}
