// A recording as quads for one pixel size, ready for the graphics card.
#pragma once
#include "platform/canvas/MarkStore.h"
#include "platform/canvas/Recording.h"

// What the fragment stage does with a quad. Shaders.cpp knows the same numbers.
enum class Mark : uint8_t { Fill, Glyph, Stroke, Arc, Disc, Box, Image };

// One corner of a quad as the vertex stage reads it.
struct Corner {
    Vec2 place;                                        // units of the node
    int16_t across[2] = {};                            // place in the texture or the drawing, FULL_ACROSS is its far edge
    uint16_t node = 0, mark = 0;                       // kind in the low four bits, then what the kind needs
    uint32_t record = 0;                               // where its numbers begin, see MarkStore.h
    uint32_t colour = 0;                               // one byte each, red lowest
};
constexpr float FULL_ACROSS = 32767;

// Several kinds of marks, a bit for each.
using Marks = uint8_t;
constexpr Marks marks_of(Mark mark) { return Marks(1 << int(mark)); }
constexpr Marks MEASURED = marks_of(Mark::Stroke) | marks_of(Mark::Arc) | marks_of(Mark::Box), PICTURES_ONLY = marks_of(Mark::Image);
constexpr Marks AREAS_ONLY = marks_of(Mark::Fill);

// Quads in a row that need the same texture, or another recording that is drawn at this point.
struct PatchPart {
    uint32_t first = 0, count = 0;
    Texture texture;
    uint8_t sampling = 0;
    Marks marks = 0;                                   // that it holds
    bool inside = false;                               // far from the edge, where a material has less to do
    Rect bounds;                                       // units of the node, with soft edges and halos
    Rect body;                                         // without them: what may not change its place in the order
    Vec2 size;                                         // of the first shape, for materials
    const Recording* use = nullptr;
    Transform frame;
    Colour tint;
};

struct Patch {
    float scale = 1;                                   // real pixels for a unit
    bool exact = false;                                // letters and boxes fit only this pixel size
    bool has_letters = false;
    bool has_outlines = false, soft = false;           // of polygons; see soft_outlines
    int atlas_version = 0;                             // the letters' places are valid for this one only
    std::vector<Corner> corners;
    std::vector<PatchPart> parts;
    MarkRange marks;
    mutable uint32_t own_quads = 0;                    // large ones stay on the graphics card by themselves
    mutable int own_context = 0;

    ~Patch();
};

// With one sample a pixel, polygons would have steps: they get an edge that fades over a pixel instead.
void soft_outlines(bool on);

// The patch of a recording for this pixel size. While something zooms, one that nearly fits will do.
std::shared_ptr<Patch> patch_of(const Recording& recording, float scale, bool zooming);
