// Fonts by their role, and measuring. Widths are those that drawing uses, with or without a display.
#pragma once
#include "base/geometry.h"
#include "base/values.h"

#include <vector>

enum class FontRole : unsigned char { Regular, Bold, Light, Display, Mono, Logo };

struct Font {
    FontRole role = FontRole::Regular;
    float spacing = 0;                                 // extra room after every glyph, in units
    float slant = 0;                                   // 0.2 serves as italic

    Font() = default;
    constexpr Font(FontRole role, float spacing = 0, float slant = 0) : role(role), spacing(spacing), slant(slant) {}
    friend bool operator==(const Font&, const Font&) = default;

    float width(std::string_view text, float size) const;
    float ascent(float size) const;
    float descent(float size) const;
    float line_height(float size) const;
};

// How a text falls into lines. A width of 0 breaks at line ends only.
struct TextLines {
    std::vector<Text> lines;
    float width = 0, height = 0;
};
TextLines break_text(const Font& font, float size, std::string_view text, float width, int at_most = 0, bool ellipsis = true);
Text shorten(const Font& font, float size, std::string_view text, float width);   // ends in "…" when cut
float text_height(const Font& font, float size, std::string_view text, float width);

// Real pixels for a unit, told by the window: lines stand whole pixels apart, the only measure that depends on it.
// It is told anew when the language changes, too, which brings other faces for the same characters.
void set_text_scale(float pixels_per_unit);
int text_measures();                                   // grows with each telling: what was measured before is void
