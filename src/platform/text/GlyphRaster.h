// Turns the outline of a letter into pixels.
#pragma once
#include "platform/text/GlyphAtlas.h"

struct GlyphPixels {
    int width = 0, height = 0, left = 0, top = 0;      // from the pen to the upper left corner, y down
    std::vector<uint8_t> coverage;
};

GlyphPixels rasterise(const GlyphKey& key);
