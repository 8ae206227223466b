// The colours of the game, and which of them stand for a resource, a research direction, a screen or a tier.
#pragma once
#include "base/colour.h"

namespace palette {

inline constexpr Colour GRAPHITE = Colour::hex(0x04050a);      // space, scrims
inline constexpr Colour GRAPHITE_2 = Colour::hex(0x080a12);    // dark fills
inline constexpr Colour GRAPHITE_3 = Colour::hex(0x0e1220);
inline constexpr Colour LINE = Colour::hex(0x222a40);          // rules, grids, thin borders
inline constexpr Colour WHITE = Colour::hex(0xeef2fb);         // text
inline constexpr Colour MUTED = Colour::hex(0x8d99b5);         // text of lesser weight

inline constexpr Colour CYAN = Colour::hex(0x58d0ff);          // the accent where nothing else is said
inline constexpr Colour LIME = Colour::hex(0x3ee6c4);
inline constexpr Colour LILAC = Colour::hex(0xb9a2ff);
inline constexpr Colour COSMIC = Colour::hex(0x5f7dff);
inline constexpr Colour ORANGE = Colour::hex(0xf0b45c);
inline constexpr Colour MAGENTA = Colour::hex(0xc77dff);
inline constexpr Colour RED = Colour::hex(0xff5c7a);
inline constexpr Colour ORANGE_DIM = Colour::hex(0xb98a45);
inline constexpr Colour LILAC_SMALL = Colour::hex(0xd6bcff);   // lighter, for small text
inline constexpr Colour COSMIC_SMALL = Colour::hex(0x7a97ff);

inline constexpr Colour NEON_BLUE = Colour::hex(0x3d8eff);
inline constexpr Colour NEON_LIME = Colour::hex(0xc6ff33);     // the one button that matters most
inline constexpr Colour EGGPLANT_LIGHT = Colour::hex(0x7a4a9e);
inline constexpr Colour AUBERGINE = Colour::hex(0x3b1f4a);
inline constexpr Colour AUBERGINE_DEEP = Colour::hex(0x1f1029);
inline constexpr Colour AUBERGINE_EDGE = Colour::hex(0x8a5aa8);

Colour of_resource(const Text& id);
Colour of_direction(const Text& direction);
Colour of_tier(int64_t tier);                          // 1 to 5

}
