// One font file, read by its tables: everything in em, so that widths need no display and are never rounded.
#pragma once
#include "base/signal.h"
#include "platform/text/Font.h"

#include <cstdint>

struct FT_FaceRec_;
struct FT_LibraryRec_;

// The fonts of the game. Noto Sans CJK comes as one face for each language.
enum class FaceId : uint8_t {
    Symbols,   // drawn by ourselves, see Symbols.h
    Inter, InterBold, InterLight, Play, PlayBold, Mono,
    NotoJapanese, NotoKorean, NotoChinese,
    NotoBoldJapanese, NotoBoldKorean, NotoBoldChinese,
    Emoji,
    Count
};

class Face {
public:
    static Face& of(FaceId id);                        // opened on first use
    static int arrived();                              // grows when one comes after it was first asked for

    uint32_t glyph(char32_t character) const;          // 0 when it has none
    float advance(uint32_t glyph) const;
    float kerning(char32_t left, char32_t right);      // what the pair adds to the advance of the left one
    float ascent() const { return ascent_; }
    float descent() const { return descent_; }
    FT_FaceRec_* file() const { return file_; }        // null when the font is not installed
    bool awaited() const { return awaited_; }          // the browser has sent for it

private:
    void open(FaceId id);
    void read(const std::string& path, int face);

    FT_FaceRec_* file_ = nullptr;
    struct hb_font_t* shaper_ = nullptr;
    float ascent_ = 0.97f, descent_ = 0.24f, em_ = 1000;
    bool opened_ = false, awaited_ = false, kerns_ = true;
};

extern Signal<> letters_came;                          // with a face: texts are to be measured anew

// The face and glyph that show a character in a role: its own font first, then the fallbacks.
struct FaceGlyph { FaceId face = FaceId::Symbols; uint32_t glyph = 0; };
FaceGlyph find_glyph(FontRole role, char32_t character);
FaceId own_face(FontRole role);

FT_LibraryRec_* font_library();
