// Letters as they are drawn: rasterised at their real pixel size, packed into pages that all drawing shares.
#pragma once
#include "platform/text/Face.h"

enum class GlyphLook : uint8_t { Letter, Outline, Glow };

struct GlyphKey {
    uint32_t glyph = 0;
    FaceId face = FaceId::Symbols;
    GlyphLook look = GlyphLook::Letter;
    uint8_t shift = 0;                                 // quarters of a pixel to the right
    int8_t slant = 0;                                  // in hundredths
    uint16_t size = 0;                                 // sixteenths of a pixel
    uint16_t reach = 0;                                // of outline or glow, likewise
    friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
};

struct GlyphCell {
    int16_t x = 0, y = 0, width = 0, height = 0;       // in its page, with an empty border of one pixel; 0 wide: nothing to see
    int16_t left = 0, top = 0;                         // from the pen to the upper left corner, y down
    uint16_t page = 0;
};

namespace glyphs {

constexpr int PAGE = 1024;

const GlyphCell& cell(const GlyphKey& key);
int version();                                         // grows when all pages were emptied
void bind(int slot);                                   // sends what has changed before

}
