#include "platform/text/Face.h"

#include "base/files.h"
#include "base/log.h"
#include "base/translate.h"
#include "platform/delivery/Delivery.h"
#include "platform/text/Symbols.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include <array>
#include <hb-ot.h>
#include <hb.h>
#include <unordered_map>

namespace {

struct FontFile { const char* folder; const char* name; int face; };

// A font that ships with the game wins over the installed one.
constexpr FontFile FILES[size_t(FaceId::Count)] = {
    {"", "", 0},
    {"opentype/inter", "Inter-Regular.otf", 0},
    {"opentype/inter", "Inter-Bold.otf", 0},
    {"opentype/inter", "Inter-Light.otf", 0},
    {"truetype/play", "Play-Regular.ttf", 0},
    {"truetype/play", "Play-Bold.ttf", 0},
    {"truetype/jetbrains-mono", "JetBrainsMono-Regular.ttf", 0},
    {"opentype/noto", "NotoSansCJK-Regular.ttc", 0},
    {"opentype/noto", "NotoSansCJK-Regular.ttc", 1},
    {"opentype/noto", "NotoSansCJK-Regular.ttc", 2},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 0},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 1},
    {"opentype/noto", "NotoSansCJK-Bold.ttc", 2},
    {"truetype/ancient-scripts", "Symbola_hint.ttf", 0},
};
constexpr const char* INSTALLED_FONTS = "/usr/share/fonts/";
constexpr std::string_view OF_LANGUAGE[] = {"ja", "ko", "zh"};     // by the number of the face in such a collection

int arrived_faces = 0;

// A collection ships as one file for each of its faces, so that the browser sends for no more than it needs.
std::string shipped_name(const FontFile& font) {
    std::string name = font.name;
    if (name.ends_with(".ttc")) name.replace(name.size() - 3, 3, std::to_string(font.face) + ".otf");
    return "assets/fonts/" + name;
}

hb_position_t shaped_width(hb_font_t* font, char32_t left, char32_t right) {
    static hb_buffer_t* buffer = hb_buffer_create();
    static const hb_feature_t plain[] = {
        {HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, ~0u}, {HB_TAG('c', 'a', 'l', 't'), 0, 0, ~0u}};
    hb_buffer_clear_contents(buffer);
    hb_buffer_add(buffer, left, 0);
    hb_buffer_add(buffer, right, 1);
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(font, buffer, plain, std::size(plain));

    unsigned count = 0;
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    hb_position_t width = 0;
    for (unsigned i = 0; i < count; ++i) width += places[i].x_advance;
    return width;
}

}


Signal<> letters_came;

FT_Library font_library() {
    static FT_Library made = [] {
        FT_Library fresh = nullptr;
        FT_Init_FreeType(&fresh);
        return fresh;
    }();
    return made;
}

Face& Face::of(FaceId id) {
    static std::array<Face, size_t(FaceId::Count)> faces;
    Face& face = faces[size_t(id)];
    if (!face.opened_) face.open(id);
    return face;
}

void Face::open(FaceId id) {
    opened_ = true;
    if (id == FaceId::Symbols) return;

    const FontFile& font = FILES[size_t(id)];
    const std::string shipped = shipped_name(font);
    if (!packaged::exists(shipped)) return read(std::string(INSTALLED_FONTS) + font.folder + "/" + font.name, font.face);
    if (delivery::is_here(shipped)) return read(packaged::path(shipped), 0);

    awaited_ = true;
    const std::string_view language = id == FaceId::Emoji ? "" : OF_LANGUAGE[font.face];
    delivery::send_for(shipped, [this, shipped, language] {
        awaited_ = false;
        read(packaged::path(shipped), 0);
        ++arrived_faces;
        // Views are built anew only for the game's own language: a foreign word must not end what a player is doing.
        language == translations::locale().view() ? translations::locale_changed() : letters_came();
    });
}

void Face::read(const std::string& path, int face) {
    if (FT_New_Face(font_library(), path.c_str(), face, &file_)) {
        file_ = nullptr;
        log_error(Text("font is not installed: ") + path);
        return;
    }
    em_ = float(file_->units_per_EM);
    ascent_ = float(file_->ascender) / em_;
    descent_ = -float(file_->descender) / em_;

    hb_blob_t* content = hb_blob_create_from_file(path.c_str());
    hb_face_t* tables = hb_face_create(content, unsigned(face));
    shaper_ = hb_font_create(tables);
    kerns_ = hb_ot_layout_has_positioning(tables);
    hb_face_destroy(tables);
    hb_blob_destroy(content);
}

int Face::arrived() { return arrived_faces; }

uint32_t Face::glyph(char32_t character) const { return file_ ? FT_Get_Char_Index(file_, character) : 0; }

float Face::advance(uint32_t glyph) const {
    FT_Fixed units = 0;
    if (!file_ || FT_Get_Advance(file_, glyph, FT_LOAD_NO_SCALE, &units)) return 0;
    return float(units) / em_;
}

float Face::kerning(char32_t left, char32_t right) {
    static std::unordered_map<uint64_t, float> known;
    if (!kerns_ || !shaper_) return 0;

    const uint64_t face = uint64_t(this - &of(FaceId::Symbols));
    const uint64_t pair = face << 42 | uint64_t(left) << 21 | right;
    if (auto found = known.find(pair); found != known.end()) return found->second;

    const hb_position_t together = shaped_width(shaper_, left, right);
    const float apart = advance(glyph(left)) + advance(glyph(right));
    return known[pair] = float(together) / em_ - apart;
}


namespace {

enum Language { JAPANESE, KOREAN, CHINESE };

Language han_language() {
    const Text locale = translations::locale();
    return locale == "ja" ? JAPANESE : locale == "ko" ? KOREAN : CHINESE;
}

bool is_asian(char32_t c) { return c >= 0x2e80 && c <= 0xd7a3; }

Language language_of(char32_t asian) {
    return asian >= 0xac00 ? KOREAN : asian >= 0x3040 && asian <= 0x30ff ? JAPANESE : CHINESE;
}

// In Chinese these marks fill a whole square, which only Noto gives them.
bool belongs_to_noto(char32_t c) {
    const Text locale = translations::locale();
    if (c == U'…') return locale == "zh" || locale == "ja";
    return (c == U'“' || c == U'”') && locale == "zh";
}

FaceId offset(FaceId first, int by) { return FaceId(int(first) + by); }

}


FaceId own_face(FontRole role) {
    switch (role) {
        case FontRole::Bold: return FaceId::InterBold;
        case FontRole::Light: return FaceId::InterLight;
        case FontRole::Display: return FaceId::PlayBold;
        case FontRole::Logo: return FaceId::PlayBold;
        case FontRole::Mono: return FaceId::Mono;
        case FontRole::Regular: break;
    }
    return FaceId::Inter;
}

FaceGlyph find_glyph(FontRole role, char32_t character) {
    if (uint32_t drawn = symbol_of(character)) return {FaceId::Symbols, drawn};

    const bool bold = role == FontRole::Bold || role == FontRole::Display || role == FontRole::Logo;
    const FaceId first_noto = bold ? FaceId::NotoBoldJapanese : FaceId::NotoJapanese, noto = offset(first_noto, han_language());
    const FaceId chain[] = {own_face(role), bold ? FaceId::InterBold : FaceId::Inter, FaceId::Mono, noto};
    if (belongs_to_noto(character))
        if (uint32_t glyph = Face::of(noto).glyph(character)) return {noto, glyph};
    for (FaceId face : chain)
        if (uint32_t glyph = Face::of(face).glyph(character)) return {face, glyph};

    if (Face::of(noto).awaited()) return {};

    if (is_asian(character)) {                         // written by somebody else: each face ships with its own language's letters
        const FaceId other = offset(first_noto, language_of(character));
        if (uint32_t glyph = Face::of(other).glyph(character)) return {other, glyph};
        if (Face::of(other).awaited()) return {};
    }

    if (uint32_t glyph = Face::of(FaceId::Emoji).glyph(character)) return {FaceId::Emoji, glyph};
    if (Face::of(FaceId::Emoji).awaited()) return {};

    char code[16];
    std::snprintf(code, sizeof code, "U+%04X", unsigned(character));
    log_error_once(Text("no font has the character ") + code);
    return {FaceId::Symbols, MISSING_SYMBOL};
}
