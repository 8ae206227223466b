#include "platform/text/Typeset.h"

#include "base/text.h"
#include "base/translate.h"
#include "platform/text/Symbols.h"

#include <unordered_map>

namespace {

constexpr size_t LINES_KEPT = 20'000;
constexpr char32_t NO_BREAK_SPACE = 0xA0, NARROW_NO_BREAK_SPACE = 0x202F, SOFT_HYPHEN = 0xAD;

struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return Key(text).hash(); }
};
struct TextEqual {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const { return a == b; }
};
using Lines = std::unordered_map<Text, std::shared_ptr<const TypesetLine>, TextHash, TextEqual>;

bool draws_nothing(char32_t c) {
    return c == SOFT_HYPHEN || (c >= 0x200B && c <= 0x200F) || (c >= 0x2060 && c <= 0x2064) || c == 0xFEFF ||
           (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0x1F3FB && c <= 0x1F3FF);          // the colours of skin
}

bool is_space(char32_t c) { return c == ' ' || c == '\n' || c == '\t' || c == '\r' || c == NO_BREAK_SPACE; }

PlacedGlyph place(FontRole role, char32_t character) {
    PlacedGlyph placed;
    placed.character = character;
    if (draws_nothing(character)) return placed;

    if (is_picture(character)) {
        placed.advance = PICTURE_SIDE;
        return placed;
    }
    if (is_space(character) || character == NARROW_NO_BREAK_SPACE) {
        placed.face = own_face(role);
        const Face& face = Face::of(placed.face);
        placed.advance = face.advance(face.glyph(' ')) * (character == NARROW_NO_BREAK_SPACE ? 0.7f : 1);
        return placed;
    }
    const FaceGlyph found = find_glyph(role, character);
    placed.face = found.face;
    placed.glyph = found.glyph;
    placed.advance = found.face == FaceId::Symbols ? SYMBOL_ADVANCE : Face::of(found.face).advance(found.glyph);
    return placed;
}

char32_t as_shaped(char32_t character) { return is_space(character) ? U' ' : character; }

std::shared_ptr<const TypesetLine> place_all(FontRole role, std::string_view text) {
    auto line = std::make_shared<TypesetLine>();
    line->glyphs.reserve(text.size());
    PlacedGlyph* before = nullptr;
    for (std::string_view rest = text; !rest.empty();) {
        const uint32_t offset = uint32_t(text.size() - rest.size());
        PlacedGlyph placed = place(role, text::next(rest));
        placed.offset = offset;
        if (before && before->face == placed.face && before->face != FaceId::Symbols && placed.advance > 0)
            before->advance += Face::of(placed.face).kerning(as_shaped(before->character), as_shaped(placed.character));
        placed.x = before ? before->x + before->advance : 0;
        line->glyphs.push_back(placed);
        before = &line->glyphs.back();
    }
    line->width = before ? before->x + before->advance : 0;
    return line;
}

}


std::shared_ptr<const TypesetLine> typeset(FontRole role, std::string_view text) {
    static Lines lines[size_t(FontRole::Logo) + 1];
    static Text locale;
    static int faces = 0;
    if (locale != translations::locale() || faces != Face::arrived()) {
        for (Lines& of_role : lines) of_role.clear();
        locale = translations::locale();
        faces = Face::arrived();
    }
    Lines& known = lines[size_t(role)];
    if (auto found = known.find(text); found != known.end()) return found->second;

    if (known.size() >= LINES_KEPT) known.clear();
    return known[Text(text)] = place_all(role, text);
}
