#include "platform/text/Font.h"

#include "base/translate.h"
#include "platform/text/Typeset.h"

namespace {

constexpr float HAN_LINE = 1.4f;                       // em from line to line in Chinese, Japanese and Korean

float pixels_per_unit = 1;
int measures = 1;

float pitch_in_em(const Font& font) {
    const Text locale = translations::locale();
    if (locale == "zh" || locale == "ja" || locale == "ko") return HAN_LINE;
    const Face& face = Face::of(own_face(font.role));
    return face.ascent() + face.descent();
}

}


void set_text_scale(float scale) {
    pixels_per_unit = scale > 0 ? scale : 1;
    ++measures;
}

int text_measures() { return measures; }

float Font::width(std::string_view text, float size) const {
    if (text.empty()) return 0;
    const auto line = typeset(role, text);
    return line->width * size + spacing * float(line->glyphs.size());
}

float Font::ascent(float size) const { return Face::of(own_face(role)).ascent() * size; }

float Font::descent(float size) const { return Face::of(own_face(role)).descent() * size; }

float Font::line_height(float size) const {
    return std::max(1.0f, std::round(pitch_in_em(*this) * size * pixels_per_unit)) / pixels_per_unit;
}
