// What was drawn on a canvas, free of any pixel size. Patch.h turns it into quads for the size it is shown at.
#pragma once
#include "platform/canvas/Canvas.h"
#include "platform/text/Typeset.h"

#include <variant>
#include <vector>

struct Patch;

struct Recording {
    struct Range { uint32_t first = 0, count = 0; };

    struct Stroke { Range points; Glow glow; Joint joint; bool closed = false; bool varying = false; };   // varying: widths and colours per point
    struct Pairs { Range points; float width = 1; };
    struct Arc { float radius = 0, from = 0, to = 0; Glow glow; };   // round the origin
    struct Disc { Colour rim; };                       // the unit circle
    struct Fill { Rect rect; };
    struct Box { uint32_t style = 0; Rect rect; };
    struct Mesh { Range points, triangles; Range colours, uvs; Texture texture; uint8_t sampling = 0; };
    struct Image { Texture texture; Rect rect; Rect part; bool adds = false; uint8_t sampling = 0; };   // part: in pixels of the texture
    enum class Look : uint8_t { Letters, Outline, Glow };
    struct Writing { std::shared_ptr<const TypesetLine> line; float size = 0, spacing = 0, slant = 0, reach = 0; Look look = Look::Letters; };
    struct Use { std::shared_ptr<const Recording> recording; };

    struct Step {
        std::variant<Fill, Stroke, Pairs, Arc, Disc, Box, Mesh, Image, Writing, Use> shape;
        Transform frame;
        Colour colour;
    };

    std::vector<Step> steps;
    std::vector<Vec2> points, uvs;
    std::vector<float> widths;                         // of varying strokes, beside `points`
    std::vector<Colour> colours;
    std::vector<uint32_t> triangles;
    std::vector<StyleBox> styles;

    // Made on first use for a pixel size and shared by all who show it.
    mutable std::vector<std::shared_ptr<Patch>> patches;
};
