// What was drawn on a canvas, free of any pixel size. Patch.h turns it into quads for the size it is shown at.
#pragma once
#include "platform/canvas/Canvas.h"
#include "platform/text/Typeset.h"

#include <variant>
#include <vector>

struct Patch;

// Most that is drawn anew looks as it did before, so recordings can be compared.
#define COMPARES(type) friend bool operator==(const type&, const type&) = default

struct Recording {
    struct Range { uint32_t first = 0, count = 0; COMPARES(Range); };

    // A varying one has widths and colours of its own for each point.
    struct Stroke { Range points; Glow glow; Joint joint; bool closed = false; bool varying = false; COMPARES(Stroke); };
    struct Pairs { Range points; float width = 1; COMPARES(Pairs); };
    struct Arc { float radius = 0, from = 0, to = 0; Glow glow; COMPARES(Arc); };   // round the origin
    struct Disc { Colour rim; COMPARES(Disc); };       // the unit circle
    struct Fill { Rect rect; float rim = 0; COMPARES(Fill); };
    struct Box { uint32_t style = 0; Rect rect; COMPARES(Box); };
    struct Mesh {
        Range points, triangles, colours, uvs;
        Texture texture;
        uint8_t sampling = 0;
        bool outline = false;                          // the points run round it
        COMPARES(Mesh);
    };
    // `part` in pixels of the texture.
    struct Image { Texture texture; Rect rect; Rect part; bool adds = false; uint8_t sampling = 0; COMPARES(Image); };
    enum class Look : uint8_t { Letters, Outline, Glow };
    struct Writing {
        std::shared_ptr<const TypesetLine> line;
        float size = 0, spacing = 0, slant = 0, reach = 0;
        Look look = Look::Letters;
        COMPARES(Writing);
    };
    struct Use { std::shared_ptr<const Recording> recording; COMPARES(Use); };

    struct Step {
        std::variant<Fill, Stroke, Pairs, Arc, Disc, Box, Mesh, Image, Writing, Use> shape;
        Transform frame;
        Colour colour;
        COMPARES(Step);
    };

    std::vector<Step> steps;
    std::vector<Vec2> points, uvs;
    std::vector<float> widths;                         // of varying strokes, beside `points`
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    std::vector<StyleBox> styles;

    // Made on first use for a pixel size and shared by all who show it.
    mutable std::vector<std::shared_ptr<Patch>> patches;

    bool looks_like(const Recording& other) const {
        return steps == other.steps && points == other.points && uvs == other.uvs && widths == other.widths && colours == other.colours &&
               triangles == other.triangles && styles == other.styles;
    }
};

#undef COMPARES
