// The programs that put quads on the screen: the ordinary one, and one for each material.
#pragma once
#include "platform/graphics/Graphics.h"
#include "platform/canvas/Material.h"

namespace shaders {

// Texture slots of every program.
constexpr int NODES = 0, MARKS = 1, LETTERS = 2, FIRST_PICTURE = 3, PICTURES = 8, FIRST_SAMPLER = 11, SAMPLERS = 4;

// How a material's values lie behind the row of its node: four floats a texel.
struct Value {
    Text name;
    int parts = 1;                                     // floats
    int at = 0;
    std::vector<float> initial;
};

struct Sampler {
    Text name;
    uint8_t sampling = 0;
};

struct Program {
    graphics::Id id = 0;
    int context = 0;
    int view = -1, first_row = -1;
    bool broken = false;
    std::vector<Value> values;
    std::vector<Sampler> samplers;
    int rows = 0;                                      // of the node table, for the values

    bool reads_backdrop() const;
    float faint_rim(const Material& material) const;   // units at the edge, half its `pad`, that hold next to nothing
};

// What an ordinary batch holds beside plain areas, discs and letters: strokes and boxes, textures. Or else a single one, or
// plain areas alone.
enum Needs : uint8_t { Plain = 0, Measured = 1, Pictures = 2, All = 3, OnePicture = 4, Areas = 5 };
Program& ordinary(Needs needs = All);

// assets/shaders/<name>.frag, read and compiled on first use. `inside`: for what lies far from the edge.
Program& of(const Text& shader, bool inside = false);

// Every program as the driver gets it, so that tests can hold it against the letter of the standard: our own renderer
// forgives more than phones do.
std::vector<graphics::Source> sources();

}
