#include "platform/text/GlyphRaster.h"

#include "platform/text/Symbols.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace {

constexpr FT_Pos PIXEL = 64;                           // FreeType's units in a pixel
constexpr int GLOW_PASSES = 3;

bool has_useless_hints(FaceId face) { return face >= FaceId::Inter && face <= FaceId::PlayBold; }

// Hinted upward only: horizontal strokes fill whole pixels, widths stay what the tables say.
bool load(const GlyphKey& key, FT_Outline*& outline) {
    FT_Face file = Face::of(key.face).file();
    if (!file) return false;
    FT_Set_Char_Size(file, 0, key.size * PIXEL / 16, 72, 72);
    const FT_Int32 flags = FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP | (has_useless_hints(key.face) ? FT_LOAD_FORCE_AUTOHINT : 0);
    if (FT_Load_Glyph(file, key.glyph, flags) || file->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return false;
    outline = &file->glyph->outline;
    return true;
}

// A drawn symbol in the form that FreeType gives its letters.
class SymbolOutline {
public:
    SymbolOutline(uint32_t symbol, float size) {
        for (const auto& contour : symbol_outlines(symbol)) {
            for (Vec2 p : contour) points_.push_back({FT_Pos(std::lround(p.x * size * PIXEL)), FT_Pos(std::lround(p.y * size * PIXEL))});
            ends_.push_back(short(points_.size() - 1));
        }
        tags_.assign(points_.size(), FT_CURVE_TAG_ON);
        outline.n_points = short(points_.size());
        outline.n_contours = short(ends_.size());
        outline.points = points_.data();
        outline.contours = ends_.data();
        outline.tags = tags_.data();
        outline.flags = FT_OUTLINE_EVEN_ODD_FILL;
    }
    FT_Outline outline = {};

private:
    std::vector<FT_Vector> points_;
    std::vector<short> ends_;
    std::vector<char> tags_;
};

GlyphPixels fill(FT_Library library, FT_Outline& outline, int border = 0) {
    GlyphPixels out;
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    const FT_Pos left = box.xMin & ~(PIXEL - 1), bottom = box.yMin & ~(PIXEL - 1);
    const int width = int((box.xMax - left + PIXEL - 1) / PIXEL), height = int((box.yMax - bottom + PIXEL - 1) / PIXEL);
    if (outline.n_points == 0 || width <= 0 || height <= 0) return out;

    out.width = width + 2 * border;
    out.height = height + 2 * border;
    out.left = int(left / PIXEL) - border;
    out.top = -int(bottom / PIXEL) - height - border;
    out.coverage.resize(size_t(out.width) * size_t(out.height));
    FT_Outline_Translate(&outline, border * PIXEL - left, border * PIXEL - bottom);
    FT_Bitmap bitmap = {};
    bitmap.rows = unsigned(out.height);
    bitmap.width = unsigned(out.width);
    bitmap.pitch = out.width;
    bitmap.buffer = out.coverage.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    FT_Outline_Get_Bitmap(library, &outline, &bitmap);
    return out;
}

GlyphPixels fill_around(FT_Library library, FT_Outline& outline, float reach) {
    FT_Stroker stroker;
    if (FT_Stroker_New(library, &stroker)) return {};
    FT_Stroker_Set(stroker, FT_Fixed(reach * PIXEL), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    GlyphPixels out;
    FT_UInt points = 0, contours = 0;
    FT_Outline wider = {};
    const FT_StrokerBorder outside = FT_Outline_GetOutsideBorder(&outline);
    const bool traced = !FT_Stroker_ParseOutline(stroker, &outline, 0) && !FT_Stroker_GetBorderCounts(stroker, outside, &points, &contours);
    if (traced && !FT_Outline_New(library, points, FT_Int(contours), &wider)) {
        wider.n_points = wider.n_contours = 0;
        FT_Stroker_ExportBorder(stroker, outside, &wider);
        out = fill(library, wider);
        FT_Outline_Done(library, &wider);
    }
    FT_Stroker_Done(stroker);
    return out;
}

void blur_line(uint8_t* line, int count, int step, int reach) {
    static std::vector<uint8_t> before;
    before.resize(size_t(count));
    for (int i = 0; i < count; ++i) before[size_t(i)] = line[i * step];
    const int window = 2 * reach + 1;
    int sum = 0;
    for (int i = 0; i < std::min(reach, count); ++i) sum += before[size_t(i)];
    for (int i = 0; i < count; ++i) {
        if (i + reach < count) sum += before[size_t(i + reach)];
        if (i - reach > 0) sum -= before[size_t(i - reach - 1)];
        line[i * step] = uint8_t((sum + window / 2) / window);
    }
}

void blur(GlyphPixels& pixels, int reach) {
    for (int pass = 0; pass < GLOW_PASSES; ++pass) {
        for (int y = 0; y < pixels.height; ++y) blur_line(&pixels.coverage[size_t(y * pixels.width)], pixels.width, 1, reach);
        for (int x = 0; x < pixels.width; ++x) blur_line(&pixels.coverage[size_t(x)], pixels.height, pixels.width, reach);
    }
}

GlyphPixels draw(FT_Library library, const GlyphKey& key, FT_Outline& outline) {
    if (key.slant != 0) {
        const FT_Matrix lean = {0x10000, FT_Fixed(key.slant * 0x10000 / 100), 0, 0x10000};
        FT_Outline_Transform(&outline, &lean);
    }
    FT_Outline_Translate(&outline, key.shift * PIXEL / 4, 0);
    const float reach = float(key.reach) / 16;
    if (key.look == GlyphLook::Outline) return fill_around(library, outline, reach);
    if (key.look == GlyphLook::Letter) return fill(library, outline);

    const int each = std::max(1, int(std::lround(reach / GLOW_PASSES)));
    GlyphPixels glowing = fill(library, outline, each * GLOW_PASSES);
    blur(glowing, each);
    return glowing;
}

}


GlyphPixels rasterise(const GlyphKey& key) {
    FT_Library library = font_library();
    if (key.face == FaceId::Symbols) {
        SymbolOutline symbol(key.glyph, float(key.size) / 16);
        return draw(library, key, symbol.outline);
    }
    FT_Outline* outline = nullptr;
    return load(key, outline) ? draw(library, key, *outline) : GlyphPixels();
}
