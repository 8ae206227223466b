// Places the characters of a line. Measuring takes its width, drawing its list, so both always agree.
#pragma once
#include "platform/text/Face.h"

#include <memory>
#include <vector>

// Characters from here on are room for small pictures, which whoever draws the text puts there.
constexpr char32_t FIRST_PICTURE = 0xF0000;
constexpr float PICTURE_SIDE = 1.15f;                  // em
constexpr bool is_picture(char32_t character) { return character >= FIRST_PICTURE; }

struct PlacedGlyph {
    float x = 0, advance = 0;                          // em; the advance includes the kerning to the next one
    uint32_t glyph = 0;                                // 0: nothing to draw
    uint32_t offset = 0;                               // where the character begins in the text
    char32_t character = 0;
    FaceId face = FaceId::Symbols;
};

struct TypesetLine {
    std::vector<PlacedGlyph> glyphs;
    float width = 0;                                   // em, without extra spacing

    float end_of(size_t glyph) const { return glyphs[glyph].x + glyphs[glyph].advance; }
};

// Cached by role and text, since everything is in em. Line ends are placed like blanks.
std::shared_ptr<const TypesetLine> typeset(FontRole role, std::string_view text);
